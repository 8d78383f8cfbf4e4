/** How a widget gets onto the phone's home screen: by one tap where the phone can do that, else by hand, step by step. */
import { aiPart, qwAiName } from '../../ai/availability.ts'
import { qwFabAvSvg } from '../../ai/avatars.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { capPlugin } from '../../shell/bridge.ts'
import { appDialog } from '../../shell/dialog.ts'
import { icon } from '../../shell/icons.ts'
import { qwTrack } from '../../shell/ports.ts'
import { appToast } from '../../shell/toast.ts'
import { isHuawei, type WidgetMode, widgetMode } from './widget_rules.ts'
import {
  canPinShortcut,
  placed,
  QW_WIDGET_ST,
  qwAiPinShortcut,
  qwWidgetStatusLoad,
  qwWidgetStatusVal,
  widgetCall,
} from './widgets.ts'
import './widget_sheet.css'

/**
 * `cols` and `rows` count cells of a home screen drawn as four by four. The `id` travels through
 * `data-size` to `requestPin` and ends the name of the counted feature, as in `widget_pin_mini`.
 */
interface WidgetSize {
  id: string
  title: string
  text: string
  cols: number
  rows: number
}

const QW_WIDGET_SIZES: readonly WidgetSize[] = [
  { id: 'mini', title: '迷你 2×1', text: '四柱 · 时间 · 日期', cols: 2, rows: 1 },
  { id: 'bar', title: '单行 4×1', text: '八字一行 · 日期农历', cols: 4, rows: 1 },
  { id: 'square', title: '方形 2×2', text: '时间 · 日期 · 四柱 · 时辰', cols: 2, rows: 2 },
  { id: 'wide', title: '宽幅 4×2', text: '四柱 · 日期 · 能量语', cols: 4, rows: 2 },
  { id: 'large', title: '大 4×4', text: '全部信息 · 表盘 · 能量语', cols: 4, rows: 4 },
]

/** The home screen's cells, with those that a widget takes. */
function qwWidgetSizeSvg({ cols, rows }: WidgetSize): Markup {
  // Cells run row by row: number 6 is column 2, row 1, at x = 37, y = 11. They are 16 by 8 in
  // steps of 18 by 10, which leaves gaps of 2. For 4×2 the first eight are marked.
  const cells = Array.from({ length: 16 }, (_, i) => {
    const [c, r] = [i % 4, Math.floor(i / 4)]
    return html`<rect x="${1 + 18 * c}" y="${1 + 10 * r}" width="16" height="8" rx="1.5"${c < cols && r < rows && html` class="in"`}/>`
  })
  // The frame ends where the last taken cell ends: two columns give a width of 34, from 1 to 35.
  return html`<svg class="wg-size" viewBox="0 0 72 40" aria-hidden="true" focusable="false">${cells}<rect class="edge" x="1" y="1" width="${18 * cols - 2}" height="${10 * rows - 2}" rx="2.5"/></svg>`
}

const heading = (text: string) => html`<h3>${text}</h3>`
const hint = (text: string) => html`<p class="note">${text}</p>`
const warning = (text: string) => html`<p class="wg-warn">${text}</p>`
const steps = (...texts: string[]) => html`<ol>${texts.map(text => html`<li><span>${text}</span></li>`)}</ol>`

/**
 * The rows act through `data-tap`, which names the handlers at the end of the file. The
 * assistant's row is there only if the phone can pin a shortcut.
 */
function pickList(): Markup {
  const option = (picture: Markup, title: string | Markup, text: string, tap: Markup) =>
    html`<button class="row" ${tap}>${picture}<span><b>${title}</b><small>${text}</small></span>${icon('go', 'go')}</button>`
  const sizes = QW_WIDGET_SIZES.map(size =>
    option(qwWidgetSizeSvg(size), size.title, size.text, html`data-tap="qwWidgetPin" data-size="${size.id}"`),
  )
  return html`${heading('选择尺寸，添加到桌面')}<div class="wg-list">${sizes}</div>${
    canPinShortcut() &&
    html`${heading(qnT('小助理', 'Assistant'))}<div class="wg-list">${option(
      html`<i class="wg-face">${qwFabAvSvg(aiPart('persona').avatar)}</i>`,
      html`${qnT('问', 'Ask ')}${qnRaw(qwAiName())}`,
      qnT('桌面图标，一点直达对话', 'Home-screen icon, opens the chat'),
      html`data-tap="qwAiPinShortcut"`,
    )}</div>`
  }`
}

/**
 * A function, so that the status is read when the steps are built, after qwWidgetSheet has waited
 * for it.
 */
const androidSteps = () =>
  isHuawei(QW_WIDGET_ST, navigator.userAgent)
    ? steps('双指在桌面捏合', '点底部「窗口小工具」', '找到「青梧道」，拖到桌面')
    : steps('长按桌面空白处', '点「小组件」', '找到「青梧道」拖到桌面，可拉伸大小')

const LOOK = '放置时会打开外观页，直接返回就用默认样式'
const MISSING = '列表里没有？先打开一次 App'

/**
 * Building this text also counts `widget_guide`, so call it only for a guide that is shown. The
 * manual steps under the pick list come from androidSteps and are not counted.
 */
function guide(oldSystem: boolean): Markup {
  qwTrack.feature('widget_guide')
  if (QW_WIDGET_ST?.platform === 'ios') {
    // On iOS `oldSystem` means versions 1 to 16; "16.4" is read as 16 and gets the warning, 17
    // does not.
    return html`${heading('主屏幕')}${steps('长按主屏幕空白处', '点左上角「编辑」→「添加小组件」', '滑到列表末尾，点「青梧道」', '选好尺寸，点「添加小组件」')}
${heading('锁定屏幕')}${steps('长按锁屏，点「自定」', '点时间下方，选「青梧道」')}
${hint(MISSING)}${oldSystem && warning('小组件需要 iOS 17 或更高版本')}${hint('长按小组件可换风格与主题色')}`
  }
  return html`${androidSteps()}${hint(oldSystem ? LOOK : '长按小组件可重新配置')}${hint(MISSING)}`
}

/**
 * The mode is handed in, not worked out here, because qwWidgetPin forces `guide_unsupported` on a
 * phone that widgetMode holds for `pick`.
 */
function body(mode: WidgetMode): Markup {
  // Returns early, so this sheet has neither the status line nor the refresh button.
  if (mode === 'hm') return html`<div class="wg">${warning('鸿蒙 6 暂不支持安卓小组件')}</div>`
  const { oldSystem } = widgetMode(QW_WIDGET_ST, navigator.userAgent)
  const how =
    mode === 'pick'
      ? html`${pickList()}${
          oldSystem
            ? html`${hint(LOOK)}${heading('没弹出确认框？按下面步骤手动添加')}${androidSteps()}`
            : hint('添加后长按小组件可换风格与主题色')
        }`
      : html`${mode === 'guide_unsupported' && warning('当前桌面不支持一键添加，请手动添加')}${guide(oldSystem)}`
  return html`<div class="wg"><p>四柱、时辰、农历上桌面，随日柱五行换色</p>${how}
<div class="wg-foot"><span class="wg-status" role="status">${qwWidgetStatusVal()}</span><button class="btn low" data-tap="qwWidgetRefresh">刷新小组件</button></div></div>`
}

/**
 * Counted when the sheet opens. `guide_unsupported` is counted as `widget_guide` too, since body
 * calls guide for it.
 */
const LOGGED: Partial<Record<WidgetMode, string>> = {
  guide_unsupported: 'widget_pin_unsupported',
  hm: 'widget_hm_container',
}

/** Opens the sheet. */
export async function qwWidgetSheet(): Promise<void> {
  qwTrack.feature('widget_sheet')
  // Must come first: the mode, the steps and the status line are all built from what it loads.
  await qwWidgetStatusLoad()
  const { mode } = widgetMode(QW_WIDGET_ST, navigator.userAgent)
  if (LOGGED[mode]) qwTrack.feature(LOGGED[mode])
  void appDialog({
    type: 'neutral',
    wide: true,
    title: '桌面小组件',
    message: body(mode),
    buttons: [{ label: qnT('关闭', 'Close') }],
  })
}

/** The number of the last attempt. */
let attempt = 0

/** Asks the phone to place a widget. Where it does not, the sheet says how to do it by hand. */
async function qwWidgetPin(size: string): Promise<void> {
  qwTrack.feature(`widget_pin_${size}`)
  // The phone may answer after the sheet was closed or the dialog took other content, so the text
  // is replaced only while the dialog is shown and still holds a `.wg`.
  const byHand = () => {
    const message = byId('ad-msg')
    if (message?.querySelector('.wg') && byId('app-dialog')?.classList.contains('show')) {
      setHtml(message, body('guide_unsupported'))
      message.scrollTop = 0
    }
  }
  // Without the native method there is nothing to wait for, and no failed request is counted.
  if (!capPlugin('QwWidget')?.requestPin) {
    byHand()
    return
  }
  // Both are noted before the wait, as another tap or a placed widget can change them meanwhile.
  const mine = ++attempt
  const before = placed
  const answer = await widgetCall('requestPin', { size })
  // Only an explicit false in `supported` or `shown` counts as a no: `{ ok: true }` passes, `{ ok:
  // true, shown: false }` does not, nor does a missing answer.
  const shown = answer?.ok === true && answer.supported !== false && answer.shown !== false
  // A newer attempt speaks for itself, and a change of `placed` during the wait makes the manual
  // steps needless.
  if (shown || mine !== attempt || placed !== before) return
  qwTrack.feature('widget_pin_unsupported')
  byHand()
}

async function qwWidgetRefresh(): Promise<void> {
  const done = await widgetCall('refresh')
  appToast(done ? qnT('已刷新', 'Refreshed') : qnT('刷新失败，请稍后再试', "Couldn't refresh. Please try again."))
  // The status is loaded again only after a refresh that worked; the toast does not wait for it.
  if (done) void qwWidgetStatusLoad()
}

// Registered as this module loads, which start.ts does on the way to opening the sheet, so the
// handlers are there before its buttons.
actions('tap', {
  qwWidgetPin: el => void qwWidgetPin(el.dataset.size ?? ''),
  qwWidgetRefresh: () => void qwWidgetRefresh(),
  qwAiPinShortcut() {
    qwTrack.feature('shortcut_pin_ai')
    void qwAiPinShortcut()
  },
})
