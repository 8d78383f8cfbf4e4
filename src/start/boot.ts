/**
 * Runs in the page's head, before any style is applied: puts mode, brand, theme and palette on the root element, so
 * that the first paint is right. Only what is stored on the device counts here; the network is never asked.
 */
import { skippedSplash, splashWanted } from '../account/splash/wanted.ts'
import { runSteps, type Step } from '../base/guard.ts'
import { asRecord, local, session } from '../base/storage.ts'
import { authBlock } from '../cloud/shipped_config.ts'
import type { SiteConfig } from '../cloud/site_config.ts'
import { brandTexts } from '../i18n/brand_choice.ts'
import { isNativeApp } from '../shell/bridge.ts'
import { installErrorLog } from '../shell/error_log.ts'
import { qwBrandDay, qwBrandWant } from '../shell/launch/decision.ts'
import { QW_APP } from '../shell/mode.ts'
import { effectivePalette, qwJq0, qwMixAttr, qwPalOvr } from '../shell/palette.ts'
import { langOfLink, startTheme, veilOf } from './boot_rules.ts'

const root = document.documentElement
const stored = local.readJson('qw_site')
const site = typeof stored === 'object' && stored && !Array.isArray(stored) ? (stored as SiteConfig) : null
const palette = local.read('qingwu_palette')
const theme = local.read('qingwu_theme')

const steps: Step[] = [
  [
    'hold back',
    () => {
      // a slow device paints while it still reads the page, and then texts would change their language before the eyes
      root.classList.add('qw-wait')
      document.addEventListener('DOMContentLoaded', () => root.classList.remove('qw-wait'))
    },
  ],
  [
    'language of a shared link',
    () => {
      const lang = langOfLink(window.location.search)
      // whoever has been here before has had their choice
      const isNew = ['qingwu_lang', 'qw_privacy_ack'].every(key => local.read(key) === null)
      if (lang && isNew) local.write('qingwu_lang', lang)
    },
  ],
  ['app mode', () => QW_APP && root.classList.add('app-mode')],
  [
    'sign-in splash',
    () => {
      const token = Boolean(asRecord(local.readJson('qc_auth')).token)
      const asked = /[?&]splash=1\b/.test(window.location.search)
      if (splashWanted({ app: QW_APP, auth: authBlock(site), token, skipped: skippedSplash(), asked }))
        root.classList.add('qw-splash-on')
    },
  ],
  [
    'launch screen',
    () => {
      const now = Date.now()
      const day = qwBrandDay(now)
      const record = qwBrandWant(authBlock(site), now, {
        nat: isNativeApp(),
        still: matchMedia('(prefers-reduced-motion:reduce)').matches,
        shown: session.read('qw_brand_shown') === '1',
        day: local.read('qw_brand_day'),
        seen: local.read('qw_brand_seen'),
        q: window.location.search,
      })
      if (!record) return
      window.qwBrandCur = record
      root.classList.add('qw-brand-on')
      if (record.pv) return
      session.write('qw_brand_shown', '1')
      local.write('qw_brand_day', day)
      if (!(Number(local.read('qw_brand_seen')) >= record.ver)) local.write('qw_brand_seen', String(record.ver))
    },
  ],
  [
    'brand texts',
    () => {
      const texts = brandTexts(site?.brand, local.read('qingwu_lang'))
      if (!texts) return
      window.QW_BN0 = texts
      document.title = `${texts.name} · ${texts.slogan}`
      root.classList.add('qw-bn')
      setTimeout(() => root.classList.add('qw-bn-ok'), 600)
    },
  ],
  [
    'palette',
    () => {
      root.setAttribute('data-palette', 'fire')
      const shown = effectivePalette(site?.palette, palette, theme)
      root.setAttribute('data-palette', shown)
      if (shown === 'jieqi') window.QW_JQ0 = qwJq0()
    },
  ],
  ['mix', () => qwMixAttr(site?.palette)],
  ['accents', () => qwPalOvr(site?.palette)],
  [
    'theme',
    () => {
      const shown = startTheme(theme, palette)
      if (shown) root.setAttribute('data-theme', shown)
    },
  ],
  [
    'language return',
    () => {
      const veil = veilOf(session.readJson('qw_lang_ret'), QW_APP, Date.now())
      if (!veil.length) return
      root.classList.add(...veil)
      window.qwLrOff = () => root.classList.remove('qw-lr', 'qw-lr-me')
      window.addEventListener('load', () => setTimeout(() => window.qwLrOff?.(), 2500))
      setTimeout(() => window.qwLrOff?.(), 6000)
    },
  ],
]

runSteps([['error log', installErrorLog], ...steps])
