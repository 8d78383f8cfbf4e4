/**
 * How the page looks: light or dark, and its colours. A choice is stored and shown at once. The script in the page's
 * head applies what is stored before the first paint, by the same rules (`shell/palette.ts`).
 */
import { actions } from '../../base/actions.ts'
import { all, byId, markPressed } from '../../base/dom.ts'
import { runSteps } from '../../base/guard.ts'
import { html, setHtml } from '../../base/html.ts'
import { asRecord, local } from '../../base/storage.ts'
import { onVisible } from '../../base/visible.ts'
import { QC } from '../../cloud/client.ts'
import { qnT } from '../../i18n/lang.ts'
import { siteSteps } from '../../i18n/ports.ts'
import {
  type DayElement,
  effectivePalette,
  type PaletteId,
  paletteChoice,
  QW_MIX_IDS,
  qwMixAttr,
  qwMixCfg,
  qwMixEl,
  qwPalOvr,
} from '../../shell/palette.ts'
import { captions, qwJqApply } from '../../shell/season/season.ts'
import { setSeg } from '../../shell/segments.ts'
import { appToast } from '../../shell/toast.ts'
import { paletteRow } from './appearance_row.ts'
import { paletteCaption, paletteName, QW_MIX_NAMES, QW_PALETTES, seasonCaption } from './appearance_texts.ts'
import './appearance.css'

const root = document.documentElement

export type Theme = 'paper' | 'dark' | 'auto' | 'jieqi'
const THEMES: readonly Theme[] = ['paper', 'dark', 'auto', 'jieqi']

type Key = 'qingwu_theme' | 'qingwu_palette' | 'qingwu_palette_mix'

/** Choices that storage has refused; they hold until the page is loaded again. */
const unsaved = new Map<Key, string>()

const read = (key: Key) => unsaved.get(key) ?? local.read(key)

function keep(key: Key, choice: string): void {
  if (local.write(key, choice)) unsaved.delete(key)
  else unsaved.set(key, choice)
}

const block = () => QC.siteCfg()?.palette

/** What the site offers: palettes with a default, mixes with theirs, and the seasonal look. */
function qwPalCfg() {
  const site = block()
  return { ...paletteChoice(site), accent: asRecord(site?.accent), mix: qwMixCfg(site) }
}

/** The chosen palette, or the default one when the site does not offer it. */
function qwPalette(): PaletteId {
  const { list, def } = paletteChoice(block())
  return list.find(id => id === read('qingwu_palette')) ?? def
}

/** The appearance in force. */
export function qwThemeEff(): Theme {
  const chosen = read('qingwu_theme')
  const theme = chosen === 'qing' ? 'paper' : (THEMES.find(id => id === chosen) ?? 'auto')
  return theme === 'jieqi' && !paletteChoice(block()).jq ? 'auto' : theme
}

/** The palette that the page wears. */
export function qwPalEff(): PaletteId | 'jieqi' {
  return effectivePalette(block(), qwPalette(), qwThemeEff())
}

/** Chooses an appearance; an unknown one follows the system. */
export function setTheme(value: string): void {
  // what was one appearance once is two choices now
  if (value === 'qing' && read('qingwu_palette') === null) setPalette('metal')
  keep('qingwu_theme', value === 'qing' ? 'paper' : (THEMES.find(id => id === value) ?? 'auto'))
  const theme = qwThemeEff()
  if (theme === 'auto' || theme === 'jieqi') root.removeAttribute('data-theme')
  else root.setAttribute('data-theme', theme)
  if (qwPalEff() === root.getAttribute('data-palette')) qwThRowSync()
  else qwPalApply()
  siteSteps.qwWidgetThemeSync()
}

/** Chooses a palette; one that is not offered gives the default. */
export function setPalette(id: string): void {
  const { list, def } = paletteChoice(block())
  keep('qingwu_palette', list.find(offered => offered === id) ?? def)
  qwPalApply()
  siteSteps.qwWidgetThemeSync()
}

/** Chooses how the five colours are mixed. */
export function setMix(id: string): void {
  if (!QW_MIX_IDS.some(known => known === id)) return
  keep('qingwu_palette_mix', id)
  qwPalApply()
  siteSteps.qwWidgetThemeSync()
}

/** Whether the mixes are unfolded; undefined until a palette was applied. */
let mixesOpen: boolean | undefined

/** Dresses the page in its palette and marks the buttons. */
export function qwPalApply(): void {
  const { list, accent, mix } = qwPalCfg()
  const shown = qwPalEff()
  root.setAttribute('data-palette', shown)
  qwPalOvr(block())
  qwJqApply()
  const current = qwMixAttr(block(), read('qingwu_palette_mix'))

  if (shown !== 'jieqi' && (mixesOpen === undefined || shown !== 'mix')) mixesOpen = shown === 'mix'
  const mixes = byId('home-mix-row')
  if (mixes) mixes.hidden = !mixesOpen || shown === 'jieqi'
  for (const button of all('[data-mix-id]')) {
    const id = button.dataset.mixId!
    markPressed(button, id === current)
    button.hidden = !mix.list.some(offered => offered === id)
  }

  const colour = (id: PaletteId) =>
    String(asRecord(accent[id]).light ?? QW_PALETTES.find(known => known.id === id)?.swatch ?? '')
  const ofDay = document.querySelector<HTMLElement>('[data-mix-id="suiri"] .ico')
  if (ofDay) ofDay.style.color = colour(PALETTE_OF[qwMixEl()])
  for (const button of all('[data-pal]')) {
    const id = button.dataset.pal as PaletteId
    markPressed(button, id === shown)
    button.hidden = !list.includes(id)
    const swatch = button.querySelector<HTMLElement>('i:not(.five)')
    if (swatch) swatch.style.background = colour(id)
  }
  qwThRowSync()
}

const PALETTE_OF: Readonly<Record<DayElement, PaletteId>> = {
  mu: 'wood',
  huo: 'fire',
  tu: 'earth',
  jin: 'metal',
  shui: 'water',
}

/** Marks the appearance in force. */
function qwThRowSync(theme: Theme = qwThemeEff()): void {
  setSeg('theme', theme)
  const seasonal = document.querySelector<HTMLElement>('[data-seg="theme"] [data-v="jieqi"]')
  if (seasonal) seasonal.hidden = !paletteChoice(block()).jq
  qwThCapSync()
}

/** Says under the controls that the season decides. */
function qwThCapSync(): void {
  const seasonal = qwThemeEff() === 'jieqi'
  const captions = {
    'th-cap-theme': () => seasonCaption(Number(root.getAttribute('data-jq'))),
    'th-cap-pal': paletteCaption,
  }
  for (const [id, text] of Object.entries(captions)) {
    const slot = byId(id)
    if (!slot) continue
    slot.hidden = !seasonal
    const parts = seasonal ? text() : []
    if (!seasonal || slot.dataset.shown === parts.join('|')) continue
    slot.dataset.shown = parts.join('|')
    setHtml(slot, html`${parts.map(part => html`<span>${part}</span> `)}`)
  }
}

/** Lets the colours follow the solar terms. */
function qwJqThemePick(): void {
  setTheme('jieqi')
  appToast(
    qnT(
      '外观 · 节气：颜色会随节气自动调整，深浅跟随系统',
      'Appearance · Seasonal: colours change with the solar terms; light/dark follows your system',
    ),
    2800,
  )
}

function pickPalette(id: string): void {
  const palette = QW_PALETTES.find(known => known.id === id)
  if (!palette) return
  const name = paletteName(palette)
  if (qwThemeEff() === 'jieqi') {
    setTheme('auto')
    if (id === 'mix') mixesOpen = true
    setPalette(id)
    appToast(qnT(`外观已切回跟随系统 · 主题色 ${name}`, `Appearance back to Auto · Accent ${name}`), 2600)
  } else if (id === 'mix' && qwPalette() === 'mix') {
    mixesOpen = !mixesOpen
    qwPalApply()
  } else {
    if (id === 'mix') mixesOpen = true
    setPalette(id)
    appToast(qnT(`主题色 · ${name}`, `Accent · ${name}`))
  }
}

function pickMix(id: string): void {
  const mix = QW_MIX_IDS.find(known => known === id)
  if (!mix) return
  setMix(mix)
  const { zh, en } = QW_MIX_NAMES[mix]
  const daily = mix === 'suiri' ? qnT('（随日干变化）', ' (changes with the day)') : ''
  appToast(qnT(`五行混合 · ${zh}`, `Mix · ${en}`) + daily)
}

/** The seasonal look was a palette once. */
function qwJqMigrate(): void {
  if (local.read('qingwu_palette') !== 'jieqi') return
  keep('qingwu_theme', 'jieqi')
  local.remove('qingwu_palette')
}

/** On English pages 节气 is the solar term everywhere else. */
function qwThemeRowInit(): void {
  const seasonal = document.querySelector('[data-seg="theme"] [data-v="jieqi"]')
  if (seasonal) seasonal.textContent = qnT('节气', 'Seasonal')
}

/** Builds the palette buttons once, then shows what is in force. */
function qwPaletteRowInit(): void {
  const row = byId('home-palette-row')
  if (row && !row.querySelector('[data-pal]')) row.insertAdjacentHTML('beforeend', paletteRow().toString())
  qwPalApply()
}

/** The colours of the day change at midnight, which a page that was put aside does not notice. */
function followDay(): void {
  if (root.getAttribute('data-mix') !== 'suiri' || root.getAttribute('data-mix-el') === qwMixEl()) return
  qwPalApply()
  siteSteps.qwWidgetThemeSync()
}

/** Takes over from the script in the page's head. Called once, when the markup is there. */
export function startAppearance(): void {
  captions.provide({ qwThCapSync })
  runSteps([
    ['old seasonal palette', qwJqMigrate],
    ['seasonal label', qwThemeRowInit],
    ['appearance', () => setTheme(local.read('qingwu_theme') || 'auto')],
    ['palette buttons', qwPaletteRowInit],
  ])
  onVisible('colour of the day', followDay)
}

actions('tap', {
  setTheme: el => setTheme(el.dataset.v ?? ''),
  qwJqThemePick,
  pickPalette: el => pickPalette(el.dataset.pal ?? ''),
  pickMix: el => pickMix(el.dataset.mixId ?? ''),
})
