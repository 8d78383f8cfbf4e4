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

/** Ends the print that is waiting. */
let _qwPrintEnd: ((how: PrintOutcome['end']) => void) | null = null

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

/** `title` is the file's name without its ending. Never rejects. */
export function qwPrintReport(content: Markup, title: string, options: PrintOptions = {}): Promise<PrintOutcome> {
  const { chart, toast = true } = options
  if (chart)
    guard('change log', () =>
      writes.actMany('export', [chart.id || '*'], { sub: 'pdf', src: chart.famous ? 'famous' : '' }),
    )
  _qwPrintEnd?.('again')
  const page =
    byId('report-print') ??
    document.body.appendChild(Object.assign(document.createElement('div'), { id: 'report-print' }))
  const rules = document.createElement('style')
  rules.id = 'qw-print-page'
  rules.textContent = pageRules(options)
  const before = document.title
  const outcome: PrintOutcome = { ok: true, via: 'web', end: 'error' }
  const say = (text: string) => appToast(text, 2600)
  const busy = () =>
    say(qnT('上一次导出还没结束，请稍候再试', 'The previous export is still in progress — please try again shortly'))
  const noDialog = () =>
    say(qnT('无法打开系统打印，请稍后再试', 'Could not open system printing — please try again later'))

  return new Promise(resolve => {
    let [over, stopWaiting] = [false, () => {}]
    const end = (how: PrintOutcome['end']) => {
      if (over) return
      over = true
      stopWaiting()
      document.body.classList.remove('printing')
      rules.remove()
      if (document.title === title) document.title = before
      if (_qwPrintEnd === end) _qwPrintEnd = null
      resolve({ ...outcome, end: how })
    }
    /** Only for paper: a file is laid out by itself. */
    const show = () => {
      setHtml(page, content)
      document.head.append(rules)
      document.body.classList.add('printing')
      document.title = title
    }
    const failed = (error: string) => Object.assign(outcome, { ok: false, error })

    const byWeb = () => {
      outcome.via = 'web'
      stopWaiting = webPrint(how => {
        if (how === 'error') {
          failed('print')
          noDialog()
        }
        end(how)
      })
    }
    const byDialog = async () => {
      const print = capPlugin('QwWidget')?.print
      if (qwNativeHas('QwWidget', 'print') === false || !print) return byWeb()
      outcome.via = 'native'
      try {
        const answer = asRecord(await print({ jobName: title }))
        if (over) return
        outcome.cancelled = !!answer.cancelled
        if (answer.ok === false) {
          failed(String(answer.error || 'fail'))
          if (answer.error === 'busy') busy()
          else noDialog()
        }
      } catch (error) {
        if (over) return
        const { code, message } = asRecord(error)
        if (code === 'UNIMPLEMENTED' || /not implemented/i.test(String(message))) return byWeb()
        failed(String(message ?? error))
        noDialog()
      }
      end('native')
    }
    const byPhone = async () => {
      const make = capPlugin('QwWidget')?.exportPdf
      if (qwNativeHas('QwWidget', 'exportPdf') === false || !make) return byDialog()
      outcome.via = 'pdf'
      try {
        const answer = asRecord(await make({ fileName: title }))
        if (over) return
        if (answer.ok === true) {
          const { cancelled, shared, pages, fileName } = answer
          Object.assign(outcome, {
            cancelled: !!cancelled,
            shared: !!shared,
            pages: Number(pages) || 0,
            file: fileName,
          })
          if (!cancelled && toast) say(qnT('已生成 PDF', 'PDF created'))
          return end('pdf')
        }
        if (answer.error === 'busy') {
          failed('busy')
          busy()
          return end('pdf')
        }
        outcome.pdfError = String(answer.error || 'fail')
      } catch (error) {
        if (over) return
        const { code, message } = asRecord(error)
        outcome.pdfError = String(code ?? message ?? error)
      }
      return byDialog()
    }
    const byFile = async () => {
      outcome.via = 'file'
      const making = makingPdf()
      stopWaiting = making.close
      const { head, noHead1, noFoot1 } = options
      const made = await qwPdfMake(content, title, {
        head,
        noHead1,
        noFoot1,
        seen: making.seen,
        stopped: () => over || making.stopped(),
      })
      if (over) return
      making.close()
      if (making.stopped()) {
        outcome.cancelled = true
        return end('stopped')
      }
      if (!made.ok) {
        outcome.fileError = made.error || 'fail'
        show()
        return byWeb()
      }
      const image = 'image' in made
      Object.assign(outcome, { pages: made.pages, file: `${title}.${image ? 'png' : 'pdf'}`, ...(image && { image }) })
      if (toast) say(image ? qnT('已保存长图', 'Saved as a long image') : qnT('已下载 PDF', 'PDF downloaded'))
      end('file')
    }

    _qwPrintEnd = end
    const native = isNativeApp() && capPlugin('QwWidget')
    const file = !native && qwPdfWanted() && qwPdfCanvasOk()
    if (!file) show()
    qwRaf2(() => {
      if (over) return
      if (native) void byPhone()
      else if (file) void byFile()
      else byWeb()
    })
  })
}

/** Head and page number in the margins of the paper. */
function pageRules({ head = '', noHead1, noFoot1 }: PrintOptions): string {
  const text = head.replace(/[\\"]/g, '').replace(/[\r\n]+/g, ' ')
  const none = (place: string) => `@${place} { content:none }`
  return `@page { ${text && `@top-center { content:"${text}"; font:8.5pt dot,sans-serif; color:#A6392C; letter-spacing:1px }`}
@bottom-center { content:counter(page) " / " counter(pages); font-size:8.5pt; color:#888 } }
@page :first { ${noHead1 ? none('top-center') : ''} ${noFoot1 ? none('bottom-center') : ''} }`
}
