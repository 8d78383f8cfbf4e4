/** The bars that the system draws around the page take its colour. */
import { guard } from '../../base/guard.ts'

let shown = ''

/** Gives the system the colour of the page as it is now. */
export function qwBarsSync(): void {
  const paper = getComputedStyle(document.documentElement).getPropertyValue('--paper').trim().toLowerCase()
  if (!paper || paper === shown) return
  let meta = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
  if (!meta) {
    meta = document.createElement('meta')
    meta.name = 'theme-color'
    document.head.append(meta)
  }
  meta.content = shown = paper
}

/** What the page's colour depends on. */
const COLOURS = ['data-theme', 'data-palette', 'data-mix', 'data-mix-el', 'data-jq']

/** Follows every change of the page's colour from now on. */
export function watchBars(): void {
  const sync = () => guard('system bars', qwBarsSync)
  new MutationObserver(sync).observe(document.documentElement, { attributeFilter: COLOURS })
  // Safari 12 knows no events on media queries
  matchMedia('(prefers-color-scheme: dark)').addListener(sync)
  sync()
}
