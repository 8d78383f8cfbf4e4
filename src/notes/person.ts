/** What is known of the person (其人): one row for each field, changed in place. */
import { actions } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { afterPress } from '../base/press.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { focusKey, qnCnt, textCount } from './controls.ts'
import { type NoteFieldItem, type NotePrefs, qnF, qwNotePrefs } from './fields.ts'
import { QN_LIM } from './limits.ts'
import { noteView } from './ports.ts'
import type { NotePerson } from './record.ts'
import { QN, qnTouch } from './saving.ts'
import { tagsHtml } from './tags.ts'
import { QN_SCALE, qnLab, qnWord } from './words.ts'

type Field = NoteFieldItem
/**
 * Numbers are levels and strings are everything else; `0` and `''` both mean not set.
 */
type Value = string | number
/** Built-in fields that hold one value. */
type Single = Exclude<keyof NotePerson, 'traits' | 'x'>

/**
 * Needs open notes, as `QN.d` is taken to be there. A custom field without an entry in `x` reads
 * as not set: 0 for a scale, empty text otherwise.
 */
function qnGet({ id, custom, type }: Field): Value {
  const { ren } = QN.d!
  if (!custom) return ren[id as Single]
  return ren.x[id] ?? (type === 'scale' ? 0 : '')
}

/**
 * A built-in field keeps its key and takes the empty value; a custom one loses its entry. An empty
 * entry left in `x` would survive `qnNorm` and give the notes another `qnKey` than if the field
 * had never been filled.
 */
function qnSet({ id, custom }: Field, value: Value): void {
  const { ren } = QN.d!
  if (!custom) Object.assign(ren, { [id]: value })
  else if (value) ren.x[id] = value
  else delete ren.x[id]
  // Comes after the change, because `qnTouch` checks the limits on `QN.d` as it stands.
  qnTouch()
}

/**
 * The path of the value within the notes, such as `ren.job`; a broken limit names its control in
 * the same form.
 */
const keyOf = ({ id, custom }: Field) => (custom ? `ren.x.${id}` : `ren.${id}`)
/** The id of the label that names the row's controls. */
const labelOf = ({ id }: Field) => `qn-l-${id}`

export function qnRenSec(prefs: NotePrefs): Markup {
  // Hiding a field leaves out its row, not its value, which stays in the notes.
  const fields = prefs.ren.filter(field => !field.hidden)
  return html`<section class="nt-sec" id="qn-ren"><h2 class="cap"><span><b>${qnT('其人', 'The person')}</b><small>${qnT('案主自述 / 你了解到的情况', 'What they told you / what you know')}</small></span></h2>
<div class="card">${fields.length ? fields.map(row) : allHidden()}</div></section>`
}

export function allHidden(): Markup {
  return html`<p class="note pad">${qnT('字段都已隐藏，可在「配置」里打开', 'All fields are hidden; turn them on in Settings')}</p>`
}

const row = (field: Field) =>
  html`<div class="nt-f${field.label.length > 4 && ' long'}"><span id="${labelOf(field)}">${qnLab(field)}</span><div data-row="${field.id}">${qnRenVal(field)}</div></div>`

/** What stands beside a field's name. */
export function qnRenVal(field: Field): Markup {
  // Tags branch off before `qnGet` can be reached: `traits` is a list, and `qnGet` is for single
  // values.
  if (field.type === 'tags') return tagsHtml('traits')
  if (field.type === 'choice') return choiceHtml(field)
  return field.type === 'scale' ? scaleHtml(field) : textHtml(field)
}

function textHtml(field: Field): Markup {
  const text = String(qnGet(field))
  const attributes = html`data-k="${keyOf(field)}" data-id="${field.id}" aria-labelledby="${labelOf(field)}"`
  // One row at a time is an input, since `QN.edit` holds a single id; the others are buttons that
  // open theirs.
  if (QN.edit === field.id) {
    return html`<div class="nt-ed"><input ${attributes} data-input="qnTextIn" value="${text}" enterkeyhint="done" autocomplete="off">${textCount(text, QN_LIM.text)}</div>`
  }
  return html`<button class="nt-val${!text && ' none'}" data-k="${keyOf(field)}" data-id="${field.id}" data-tap="qnEditText" id="qn-v-${field.id}" aria-labelledby="${labelOf(field)} qn-v-${field.id}">${text ? qnRaw(text) : qnT('点此填写', 'Tap to add')}</button>`
}

function choiceHtml(field: Field): Markup {
  const value = String(qnGet(field))
  const options = optionsOf(field, value)
  // more than a line of them stand in columns
  const many = options.join('').length + 2 * options.length > 25
  // With 2 added for each option, six options of three characters make 18 + 12 = 30 and get
  // `many`; five make 25 and do not. `data-i` is the place in this list, counted from 0.
  return html`<div class="nt-pick${many && ' many'}" role="radiogroup" aria-labelledby="${labelOf(field)}">${options.map(
    (option, i) =>
      html`<button role="radio" aria-checked="${String(option === value)}" data-tap="qnPick" data-id="${field.id}" data-i="${i}">${field.custom ? qnRaw(option) : qnWord(option, field.options ?? [])}</button>`,
  )}</div>`
}

/** The options of a field, and what was chosen before its options changed. */
function optionsOf({ options = [] }: Field, value: string): readonly string[] {
  // With options a and b and a stored c the list is a, b, c, so the old choice still shows as
  // checked. Once it is cleared, c is no longer offered.
  return !value || options.includes(value) ? options : [...options, value]
}

function scaleHtml(field: Field): Markup {
  // Text that is no number gives NaN, which becomes 0, not set.
  const level = Number(qnGet(field)) || 0
  const words = field.custom ? QN_SCALE : field.options!
  const name = (at: number) => qnWord(words[at - 1] ?? '', words)
  // At level 3 the buttons 1 to 3 are lit, but only the third is checked, as a radio group has one
  // choice.
  return html`<div class="nt-lv" role="radiogroup" aria-labelledby="${labelOf(field)}">${[1, 2, 3, 4, 5].map(
    at =>
      html`<button role="radio" class="${at <= level && 'on'}" aria-checked="${String(at === level)}" aria-label="${qnT(html`五档中的第${at}档：${name(at)}`, html`Level ${at} of 5: ${name(at)}`)}" data-tap="qnScale" data-id="${field.id}" data-i="${at}"></button>`,
  )}<em>${level ? name(level) : qnT('未填', 'Not set')}</em></div>`
}

/** Ends the editing of a field, with what stands there. */
export function textDone(input: HTMLInputElement): void {
  const field = fieldOf(input)
  // The editor may have moved to another field already; its state must not be cleared from here.
  if (!field || QN.edit !== field.id) return
  QN.edit = ''
  const text = String(qnGet(field))
  // Nothing is set when there is nothing to trim, so merely leaving a field does not mark the
  // notes as changed.
  if (text !== text.trim()) qnSet(field, text.trim())
  afterPress(() => {
    // The field may be open again by the time this runs; its input is then left as it is.
    if (QN.edit !== field.id) noteView.redrawRow(field.id)
  })
}

const fieldOf = ({ dataset }: HTMLElement) => qnF(qwNotePrefs(), 'ren', dataset.id ?? '')

actions('tap', {
  qnEditText(el) {
    const field = fieldOf(el)
    if (!field) return
    const before = QN.edit
    QN.edit = field.id
    // `QN.edit` has to change first: the row that was open is then drawn as closed, and the new
    // one as an input that `focusKey` can find.
    if (before) noteView.redrawRow(before)
    noteView.redrawRow(field.id)
    focusKey(keyOf(field))
  },
  qnPick(el) {
    const field = fieldOf(el)
    if (!field) return
    const value = String(qnGet(field))
    // The index counts in the list as it was drawn, so the list is built again from the same
    // value, before that changes.
    const option = optionsOf(field, value)[Number(el.dataset.i)] ?? ''
    qnSet(field, option === value ? '' : option)
    noteView.redrawRow(field.id)
  },
  qnScale(el) {
    const field = fieldOf(el)
    const level = Number(el.dataset.i)
    if (!field) return
    // Tapping level 3 when 3 is set gives 0, which removes the entry of a custom field.
    qnSet(field, level === qnGet(field) ? 0 : level)
    noteView.redrawRow(field.id)
  },
})

actions('input', {
  qnTextIn(el) {
    const field = fieldOf(el)
    // Text is stored untrimmed while it is typed, and the row is not redrawn; `textDone` does the
    // trimming.
    if (field) qnSet(field, (el as HTMLInputElement).value)
    qnCnt(el as HTMLInputElement, QN_LIM.text)
  },
})
