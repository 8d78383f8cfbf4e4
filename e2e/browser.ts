/** Opens the app in a real Chromium: one browser for the run, and a context for every page (`contexts.ts`). */
import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { type Browser, chromium, type Page } from 'playwright-core'
import { QW_PRIVACY_VER } from '../src/home/legal/settings.ts'
import { type BridgeCall, type BridgeSetup, installBridge } from './bridge.ts'
import { lendContext, type Script } from './contexts.ts'

export interface PageOptions {
  /** What follows the address of the page: `?app=1`, `#paipan`. */
  path?: string
  /** Opens the page where the cloud service is. Without one everybody is a guest. */
  service?: boolean
  width?: number
  height?: number
  /** The system's colour scheme. */
  dark?: boolean
  lang?: 'zh' | 'tw' | 'en'
  /** Local storage before the page's scripts run; values that are not texts are stored as JSON.
   * The privacy notice counts as accepted unless `qw_privacy_ack` says otherwise, the sign-in splash as skipped unless
   * `qw_splash_skip` does, and the day's cards as shown unless `qw_daily_shown` and `qc_bday_shown` do. */
  storage?: Record<string, unknown>
  /** Runs the page in the stand-in for the native shell. */
  bridge?: BridgeSetup | true
  /** Slows the processor down by this factor. */
  slow?: number
  /** Each tab has a process of its own, and goes on while another is busy. */
  apart?: boolean
  timezone?: string
  /** When the page is opened, by its own clock, which goes on from there. */
  time?: string
  /** Requests that fail, as on a phone without network; `page.unroute` with the same expression lets them pass. */
  without?: RegExp
  /** Runs in the page before its own scripts. */
  before?: () => void
}

/** The headless shell comes first: a whole browser loads its own address bar anew for each page, also unseen. */
function installed(): string {
  const places = [
    process.env.CHROMIUM,
    '/usr/bin/chromium-headless-shell',
    '/usr/bin/chromium',
    '/usr/bin/google-chrome',
    chromium.executablePath(),
  ]
  const path = places.find(place => place && existsSync(place))
  if (!path) throw new Error('no Chromium found: install one, or name it in the variable CHROMIUM')
  return path
}

/** How the browser is started. Without a locale it could not give a file a Chinese name. */
export const BROWSER = {
  executablePath: installed(),
  env: { ...process.env, LC_ALL: 'C.UTF-8' },
  // pages of one context share a process
  args: ['--renderer-process-limit=1'],
}

let browser: Promise<Browser> | undefined
/** How to end what was opened since pages were closed last. */
const open = new Set<() => Promise<unknown>>()

/** The page once it is loaded. Errors that its scripts throw end up in `pageErrors(page)`. */
export async function openPage(options: PageOptions = {}): Promise<Page> {
  const { path = '', width = 390, height = 844, dark, lang, storage = {}, bridge, slow, before } = options
  const seed: Record<string, string> = {
    qw_privacy_ack: QW_PRIVACY_VER,
    qw_splash_skip: '1',
    // near a solar term its toast would come between others
    qw_jq_alarm: '0',
  }
  if (lang) seed.qingwu_lang = lang
  for (const [key, value] of Object.entries(storage))
    seed[key] = typeof value === 'string' ? value : JSON.stringify(value)
  const scripts: Script[] = [[emptyStorage], [fillStorage, seed], [greeted, GREETINGS.filter(key => !(key in storage))]]
  if (bridge) scripts.push([installBridge, bridge === true ? {} : bridge])
  if (options.time) scripts.push([startClock, Date.parse(options.time)])
  if (before) scripts.push([before])
  browser ??= process.env.QW_BROWSER ? chromium.connect(process.env.QW_BROWSER) : chromium.launch(BROWSER)
  const wishes = { hasTouch: width < 768, timezoneId: options.timezone ?? 'Asia/Shanghai' }
  const own = options.apart && (await chromium.launch({ ...BROWSER, args: [] }))
  // a slowed page slows its process
  const { context, added, giveBack } = await lendContext(own || (await browser), wishes, scripts, !!(own || slow))
  open.add(own ? () => own.close() : giveBack)
  const headers = { 'X-Test-Page': randomUUID() }
  await context.setExtraHTTPHeaders(options.service ? headers : {})
  // the machine may be busy
  context.setDefaultTimeout(90_000)
  const page = await context.newPage()
  if (`${width} ${height}` !== '390 844') await page.setViewportSize({ width, height })
  if (dark) await page.emulateMedia({ colorScheme: 'dark' })
  unhurried(page)
  const errors: string[] = []
  thrown.set(page, errors)
  marks.set(page, headers)
  page.on('pageerror', error => errors.push(String(error)))
  // what the page's own policy forbids fails without throwing
  page.on('console', message => {
    if (message.text().includes('Content Security Policy')) errors.push(message.text())
  })
  if (slow) await (await context.newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: slow })
  if (options.without) await page.route(options.without, route => route.abort())
  await page.goto(address(options.service ? 'QW_SERVICE' : 'QW_URL') + path)
  await added[0]!.dispose()
  return page
}

/**
 * No hand is as quick as a test. The browser learns a moment after the page which entry of its history is in sight: until then
 * it would go back, or load anew, from the entry before. And a click that follows at once where something else has come under
 * the last one would count as the second tap of a double tap.
 */
function unhurried(page: Page): void {
  for (const way of ['goBack', 'goForward', 'reload'] as const) {
    const go = page[way].bind(page)
    page[way] = async options => {
      await page.waitForTimeout(100)
      return go(options)
    }
  }
  // all clicks of the page and of its locators come here
  const frame = page.mainFrame()
  let last = Number.NEGATIVE_INFINITY
  for (const way of ['click', 'dblclick', 'tap'] as const) {
    const press = frame[way].bind(frame)
    frame[way] = async (selector: string, options?: object) => {
      const soon = last + 450 - performance.now()
      if (soon > 0) await page.waitForTimeout(soon)
      await press(selector, options)
      last = performance.now()
    }
  }
}

/** The days on which the daily sign and birthdays were shown last. */
const GREETINGS = ['qw_daily_shown', 'qc_bday_shown']

/** Runs in the page, the first time only: another page of this context may have left something. */
function emptyStorage(): void {
  try {
    if (window.top === window) localStorage.clear()
  } catch {
    // there is none
  }
}

/** Runs in the page. Only an empty storage is filled, so that a reload keeps what the page has written since. */
function fillStorage(entries: Record<string, string>): void {
  try {
    if (window.top === window && !localStorage.length)
      for (const key of Object.keys(entries)) localStorage.setItem(key, entries[key]!)
  } catch {
    // a page without storage starts without a seed
  }
}

/** Runs in the page: it has greeted today, whatever day its clock has then, so that no card comes over what is tested. */
function greeted(keys: string[]): void {
  const read = Storage.prototype.getItem
  Storage.prototype.getItem = function (key) {
    return keys.includes(key) ? new Date().toLocaleDateString('sv-SE') : read.call(this, key)
  }
}

/** Runs in the page. */
function startClock(time: number): void {
  const Real = Date
  const shift = time - Real.now()
  const now = () => Real.now() + shift
  window.Date = new Proxy(Real, {
    construct: (_, given) => (given.length ? Reflect.construct(Real, given) : new Real(now())),
    get: (_, name) => (name === 'now' ? now : Reflect.get(Real, name)),
  })
}

const thrown = new WeakMap<Page, string[]>()
const marks = new WeakMap<Page, Record<string, string>>()

/** What the service knows the page by (`service_door.ts`). */
export function marksOf(page: Page): Record<string, string> {
  return marks.get(page) ?? {}
}

/** Waits until the second part of the app is there and the start-up list has run. */
export async function started(page: Page): Promise<void> {
  await page.waitForFunction(() => performance.getEntriesByName('started').length > 0)
}

/** What the page's scripts threw since it was opened. */
export function pageErrors(page: Page): string[] {
  return thrown.get(page) ?? []
}

/** The calls that the page made to the native shell's stand-in. */
export function bridgeCalls(page: Page): Promise<BridgeCall[]> {
  return page.evaluate(() => (window as unknown as { bridgeCalls: BridgeCall[] }).bridgeCalls)
}

/** Closes all pages that are open. */
export async function closePages(): Promise<void> {
  const all = Array.from(open)
  open.clear()
  await Promise.all(all.map(close => close()))
}

function address(variable: 'QW_URL' | 'QW_SERVICE'): string {
  const url = process.env[variable]
  if (!url) throw new Error(variable + ' is not set: run browser tests with `npx vitest run --project browser`')
  return url
}
