/** Fields and buttons of the account's forms. */
import './fields.css'
import { byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { underWay } from '../base/under_way.ts'
import { appToast } from '../shell/toast.ts'

/** A field whose name stands in it until something is written. `more` are its attributes. */
export function askField(id: string, name: string, more: Markup, side?: Markup, sample = ' '): Markup {
  return html`<label class="ask${side && ' with'}"><input id="${id}" placeholder="${sample}" ${more}><span>${name}</span>${side}</label>`
}

/** A dialog's field for a code that was sent, with the button that sends another one. */
export function codeField(send: Markup): Markup {
  const more = html`type="text" inputmode="numeric" autocomplete="one-time-code" maxlength="6"`
  return askField('ad-input', '6 位验证码', more, send)
}

/** The code in that field; '' when there is none yet, which is said. */
export function typedCode(): string {
  const code = qcVal('ad-input').replace(/\s/g, '')
  if (/^\d{6}$/.test(code)) return code
  appToast('请输入 6 位验证码')
  return ''
}

/** The name of a legal page, which opens it. */
export function doc(name: string, page: string): Markup {
  return html`<span class="kb doc" role="link" tabindex="0" data-tap="openDoc" data-doc="${page}">${name}</span>`
}

/** Stands below every field for a referrer, for it may have filled itself in. */
export const REFERRER_SEES = html`<p class="hint">推荐人会看到你的昵称和注册日期</p>`

/** Tells password managers whose new password stands beside it. */
export function accountName(email?: string): Markup {
  return html`<input class="ac-hp" type="text" autocomplete="username" value="${email}" tabindex="-1" aria-hidden="true" readonly>`
}

/** What is written in a field, without outer blanks; empty when there is no such field. */
export function qcVal(id: string): string {
  return byId<HTMLInputElement>(id)?.value.trim() ?? ''
}

/** Says what is wrong with a field, also beside it until something else is written there, and leads to it. */
export function wrongField(id: string, text: string | Markup, ms?: number): void {
  appToast(text, ms)
  const input = byId<HTMLInputElement>(id)
  const box = input?.closest('.ask')
  if (!input || !box) return
  const line = `${id}-err`
  byId(line)?.remove()
  box.insertAdjacentHTML('afterend', String(html`<p class="hint err" id="${line}">${text}</p>`))
  box.classList.add('bad')
  input.setAttribute('aria-invalid', 'true')
  input.setAttribute('aria-describedby', line)
  input.focus()
  const over = () => {
    byId(line)?.remove()
    box.classList.remove('bad')
    for (const name of ['aria-invalid', 'aria-describedby']) input.removeAttribute(name)
  }
  input.addEventListener('input', over, { once: true })
}

/** Leads from one field on to the next after a wait. Whoever writes in a third one by then goes on there. */
export function leadOn(from: string, to: string): void {
  if (!document.activeElement?.matches(`input:not(#${from})`)) byId(to)?.focus()
}

const running = new Set<string>()

/** Does what a button is for, once at a time; the button shows that it is under way. */
export async function once(button: string, run: () => Promise<unknown>): Promise<void> {
  if (running.has(button)) return
  running.add(button)
  try {
    await underWay(byId(button), run())
  } finally {
    running.delete(button)
  }
}

const timers = new Map<string, number>()

/** Keeps a button from being used for so many seconds, which it counts down, and then names it `after`. */
export function countDown(button: string, seconds: number, during: (left: number) => string, after: string): void {
  stopCount(button)
  // one may be put back, the other stands still while the phone sleeps
  const [time, ticks] = [Date.now(), performance.now()]
  const tick = () => {
    const el = byId<HTMLButtonElement>(button)
    const gone = Math.max(Date.now() - time, performance.now() - ticks)
    const left = Math.ceil(Math.max(1, seconds) - gone / 1000)
    if (!el || left <= 0) stopCount(button)
    if (!el) return
    el.disabled = left > 0
    el.textContent = left > 0 ? during(left) : after
  }
  timers.set(button, window.setInterval(tick, 1000))
  tick()
}

export function stopCount(button: string): void {
  clearInterval(timers.get(button))
  timers.delete(button)
}
