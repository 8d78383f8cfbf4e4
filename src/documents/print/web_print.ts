/**
 * The browser's own print dialog, and when it is over. Some browsers stand still until it is closed, others show it later and
 * only hide the page or take the focus; few tell.
 */

export type PrintEnd = 'afterprint' | 'back' | 'timeout' | 'error'

/** How long the page must have been back, and how long is waited at all, in ms. */
const [BACK, LONG, AGAIN, LONGEST] = [1500, 120_000, 60_000, 600_000]

/** Opens the dialog; `done` learns how it ended, once. Gives what stops the waiting. */
export function webPrint(done: (end: PrintEnd) => void): () => void {
  const timers: number[] = []
  let [told, calling, left, android] = [false, true, false, /android/i.test(navigator.userAgent)]
  let settling = 0
  const stop = () => {
    for (const [target, name, run] of heard) target.removeEventListener(name, run)
    media?.removeListener?.(turned)
    for (const timer of [...timers, settling]) clearTimeout(timer)
  }
  const end = (how: PrintEnd) => {
    stop()
    done(how)
  }
  const away = () => document.hidden || !document.hasFocus()
  const settle = () => {
    if (calling || !(told || left)) return
    clearTimeout(settling)
    settling = window.setTimeout(() => !away() && end(told ? 'afterprint' : 'back'), BACK)
  }
  const leave = () => {
    if (!calling) left = true
    clearTimeout(settling)
  }
  const before = () => {
    // the dialog comes after the call has returned, as on Android
    if (!calling) android = true
    leave()
  }
  const after = () => {
    told = true
    if (!away()) settle()
  }
  const turned = ({ matches }: { matches: boolean }) => (matches ? before() : after())
  const heard: [EventTarget, string, () => void][] = [
    [window, 'beforeprint', before],
    [window, 'afterprint', after],
    [window, 'blur', leave],
    [window, 'focus', settle],
    [document, 'visibilitychange', () => (document.hidden ? leave() : settle())],
  ]
  for (const [target, name, run] of heard) target.addEventListener(name, run)
  const media = window.matchMedia?.('print')
  media?.addListener?.(turned)

  const started = Date.now()
  const tired = () => {
    if (away() && Date.now() - started < LONGEST) timers.push(window.setTimeout(tired, AGAIN))
    else end('timeout')
  }
  timers.push(window.setTimeout(tired, LONG))
  try {
    window.print()
  } catch {
    end('error')
    return stop
  }
  calling = false
  if (told && !android) timers.push(window.setTimeout(() => !left && !android && end('afterprint'), 600))
  return stop
}
