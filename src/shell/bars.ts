/**
 * The bars that the system draws around the page take its colours. The script behind the page's first markup starts this;
 * the bars then follow every change of the page's look, also the launch screen and its end.
 */
import { guard } from '../base/guard.ts'
import { capPlugin, isNativeApp, qwNativeHas } from './bridge.ts'

type Rgb = [red: number, green: number, blue: number]

/** Red, green and blue of a colour as style sheets and computed styles write it; null for none and for a clear one. */
function colour(text: string): Rgb | null {
  const hex = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(text.trim())?.[1]
  if (hex) {
    const wide = hex.length === 3 ? hex.replace(/./g, '$&$&') : hex
    return [0, 2, 4].map(at => Number.parseInt(wide.slice(at, at + 2), 16)) as Rgb
  }
  const [red, green, blue, alpha = 1] = (/^rgba?\(([^)]+)\)$/.exec(text.trim())?.[1] ?? '').split(/[\s,/]+/).map(Number)
  if (!(blue! >= 0) || alpha < 0.5) return null
  return [red!, green!, blue!].map(part => Math.min(Math.max(Math.round(part), 0), 255)) as Rgb
}

const written = (rgb: Rgb) => `#${rgb.map(part => (256 + part).toString(16).slice(1)).join('')}`

const root = document.documentElement
let shown = ''

/** Gives the system the colours of the page as it is now; `force`: also when they are the same as before. */
function qwBarsSync(force = false): void {
  const styles = getComputedStyle(root)
  const ground = (selector: string) => {
    const el = document.querySelector(selector)
    return el && getComputedStyle(el).display !== 'none' ? colour(getComputedStyle(el).backgroundColor) : null
  }
  const brand = ground('.qw-brand-on #qw-brand')
  const top = brand ?? colour(styles.getPropertyValue('--paper'))
  if (!top) return
  const tabs = !brand && document.querySelector<HTMLElement>('.app-mode .tabbar')
  const below = tabs && getComputedStyle(tabs).display !== 'none'
  const bottom = (below && (ground('.tabbar') ?? colour(styles.getPropertyValue('--card')))) || top
  const bars = {
    top: written(top),
    bottom: written(bottom),
    dark: (0.299 * top[0] + 0.587 * top[1] + 0.114 * top[2]) / 255 < 0.5,
  }
  const now = JSON.stringify(bars)
  if (now === shown && !force) return
  shown = now
  let meta = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
  if (!meta) {
    meta = document.createElement('meta')
    meta.name = 'theme-color'
    document.head.append(meta)
  }
  meta.content = bars.top
  if (!isNativeApp()) return
  guard('system bars', () =>
    qwNativeHas('QwWidget', 'setBars')
      ? capPlugin('QwWidget')?.setBars?.(bars)
      : capPlugin('StatusBar')?.setStyle?.({ style: bars.dark ? 'DARK' : 'LIGHT' }),
  )
}

/** What the page's colours depend on. */
const COLOURS = ['class', 'data-theme', 'data-palette', 'data-mix', 'data-mix-el', 'data-jq']

/** Follows every change of the page's colours from now on. Called once. */
export function watchBars(): void {
  let due = false
  const sync = () => {
    if (due) return
    due = true
    setTimeout(() => {
      due = false
      guard('system bars', qwBarsSync)
    })
  }
  new MutationObserver(sync).observe(root, { attributeFilter: COLOURS })
  // Safari 12 knows no events on media queries
  matchMedia('(prefers-color-scheme: dark)').addListener(sync)
  document.addEventListener('DOMContentLoaded', sync)
  window.addEventListener('load', sync)
  qwBarsSync()
}
