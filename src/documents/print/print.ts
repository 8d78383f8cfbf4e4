/**
 * A document leaves the app: as the phone's own PDF, by its print dialog, as a file made here, or by the browser's print
 * dialog, whichever of them is there first.
 */
import './print.css'
import { writes } from '../../archive/ports.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { type Markup, setHtml } from '../../base/html.ts'
import { asRecord, local } from '../../base/storage.ts'
import { qnT } from '../../i18n/lang.ts'
import { capPlugin, isNativeApp, qwNativeHas } from '../../shell/bridge.ts'
import { appToast } from '../../shell/toast.ts'
import { qwPdfCanvasOk, qwPdfMake, qwRaf2 } from '../pdf/make.ts'
import { makingPdf } from './making.ts'
import { webPrint } from './web_print.ts'

export interface PrintOptions {
  /** What stands at the top of each page. */
  head?: string
  /** The first page is a cover: neither head nor number. */
  noHead1?: boolean
  noFoot1?: boolean
  /** The caller tells what has become of it. */
  toast?: boolean
  /** The chart that leaves the app, for the log: its record, if it has one, and whether it is a famous person's. */
  chart?: { id: string | null; famous: boolean }
}

export interface PrintOutcome {
  ok: boolean
  via: 'web' | 'pdf' | 'native' | 'file'
  /** `again`: a newer print has ended this one. `stopped`: the user did. */
  end: 'pdf' | 'native' | 'file' | 'afterprint' | 'back' | 'timeout' | 'error' | 'again' | 'stopped'
  error?: string
  /** Why the first way failed and another one was taken. */
  pdfError?: string
  fileError?: string
  cancelled?: boolean
  shared?: boolean
  pages?: number
  file?: string
  image?: boolean
}

/** Whether a browser gets a file: those of phones have no print dialog worth the name. */
function qwPdfWanted(): boolean {
  if (isNativeApp()) return false
  const mode = local.read('qw_pdf_mode')
  if (mode === 'file' || mode === 'print') return mode === 'file'
  const { userAgent, maxTouchPoints = 0 } = navigator
  return (
    typeof window.print !== 'function' ||
    /Android|iPhone|iPad|iPod|Mobile|HarmonyOS|OpenHarmony|HuaweiBrowser|HONOR|HarmonyBrowser/i.test(userAgent) ||
    (userAgent.includes('Macintosh') && maxTouchPoints > 1)
  )
}

/** A document on its way out. */
interface Print {
  content: Markup
  title: string
  options: PrintOptions
  /** What is known of it so far. */
  outcome: PrintOutcome
  /** It has ended: the user did that, or a newer one. */
  over: boolean
  /** Ends what the way that it has taken waits for. */
  stopWaiting: () => void
  /** Puts it on the page. Only for paper: a file is laid out by itself. */
  show: () => void
  end: (how: PrintOutcome['end']) => void
}

/** Ends the print that is waiting. */
let _qwPrintEnd: Print['end'] | null = null

/** `title` is the file's name without its ending. Never rejects. */
export function qwPrintReport(content: Markup, title: string, options: PrintOptions = {}): Promise<PrintOutcome> {
  const { chart } = options
  if (chart)
    guard('change log', () =>
      writes.actMany('export', [chart.id || '*'], { sub: 'pdf', src: chart.famous ? 'famous' : '' }),
    )
  _qwPrintEnd?.('again')
  return new Promise(resolve => {
    const paper = paperOf(content, title, options)
    const print: Print = {
      content,
      title,
      options,
      outcome: { ok: true, via: 'web', end: 'error' },
      over: false,
      stopWaiting() {},
      show: paper.show,
      end(how) {
        if (print.over) return
        print.over = true
        print.stopWaiting()
        paper.remove()
        if (_qwPrintEnd === print.end) _qwPrintEnd = null
        resolve({ ...print.outcome, end: how })
      },
    }
    _qwPrintEnd = print.end
    const native = isNativeApp() && capPlugin('QwWidget')
    const file = !native && qwPdfWanted() && qwPdfCanvasOk()
    if (!file) print.show()
    qwRaf2(() => {
      if (print.over) return
      if (native) void byPhone(print)
      else if (file) void byFile(print)
      else byWeb(print)
    })
  })
}

/** The document on the page, where only print shows it, with the page's title as the name of its file. */
function paperOf(content: Markup, title: string, options: PrintOptions): { show: () => void; remove: () => void } {
  const page =
    byId('report-print') ??
    document.body.appendChild(Object.assign(document.createElement('div'), { id: 'report-print' }))
  const rules = document.createElement('style')
  rules.id = 'qw-print-page'
  rules.textContent = pageRules(options)
  const before = document.title
  return {
    show() {
      setHtml(page, content)
      document.head.append(rules)
      document.body.classList.add('printing')
      document.title = title
    },
    remove() {
      document.body.classList.remove('printing')
      rules.remove()
      if (document.title === title) document.title = before
    },
  }
}

const say = (text: string) => appToast(text, 2600)
const busy = () =>
  say(qnT('上一次导出还没结束，请稍候再试', 'The previous export is still in progress — please try again shortly'))
const noDialog = () =>
  say(qnT('无法打开系统打印，请稍后再试', 'Could not open system printing — please try again later'))

function failed({ outcome }: Print, error: string): void {
  Object.assign(outcome, { ok: false, error })
}

/** The phone makes a PDF and offers where to send it. */
async function byPhone(print: Print): Promise<void> {
  const { outcome } = print
  const make = capPlugin('QwWidget')?.exportPdf
  if (qwNativeHas('QwWidget', 'exportPdf') === false || !make) return byDialog(print)
  outcome.via = 'pdf'
  try {
    const answer = asRecord(await make({ fileName: print.title }))
    if (print.over) return
    if (answer.ok === true) {
      const { cancelled, shared, pages, fileName } = answer
      Object.assign(outcome, {
        cancelled: !!cancelled,
        shared: !!shared,
        pages: Number(pages) || 0,
        file: fileName,
      })
      if (!cancelled && print.options.toast !== false) say(qnT('已生成 PDF', 'PDF created'))
      return print.end('pdf')
    }
    if (answer.error === 'busy') {
      failed(print, 'busy')
      busy()
      return print.end('pdf')
    }
    outcome.pdfError = String(answer.error || 'fail')
  } catch (error) {
    if (print.over) return
    const { code, message } = asRecord(error)
    outcome.pdfError = String(code ?? message ?? error)
  }
  return byDialog(print)
}

/** The phone's own print dialog. */
async function byDialog(print: Print): Promise<void> {
  const { outcome } = print
  const open = capPlugin('QwWidget')?.print
  if (qwNativeHas('QwWidget', 'print') === false || !open) return byWeb(print)
  outcome.via = 'native'
  try {
    const answer = asRecord(await open({ jobName: print.title }))
    if (print.over) return
    outcome.cancelled = !!answer.cancelled
    if (answer.ok === false) {
      failed(print, String(answer.error || 'fail'))
      if (answer.error === 'busy') busy()
      else noDialog()
    }
  } catch (error) {
    if (print.over) return
    const { code, message } = asRecord(error)
    if (code === 'UNIMPLEMENTED' || /not implemented/i.test(String(message))) return byWeb(print)
    failed(print, String(message ?? error))
    noDialog()
  }
  print.end('native')
}

/** A PDF that is made on the page, or a long image where that fails. */
async function byFile(print: Print): Promise<void> {
  const { content, title, outcome, options } = print
  outcome.via = 'file'
  const making = makingPdf()
  print.stopWaiting = making.close
  const { head, noHead1, noFoot1 } = options
  const made = await qwPdfMake(content, title, {
    head,
    noHead1,
    noFoot1,
    seen: making.seen,
    stopped: () => print.over || making.stopped(),
  })
  if (print.over) return
  making.close()
  if (making.stopped()) {
    outcome.cancelled = true
    return print.end('stopped')
  }
  if (!made.ok) {
    outcome.fileError = made.error || 'fail'
    print.show()
    return byWeb(print)
  }
  const image = 'image' in made
  Object.assign(outcome, { pages: made.pages, file: `${title}.${image ? 'png' : 'pdf'}`, ...(image && { image }) })
  if (options.toast !== false)
    say(image ? qnT('已保存长图', 'Saved as a long image') : qnT('已下载 PDF', 'PDF downloaded'))
  print.end('file')
}

/** The browser's print dialog. */
function byWeb(print: Print): void {
  print.outcome.via = 'web'
  print.stopWaiting = webPrint(how => {
    if (how === 'error') {
      failed(print, 'print')
      noDialog()
    }
    print.end(how)
  })
}

/** Head and page number in the margins of the paper, which would be dark at night without the light scheme. */
function pageRules({ head = '', noHead1, noFoot1 }: PrintOptions): string {
  const text = head.replace(/[\\"]/g, '').replace(/[\r\n]+/g, ' ')
  const none = (place: string) => `@${place} { content:none }`
  return `@media print { :root { color-scheme:light !important } }
@page { ${text && `@top-center { content:"${text}"; font:8.5pt dot,sans-serif; color:#A6392C; letter-spacing:1px }`}
@bottom-center { content:counter(page) " / " counter(pages); font-size:8.5pt; color:#888 } }
@page :first { ${noHead1 ? none('top-center') : ''} ${noFoot1 ? none('bottom-center') : ''} }`
}
