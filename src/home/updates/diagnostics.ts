/** What helps to find out why something went wrong on a phone: its engine and the last errors, to copy and send. */
import { qwChartFixDiag } from '../../archive/upkeep/diagnosis.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html } from '../../base/html.ts'
import { asRecord, local } from '../../base/storage.ts'
import { two } from '../../base/text.ts'
import { inScript, qnEn, qnT } from '../../i18n/lang.ts'
import { qwCopyText } from '../../shell/copy.ts'
import { appDialog } from '../../shell/dialog.ts'
import { ERROR_LOG, type ErrorLogEntry } from '../../shell/error_log.ts'
import { APP_VERSION, QW_APP } from '../../shell/mode.ts'
import { appToast } from '../../shell/toast.ts'
import { appPlatform, chromeVersion } from './engine_info.ts'
import './diagnostics.css'

/** Whether the gap between boxes in a row works; engines before 2020 say that they know the word, which is true of grids. */
function qwFgapOK(): boolean {
  const box = document.createElement('div')
  box.style.cssText = 'position:absolute;visibility:hidden;display:flex;flex-direction:column;row-gap:1px'
  // The two children are empty and have no height, so the column's only possible height is the gap
  // between them: 1 where row-gap works in a flex box, 0 where it is ignored.
  box.append(document.createElement('i'), document.createElement('i'))
  document.body.append(box)
  const works = box.scrollHeight === 1
  box.remove()
  return works
}

/**
 * An engine that does not know the selector throws a syntax error while parsing it; whether
 * anything on the page matches does not matter.
 */
function hasOK(): boolean {
  try {
    document.querySelector(':has(a)')
    return true
  } catch {
    return false
  }
}

/** What the page runs in. */
function qwCompatInfo() {
  return {
    ver: APP_VERSION,
    plat: appPlatform(),
    app: QW_APP,
    ua: navigator.userAgent,
    chrome: chromeVersion(),
    f: {
      ins: CSS.supports('inset', '0'),
      dvh: CSS.supports('height', '100dvh'),
      cmix: CSS.supports('color', 'color-mix(in srgb,red,blue)'),
      fgap: guard('flex gap', qwFgapOK, true),
      has: hasOK(),
    },
  }
}

/** The last errors, the oldest first. */
function qwErrLog(): ErrorLogEntry[] {
  const list = local.readJson(ERROR_LOG)
  // Anything stored that is no list counts as no errors. The cut keeps the 20 entries at the end,
  // and slice makes a new list, so the caller may reverse it.
  return Array.isArray(list) ? list.slice(-20).map(entry => asRecord(entry) as unknown as ErrorLogEntry) : []
}

function errorLine({ t, m, f, l, c }: ErrorLogEntry): string {
  const at = new Date(Number(t))
  const time = [at.getHours(), at.getMinutes(), at.getSeconds()].map(two).join(':')
  const place = f ? `  @${f}:${l || 0}:${c || 0}` : ''
  return `${at.getMonth() + 1}-${two(at.getDate())} ${time}  ${m}${place}`
}

/**
 * The user agent and the error lines bypass inScript and stay as recorded, while the app's own
 * words go through it. Errors are turned round so that the newest stands first.
 */
function qwDiagText(): string {
  const { ver, plat, app, ua, chrome, f } = qwCompatInfo()
  const shells = { android: qnT('安卓 App', 'Android app'), ios: 'iOS App', web: qnT('网页', 'Web') }
  if (qnEn()) shells.ios = 'iOS app'
  const mode = plat === 'web' && app ? qnT('（APP 模式）', ' (app mode)') : ''
  const works = (yes: boolean) => (yes ? qnT('支持', 'yes') : qnT('不支持', 'NO'))
  const features = { inset: f.ins, 'flex gap': f.fgap, dvh: f.dvh, 'color-mix': f.cmix, ':has': f.has }
  const listed = Object.entries(features).map(([name, yes]) => `${name} ${works(yes)}`)
  const errors = qwErrLog().reverse()
  return [
    inScript(qnT('App 版本：v', 'App version: v') + ver),
    inScript(qnT('壳类型：', 'Shell: ') + shells[plat] + mode),
    inScript(qnT('内核：', 'Engine: ') + (chrome ? `Chrome/${chrome}` : qnT('非 Chromium', 'not Chromium'))),
    `UA: ${ua}`,
    inScript(qnT('特性：', 'Features: ') + listed.join(' · ')),
    inScript(guard('chart upkeep', () => qwChartFixDiag(qnEn()), '')),
    '',
    inScript(
      qnT(`最近前端错误（${errors.length} 条）`, `Recent errors (${errors.length})`) +
        (errors.length ? '' : qnT('：无', ': none')),
    ),
    ...errors.map(errorLine),
  ].join('\n')
}

/** Shows it; what was copied stays in sight. */
export async function qwDiagOpen(): Promise<void> {
  // Each opening builds the text anew, so errors logged since the last one appear too.
  const open = () =>
    appDialog({
      type: 'info',
      wide: true,
      title: qnT('诊断信息', 'Diagnostics'),
      message: html`<pre class="qw-raw diag" id="qw-diag">${qwDiagText()}</pre>`,
      buttons: [{ label: qnT('复制', 'Copy'), value: 'copy', primary: true }, { label: qnT('关闭', 'Close') }],
    })
  let answer = open()
  while ((await answer) === 'copy') {
    // The copy button has answered the old dialog, so a new one opens first: qwDiagCopy looks up
    // qw-diag in the page and may have to select its text there. Any answer other than 'copy' ends
    // the loop.
    answer = open()
    qwDiagCopy()
  }
}

function qwDiagCopy(): void {
  const text = byId('qw-diag')
  qwCopyText(text?.textContent, undefined, () => {
    // When copying fails, the whole report is selected, so that a long press can copy it by hand
    // as the toast says.
    if (text) window.getSelection()?.selectAllChildren(text)
    appToast(qnT('复制失败，已选中文本，可长按复制', 'Copy failed — text selected, long-press to copy'))
  })
}
