/** What a chart cannot be cast without: a name and a birthplace. */
import { actions } from '../../base/actions.ts'
import { byId, glides } from '../../base/dom.ts'
import { ppNameTidy } from '../../base/text.ts'
import { qwTstOn } from '../../engine/birth_chart.ts'
import { qnT } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'

/** Shows that the name is missing and leads there, or takes the note away. */
export function ppNameReqShow(on: boolean): void {
  const field = byId<HTMLInputElement>('pp-name')
  const text = qnT('请填写名字', 'Please enter a name')
  note('pp-name-req', on, text)
  field?.setAttribute('aria-invalid', String(on))
  if (!on) return
  appToast(text, 2200)
  field?.focus({ preventScroll: true })
  leadTo(field)
}

/** Whether the form has a name; shows what is missing when it has none. */
export function ppNameReqOK(): boolean {
  const named = ppNameTidy(byId<HTMLInputElement>('pp-name')?.value) !== ''
  ppNameReqShow(!named)
  return named
}

/** Shows that the birthplace is missing and leads there, or takes the note away. */
export function ppPlaceReqShow(on: boolean): void {
  const field = byId('pp-place-field')
  const text = qwTstOn()
    ? qnT('请选择出生地（真太阳时需要经度）', 'Please choose a birthplace — true solar time needs its longitude')
    : qnT('请选择出生地（用于确定时区与夏令时）', 'Please choose a birthplace — it sets the time zone and DST')
  note('pp-place-req', on, text)
  field?.classList.toggle('need', on)
  if (!on) return
  appToast(text, 2600)
  leadTo(field)
}

/** Brings what must be corrected into sight. */
export function leadTo(field: Element | null): void {
  field?.scrollIntoView({ behavior: glides() ? 'smooth' : 'auto', block: 'center' })
}

function note(id: string, on: boolean, text: string): void {
  const el = byId(id)
  if (!el) return
  el.textContent = text
  el.hidden = !on
}

actions('input', { ppNameTyped: () => ppNameReqShow(false) })
