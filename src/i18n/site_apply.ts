/** Brings the remote configuration onto the page. */
import { all, byId } from '../base/dom.ts'
import { runSteps, type Step } from '../base/guard.ts'
import { qwTerm } from './brand.ts'
import { applyLangs } from './lang_switch.ts'
import { qwBrandApply } from './page.ts'
import { siteSteps, termPlaces } from './ports.ts'

/**
 * What has to be brought up to date, as a name and a function each. The steps on `siteSteps` are
 * wrapped in arrow functions, so their entries are looked up when a step runs and not when this
 * module loads. `refresh` is handed to the steps, but the wrapped ones and the product terms take
 * no notice of it.
 */
const STEPS: readonly Step<[refresh: boolean]>[] = [
  ['brand texts', qwBrandApply],
  ['product terms', qwTermsApply],
  ['floating button', () => siteSteps.qwFabSync()],
  ['palette', applyPalette],
  ['sign-in splash', () => siteSteps.qwSplashCfgApply()],
  ['account', () => siteSteps.account()],
  ['symbolic stars', () => siteSteps.ppSsCfgApply()],
  ['web release', () => siteSteps.qwUpdWebCheck()],
  ['languages on offer', applyLangs],
  ['holidays', () => siteSteps.hlHolApply()],
  ['notices', () => siteSteps.notices()],
]

/** Applies the configuration as it is known now; `refresh` when it was fetched again while the page is in use. */
export function qwSiteApply(refresh = false): void {
  runSteps(STEPS, refresh)
}

/**
 * Reads `data-palette` on the root element before and after the palette is applied, and syncs the
 * widget's theme only when the two differ.
 */
function applyPalette(): void {
  const palette = () => document.documentElement.getAttribute('data-palette')
  const before = palette()
  siteSteps.qwPalApply()
  if (palette() !== before) siteSteps.qwWidgetThemeSync()
}

const TERMS: readonly Step[] = [
  ['preview title', () => write(byId('pp-pv-name'), qwTerm('tPreview'))],
  [
    'form title',
    () => termPlaces.editing() || write(document.querySelector('#screen-paipan .r-title'), qwTerm('tPaipan')),
  ],
  [
    'floating button item',
    () => {
      // Under this class the items keep their text and label.
      if (document.documentElement.classList.contains('qw-fab-panel')) return
      for (const item of all('#qw-fab [data-fab="pp"]')) {
        write(item.querySelector('.serif'), qwTerm('tPaipan'))
        item.setAttribute('aria-label', qwTerm('tPaipan'))
      }
    },
  ],
  ['top bar', () => termPlaces.renderCrumbs(document.querySelector('.screen.active')?.id ?? '')],
]

/** Writes the product terms where they stand on the page. */
function qwTermsApply(): void {
  runSteps(TERMS)
}

function write(el: Element | null, text: string): void {
  // An absent element or an empty term leaves the page as it is, and an equal text isn't written
  // again.
  if (el && text && el.textContent !== text) el.textContent = text
}
