/** Whether the chart form holds something that was typed and not cast. */
import { all, byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'

/** The form's signature before the user's first touch; null while it is untouched. */
let base: string | null = null

/** What the chart form holds, as one text; '' without the form. */
function qwFormSig(): string {
  const form = byId('screen-paipan')
  if (!form) return ''
  const fields = all<HTMLInputElement>('input, select, textarea', form).map(field =>
    /^(checkbox|radio)$/.test(field.type) ? Number(field.checked) : field.value,
  )
  const pressed = all('[data-v].on, [aria-pressed="true"], [aria-checked="true"]', form).map(
    el => `${el.id}:${el.dataset.v ?? ''}`,
  )
  return `${fields.join('\u0001')}\u0002${pressed.join('\u0001')}`
}

/** Whether the user has changed the form since it was last reset, loaded or cast. */
export function qwFormDirty(): boolean {
  return guard('form signature', () => base !== null && base !== qwFormSig(), false)
}

/** The form starts anew: it was emptied, a record was loaded into it, or a chart was cast from it. */
export function qwFormClean(): void {
  base = null
}

/** Runs what fills something in by itself: that is no change of the user's. */
export function fillByItself(run: () => unknown): void {
  const untouched = base !== null && !qwFormDirty()
  const waits = base === notKept()
  run()
  if (untouched) base = qwFormSig()
  if (waits) base = notKept()
}

/** The form holds what was typed before the page was loaded anew. */
export function qwFormTouched(): void {
  base = ''
}

const notKept = () => `not kept: ${qwFormSig()}`

/** The chart that was cast from the form found no room on the device: the form holds it as if it had not been cast. */
export function qwFormNotKept(): void {
  base = notKept()
}

/** It was saved after all. What was changed on the form since still waits to be cast. */
export function qwFormKept(): void {
  if (base === notKept()) base = null
}

/** Takes the signature when the user first touches the form, before the touch changes anything. */
export function onFormTouch(event: Event): void {
  if (base !== null || !event.isTrusted) return
  const form = byId('screen-paipan')
  if (form?.classList.contains('active') && event.target instanceof Node && form.contains(event.target)) {
    base = guard('form signature', qwFormSig, null)
  }
}
