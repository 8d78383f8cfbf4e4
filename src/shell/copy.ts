/** Copying a text to the clipboard, with a word to the user about whether it worked. */
import { focusBack } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { qnT } from '../i18n/lang.ts'
import { capPlugin } from './bridge.ts'
import { appToast } from './toast.ts'

/** A text for the toast, or an action in its place. */
type Feedback = string | (() => void)

/** Copies `value` as text; true when it was copied or the system is still at it, and the feedback follows. */
export function qwCopyText(value: unknown, done?: Feedback, failed?: Feedback): boolean {
  const text = value == null ? '' : String(value)
  const yes = () => tell(done, qnT('已复制', 'Copied'))
  const no = () => tell(failed, qnT('复制失败，请长按选中复制', 'Copy failed — please long-press to copy'))
  if (!text) {
    no()
    return false
  }
  // first by the page's own command: only that one is sure to run inside the user's gesture
  const copied = guard('copy', () => copyNow(text), false)
  const written = writeTo(text)
  if (written) written.then(yes, copied ? yes : no)
  else if (copied) yes()
  else no()
  return written ? true : copied
}

function tell(feedback: Feedback | undefined, otherwise: string): void {
  if (typeof feedback === 'function') guard('copy feedback', feedback)
  else appToast(feedback || otherwise)
}

/** The native clipboard, else the web's; undefined when there is neither. */
function writeTo(text: string): Promise<unknown> | undefined {
  try {
    const native = capPlugin('Clipboard')
    if (native?.write) return Promise.resolve(native.write({ string: text }))
    return navigator.clipboard?.writeText?.(text)
  } catch (error) {
    return Promise.reject(error)
  }
}

function copyNow(text: string): boolean {
  const area = document.createElement('textarea')
  area.value = text
  area.readOnly = true
  // 16 px: phones zoom in on smaller fields
  area.style.cssText = 'position:fixed;top:0;left:0;width:1px;height:1px;opacity:0;font-size:16px'
  const before = document.activeElement
  document.body.append(area)
  try {
    area.focus({ preventScroll: true })
    area.select()
    area.setSelectionRange(0, text.length)
    return document.execCommand('copy')
  } finally {
    area.remove()
    focusBack(before)
  }
}
