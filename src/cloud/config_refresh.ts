/** When the configuration is read: once at the start, and again while the page stays open. One request each time. */
import { guard, runSteps } from '../base/guard.ts'
import { port } from '../base/port.ts'
import { onVisible } from '../base/visible.ts'
import { QC } from './client.ts'
import * as config from './config.ts'
import { cfgBatchStart } from './config_batch.ts'
import { received } from './ports.ts'
import { _req } from './request.ts'

/** Redraws what shows the configuration. Runs without a service too: the day may have changed as well. */
export const refreshed = port({ redraw: () => {} })

/** What only the start reads; after a refusal it is asked for again. */
const ONCE = ['tags', 'daily', 'telemetry']

/** Starts one request for many records; by default for those that a refresh reads. */
export function cfgPrefetch(keys: readonly string[] = refreshKeys()): Promise<unknown> | null {
  return QC.base ? cfgBatchStart(keys, path => _req('GET', path, undefined, true, true), cfgRateLimitRefetch) : null
}

function refreshKeys(): string[] {
  return [
    'features',
    'home',
    'expert',
    'naming',
    'ai',
    'support',
    ...(refetching ? ONCE : []),
    ...(config.siteFresh() ? [] : config.SITE_CFG_KEYS),
  ]
}

/** Reads everything for the first time. */
export function startConfig(): void {
  const keys = ['features', 'tags', 'daily', 'expert', 'naming', 'telemetry', 'ai', 'home', 'support']
  cfgPrefetch([...keys, ...config.SITE_CFG_KEYS])
  runSteps([
    ['features', config.loadFeatures],
    ['site configuration', () => config.loadSiteCfg()],
    ['experts', () => config.loadExpert().then(received.expert)],
    ['naming', () => config.loadNaming().then(received.naming)],
    ['support', () => config.loadSupport()],
    ['at the start only', readOnce],
  ])
}

function readOnce(): void {
  void config.loadTagsCfg()
  void config.loadDailyCfg()
  QC._telemetryP = config.loadTelemetryCfg()
}

let refetches = 0
let refetching = false
let timer: ReturnType<typeof setTimeout> | undefined

/** The service had too much to do: reads everything again a little later, and once more much later, but no third time. */
function cfgRateLimitRefetch(): void {
  if (timer !== undefined || refetches === 2) return
  refetches++
  const least = refetches === 1 ? 5000 : 30_000
  const spread = refetches === 1 ? 10_000 : 30_000
  timer = setTimeout(
    () => {
      timer = undefined
      config.forgetSiteTime()
      refetching = true
      guard('configuration', () => qwCfgRefresh(true))
      refetching = false
      readOnce()
    },
    least + Math.floor(Math.random() * spread),
  )
}

let lastRun = 0

/** Reads the configuration again and redraws the screen that shows it, at most once a minute unless forced. */
export async function qwCfgRefresh(force = false): Promise<void> {
  if (!force && Date.now() - lastRun < 60_000) return
  lastRun = Date.now()
  cfgPrefetch()
  const loads = [
    config.loadFeatures(),
    config.loadLayout(),
    config.loadExpert(true),
    config.loadNaming(true),
    config.loadSupport(true),
    config.loadAiPub(true),
  ]
  void config.loadSiteCfg(true)
  await Promise.all(loads)
  guard('configuration', refreshed.redraw)
}

/** Refreshes when the user comes back, and every ten minutes while the page is visible. */
export function watchConfig(): void {
  onVisible('configuration', () => qwCfgRefresh())
  setInterval(() => document.visibilityState === 'visible' && guard('configuration', () => qwCfgRefresh()), 600_000)
}
