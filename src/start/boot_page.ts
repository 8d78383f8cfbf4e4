/**
 * Runs right behind the markup that is painted first and finishes it: the site's brand texts, the day, the open tab,
 * the season's drawing, texts that fit their tiles.
 */
import { showWays } from '../account/splash/ways.ts'
import { all, byId } from '../base/dom.ts'
import { runSteps } from '../base/guard.ts'
import { asRecord, local } from '../base/storage.ts'
import { authBlock } from '../cloud/shipped_config.ts'
import type { SiteConfig } from '../cloud/site_config.ts'
import { qwGridFit } from '../home/grid/grid_fit.ts'
import { QW_PRIVACY_VER } from '../home/legal/settings.ts'
import { dayText } from '../home/today/day_text.ts'
import { drawHoliday } from '../home/today/holiday_line.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { watchBars } from '../shell/bars.ts'
import { startLaunch } from '../shell/launch/launch.ts'
import { QW_APP } from '../shell/mode.ts'
import { drawHome, keptArt } from '../shell/season/drawing.ts'

const root = document.documentElement

runSteps([
  ['first taps', keepTaps],
  [
    'brand texts on the page',
    () => {
      const texts = window.QW_BN0
      if (texts) for (const el of all('[data-bn]')) el.textContent = texts[el.dataset.bn as keyof typeof texts] ?? ''
    },
  ],
  [
    'sign-in splash',
    () => {
      if (!root.classList.contains('qw-splash-on')) return
      const { on } = asRecord(local.readJson('qw_sms_st'))
      const site = local.readJson('qw_site')
      byId<HTMLInputElement>('sp-agree')!.checked = local.read('qw_privacy_ack') === QW_PRIVACY_VER
      showWays(QW_APP, authBlock(site ? (asRecord(site) as SiteConfig) : null), typeof on === 'boolean' ? on : null)
    },
  ],
  ['show brand texts', () => root.classList.contains('qw-bn') && root.classList.add('qw-bn-ok')],
  // before the tiles are measured, so that the tab does not fade in
  [
    'open tab',
    () => {
      const tab = root.classList.contains('qw-lr-me') ? 'me' : 'home'
      document.querySelector(`.tabbar [data-tab="${tab}"]`)?.classList.add('on')
    },
  ],
  [
    'day',
    () => {
      byId('home-date')!.textContent = dayText(new Date(), APP_LANG)
    },
  ],
  ['holiday', drawHoliday],
  [
    'seasonal drawing',
    () => {
      const art = root.dataset.palette === 'jieqi' && keptArt(Number(root.dataset.jq))
      if (art) drawHome(art)
    },
  ],
  ['tiles', () => qwGridFit()],
  // tiles that the service has laid out are not those of the markup; `renderHome` shows them
  ['tiles of the service', () => local.read('qw_layout') && root.classList.add('qw-tiles-wait')],
  [
    'launch screen',
    () => {
      if (!window.qwBrandCur) return
      const brand = asRecord(local.readJson('qw_site')).brand
      startLaunch(window.qwBrandCur, brand, local.read('qingwu_lang'))
    },
  ],
  ['system bars', watchBars],
  ['show the page', () => root.classList.remove('qw-wait')],
])

/** Until the page's scripts listen, the last tap is kept for them, and its button shows that it was heard. */
function keepTaps(): void {
  let last: HTMLElement | null = null
  const keep = ({ target }: Event) => {
    const button = (target as Element).closest<HTMLElement>('[data-tap]')
    if (!button) return
    last?.removeAttribute('aria-busy')
    last = button
    last.setAttribute('aria-busy', 'true')
  }
  document.addEventListener('click', keep)
  window.qwTap0 = () => {
    document.removeEventListener('click', keep)
    last?.removeAttribute('aria-busy')
    return last
  }
}
