/**
 * The widgets and shortcuts on the phone's home screen. They are drawn by the native shell (plugin `QwWidget`); here is
 * what the app tells them, and what it knows of them. A shell that lacks something has it nowhere on the page.
 */
import { qwAiEntryOn, qwAiName } from '../../ai/availability.ts'
import { all, byId } from '../../base/dom.ts'
import { asRecord, local } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { ask } from '../../cloud/request.ts'
import { jqDeviceTz, qwDeviceSouth, qwHemiRaw } from '../../engine/hemisphere.ts'
import { ppTzRep } from '../../engine/places.ts'
import { inScript, qnT } from '../../i18n/lang.ts'
import { capPlugin, isNativeApp, qwNativeHas } from '../../shell/bridge.ts'
import { type DayElement, qwMixEl } from '../../shell/palette.ts'
import { qwJqWx } from '../../shell/season/season.ts'
import { appToast } from '../../shell/toast.ts'
import { qwPalEff, qwThemeEff } from '../appearance/appearance.ts'

/** Calls the widget plugin; null when it lacks the method or fails. */
export async function widgetCall(method: string, options?: unknown): Promise<Record<string, unknown> | null> {
  try {
    const call = isNativeApp() && capPlugin('QwWidget')?.[method]
    return call ? asRecord(await call(options)) : null
  } catch {
    return null
  }
}

// ---- Their look ----

const ELEMENTS: Readonly<Record<DayElement, string>> = {
  mu: 'wood',
  huo: 'fire',
  tu: 'earth',
  jin: 'metal',
  shui: 'water',
}
const STYLES = ['ink', 'wuxing', 'sky', 'seal', 'card']

function widgetPalette(): string {
  const palette = qwPalEff()
  if (palette === 'jieqi') return qwJqWx()
  if (palette !== 'mix') return palette
  return document.documentElement.getAttribute('data-mix') === 'suiri' ? ELEMENTS[qwMixEl()] : 'paper'
}

/** Where the phone is: by its last position, else by the city that stands for its zone. */
function place(): { hemiSouth: boolean; hemiTz: string; placeLng?: number } {
  const zone = jqDeviceTz()
  const known = qwHemiRaw()
  const south = known?.south ?? qwDeviceSouth()
  const tz = known?.tz ?? zone
  const city = tz === zone ? ppTzRep(zone, south) : undefined
  if (!known && !city) return { hemiSouth: false, hemiTz: '' }
  const degrees = known?.lng ?? (city ? Number(city.val.split('|')[1]) : Number.NaN)
  const placed = Math.abs(degrees) <= 180
  return { hemiSouth: south, hemiTz: tz, ...(placed && { placeLng: Math.round(degrees * 100) / 100 }) }
}

/** Dresses the widgets as the app is dressed. */
export function qwWidgetThemeSync(): void {
  if (!isNativeApp()) return
  const theme = qwThemeEff()
  const style = local.read('qw_widget_style') ?? ''
  const quote = local.read('qw_widget_quote')
  void widgetCall('setTheme', {
    palette: widgetPalette(),
    appearance: theme === 'dark' ? 'dark' : theme === 'paper' ? 'light' : 'auto',
    ...(STYLES.includes(style) && { style }),
    ...((quote === '1' || quote === '0') && { quote: quote === '1' }),
    ...place(),
  })
}

// ---- What they show while the app is closed ----

const AT = 'qw_widget_feed_ts'
const VERSION = 'qw_widget_feed_ver'
const SIX_HOURS = 6 * 3_600_000

/** Hands them the next seven days, when those that they have are old or the service has new ones. */
export async function qwWidgetFeedSync(): Promise<void> {
  if (!QC.base || !isNativeApp() || !capPlugin('QwWidget')?.setFeed) return
  const { ver = '', ttl = 0 } = QC.siteCfg()?.widget_feed ?? {}
  const age = Date.now() - Number(local.read(AT) ?? Number.NaN)
  // a clock that was set back would keep old days for ever
  if (age >= 0 && age < (ttl * 1000 || SIX_HOURS) && local.read(VERSION) === ver) return
  const feed = await ask('GET /widget/feed', { days: 7, tz: jqDeviceTz() }, { asGuest: true }).catch(() => null)
  if (feed?.ok !== true || !Array.isArray(feed.days)) return
  const taken = await widgetCall('setFeed', { json: JSON.stringify(feed), base: QC.base })
  if (taken?.ok !== true) return
  local.write(AT, String(Date.now()))
  local.write(VERSION, String(feed.ver || ver))
}

// ---- Which there are ----

export interface WidgetStatus {
  installed?: number
  platform?: string
  pinSupported?: boolean
  osVersion?: string | number
  brand?: string
  harmony?: boolean
  /** The app runs in a container where widgets do not work. */
  hmContainer?: boolean
}

export let QW_WIDGET_ST: WidgetStatus | null = null

/** Asks for the status; null without an answer, and then the one before holds. */
export async function qwWidgetStatusLoad(): Promise<WidgetStatus | null> {
  const status = await widgetCall('getStatus')
  if (!status) return null
  QW_WIDGET_ST = status
  for (const value of [byId('me-widget-wrap')?.querySelector('em'), ...all('.wg-status')]) {
    if (value) value.textContent = qwWidgetStatusVal()
  }
  return QW_WIDGET_ST
}

export function qwWidgetStatusVal(): string {
  if (QW_WIDGET_ST?.hmContainer) return qnT('暂不可用', 'Unavailable')
  const count = Number(QW_WIDGET_ST?.installed) || 0
  return count > 0 ? qnT(`已添加 ${count} 个`, `${count} added`) : qnT('未添加', 'Not added')
}

/** How many widgets the phone has placed since the page was loaded. */
export let placed = 0

/** The phone has placed one. */
export function widgetPlaced(): void {
  placed++
  appToast(qnT('已添加到桌面', 'Added to the home screen'))
  void qwWidgetStatusLoad()
}

// ---- Shortcuts ----

export interface ShortcutItem {
  id: string
  title: string
  long: string
}

/** What a long press on the app's icon offers. The phone shows these texts as they are. */
function qwShortcutItems(): ShortcutItem[] {
  const items: ShortcutItem[] = []
  const add = (id: string, title: string, more: string) =>
    items.push({ id, title: inScript(title), long: inScript(`${title} · ${more}`) })
  if (qwAiEntryOn()) add('sc_ai', qnT('问', 'Ask ') + qwAiName(), qnT('AI 小助理', 'AI assistant'))
  add('sc_paipan', qnT('开始排盘', 'New chart'), qnT('八字四柱', 'Four Pillars'))
  return items
}

let handedOver = ''

/** Hands them over when they have changed, or in any case with `force`. */
export async function qwShortcutSync(force = false): Promise<void> {
  if (!isNativeApp() || !qwNativeHas('QwWidget', 'setShortcuts')) return
  const items = qwShortcutItems()
  const now = JSON.stringify(items)
  if (now === handedOver && !force) return
  handedOver = now
  if (!(await widgetCall('setShortcuts', { items })) && handedOver === now) handedOver = ''
}

/** Puts the assistant's shortcut on the home screen. */
export async function qwAiPinShortcut(): Promise<void> {
  const item = qwShortcutItems().find(({ id }) => id === 'sc_ai')
  const answer = item && (await widgetCall('pinShortcut', item))
  if (answer?.ok === true && answer.shown !== false) return
  appToast(qnT('桌面不支持一键添加，可长按 App 图标使用', 'Not supported here, long-press the app icon instead'))
}

/** Whether that can be offered. */
export const canPinShortcut = () => qwAiEntryOn() && qwNativeHas('QwWidget', 'pinShortcut') === true
