/** The controls of the notes that can be written in or be wrong. Each is known by its key (`data-k`). */
import { all, byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { qnLen } from './limits.ts'
import { QN } from './saving.ts'

type Field = HTMLInputElement | HTMLTextAreaElement

const isField = (el: Element | null | undefined): el is Field => !!el?.matches('input, textarea')

const controls = () => all('[data-k]', byId('qn-body') ?? document.createElement('i'))

const fieldOf = (key: string) => controls().find((el): el is Field & HTMLElement => el.dataset.k === key && isField(el))

/** Lets the user write in a control, at the end of what stands there. */
export function focusKey(key: string): void {
  const field = fieldOf(key)
  field?.focus({ preventScroll: true })
  field?.setSelectionRange(field.value.length, field.value.length)
}

/** Marks the control whose limit is broken, and no other. */
export function qnMarkBad(): void {
  for (const el of controls()) el.classList.toggle('nt-bad', !!QN.err && el.dataset.k === QN.err.k)
}

/** How long the text of a field is; it stands after the field. */
export function textCount(text: string, max: number): Markup {
  const length = qnLen(text)
  return html`<small class="nt-cnt num${length > max && ' nt-bad'}">${length} / ${max}</small>`
}

/** Keeps that true while somebody writes. */
export function qnCnt(field: Field, max: number): void {
  const counter = field.parentElement?.querySelector('.nt-cnt')
  if (!counter) return
  // only near the limit does it matter how characters are counted
  const length = qnLen(field.value)
  counter.textContent = `${length} / ${max}`
  for (const el of [field, counter]) el.classList.toggle('nt-bad', length > max)
}

/** For a part that is drawn anew: the answer gives the focus back to the button that has it now. */
export function focusedButton(part: Element | null): () => void {
  const nameOf = (button: HTMLElement) => JSON.stringify({ ...button.dataset })
  const at = document.activeElement
  const name = at instanceof HTMLButtonElement && part?.contains(at) ? nameOf(at) : ''
  return () => {
    const again = name && all('button', part!).find(button => nameOf(button) === name)
    if (again) again.focus({ preventScroll: true })
  }
}

/** The screen is being drawn anew: a field that goes with it was not left. */
export let drawing = false

/** Draws anew what holds the focus, and lets the user go on at the same place. */
export function keepFocus(draw: () => void): void {
  const at = document.activeElement
  const toButton = focusedButton(byId('qn-body'))
  const key = at instanceof HTMLElement && byId('qn-body')?.contains(at) ? at.dataset.k : undefined
  const { value = '', selectionStart = null, scrollTop = 0 } = isField(at) ? at : {}
  drawing = true
  try {
    draw()
  } finally {
    drawing = false
  }
  const field = key && isField(at) && fieldOf(key)
  if (!field) {
    toButton()
    return
  }
  // a word that was typed and not added stands nowhere else
  if (field.dataset.kind) field.value = value
  field.focus({ preventScroll: true })
  field.setSelectionRange(selectionStart, selectionStart)
  field.scrollTop = scrollTop
}

/** Lets a text area become as high as its text; the look says where that ends (`max-height`). */
export function grow(field: HTMLTextAreaElement): void {
  const { scrollHeight, clientHeight } = field
  if (scrollHeight > clientHeight) field.style.height = `${scrollHeight}px`
}
