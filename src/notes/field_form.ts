/** The form in which users make a field or a category of their own. */
import { byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { type NoteFieldItem, qwNotePrefs } from './fields.ts'
import { qnLen } from './limits.ts'
import { type FieldType, type Group, qnL } from './words.ts'

/** How long names and options may be, and how many of them there may be. */
export const QN_FLIM = { label: 16, opt: 12, optN: 12, ren: 20, cats: 12 } as const
/** The colours of the user's own categories. */
export const QN_FCOL = ['#B5523B', '#C9822B', '#6F8F3A', '#3C7A89', '#5B6DAE', '#8A5A9E', '#8C7B62'] as const

/**
 * The names are functions, so the words are looked up at each drawing and not once when the module
 * loads.
 */
const TYPES: readonly { type: FieldType; name: () => string }[] = [
  { type: 'text', name: () => qnT('文字', 'Text') },
  { type: 'choice', name: () => qnT('选项', 'Options') },
  { type: 'scale', name: () => qnT('程度五档', '5 levels') },
]

/** What is chosen in the form, and what is wrong with it. */
export interface NewItem {
  /**
   * Counts only for a person field; a new category is stored without it.
   */
  type: FieldType
  /**
   * Counts only for a new category, and is then one of `QN_FCOL`.
   */
  color: string
  /**
   * Empty when nothing is wrong; the alert line is then drawn without text.
   */
  err: string
}

/**
 * The form is drawn from the state alone. The two text inputs get no value here, so a redraw
 * empties them and the caller has to put their text back. The options input exists only for a
 * person field of type "choice".
 */
export function addForm(group: Group, { type, color, err }: NewItem): Markup {
  const example = group === 'cats' ? qnT('比如：官非', 'e.g. Legal') : qnT('比如：住址城市', 'e.g. City')
  const colours = html`<span class="nt-lab">${qnT('颜色', 'Color')}</span><div class="nt-cols" role="radiogroup" aria-label="${qnT('颜色', 'Color')}">${QN_FCOL.map(
    (one, i) =>
      html`<button role="radio" aria-checked="${String(one === color)}" style="--c:${one}" data-tap="qnFCol" data-i="${i}" aria-label="${qnT('颜色 ', 'Color ')}${i + 1}"></button>`,
  )}</div>`
  const types = html`<span class="nt-lab">${qnT('类型', 'Type')}</span><div class="seg" role="radiogroup" aria-label="${qnT('类型', 'Type')}">${TYPES.map(
    one =>
      html`<button role="radio" class="${one.type === type && 'on'}" aria-checked="${String(one.type === type)}" data-tap="qnFType" data-type="${one.type}">${one.name()}</button>`,
  )}</div>`
  const options = html`<label class="field"><span>${qnT('选项（逗号分隔）', 'Options (comma-separated)')}</span><input id="qn-f-opts" enterkeyhint="done" autocomplete="off" placeholder="${qnT('比如：自住，租房，宿舍', 'e.g. Own, Rent, Dorm')}"></label>`
  return html`<div class="nt-new"><label class="field"><span>${qnT('名称', 'Name')}</span><input id="qn-f-name" enterkeyhint="done" autocomplete="off" placeholder="${example}"></label>
${group === 'cats' ? colours : types}${group === 'ren' && type === 'choice' && options}
<p class="nt-err" role="alert">${err}</p>
<div class="nt-btns two"><button class="btn low" data-tap="qnFAddClose">${qnT('取消', 'Cancel')}</button><button class="btn low primary" data-tap="qnFAddSave" data-group="${group}">${qnT('添加', 'Add')}</button></div></div>`
}

/**
 * An input that is not on the page reads as empty text, so the options can be asked for whatever
 * the type is.
 */
export const typed = (id: string) => byId<HTMLInputElement>(id)?.value ?? ''

/**
 * Line breaks and tabs count as spaces too: " a \n b " becomes "a b".
 */
export const tidy = (text: string) => text.replace(/\s+/g, ' ').trim()
export const tooLong = () => qnT(`名称最多 ${QN_FLIM.label} 个字`, `Names are up to ${QN_FLIM.label} characters`)

/** The options that were typed, without repeats. */
const optionsOf = () => [
  ...new Set(
    typed('qn-f-opts')
      .split(/[,，、;；\n]/)
      .map(tidy)
      .filter(Boolean),
  ),
]

/** Why the item cannot be added; empty when it can. */
export function refusal(group: 'ren' | 'cats', name: string, type: FieldType): string {
  // The checks run in order and the first that fails is the one reported, so a missing name comes
  // before a full group or bad options.
  const items = qwNotePrefs()[group]
  const max = QN_FLIM[group]
  if (!name) return qnT('请填名称', 'Please enter a name')
  if (qnLen(name) > QN_FLIM.label) return tooLong()
  // Hidden items count as well. In English the name is also compared with what `qnL` gives for the
  // stored label, because that is what the user sees.
  if (items.some(({ label }) => label === name || (qnEn() && qnL(label) === name))) {
    return qnT('已经有同名的一项', 'An item with this name already exists')
  }
  // Built-in items do not use up the limit: 20 of the user's own for "ren", 12 for "cats".
  if (items.filter(({ custom }) => custom).length >= max) {
    return qnT(`自定义项最多 ${max} 个`, `Up to ${max} custom items`)
  }
  return group === 'ren' && type === 'choice' ? optionsRefusal(optionsOf()) : ''
}

/**
 * Expects a list without blanks and repeats, as `optionsOf` makes it: "城，城，" counts as one option
 * and is refused.
 */
function optionsRefusal(options: readonly string[]): string {
  const { opt, optN } = QN_FLIM
  if (options.length < 2) return qnT('选项至少 2 个，用逗号分开', 'At least 2 options, separated by commas')
  if (options.length > optN) return qnT(`选项最多 ${optN} 个`, `Up to ${optN} options`)
  if (options.every(option => qnLen(option) <= opt)) return ''
  return qnT(`每个选项最多 ${opt} 个字`, `Each option is up to ${opt} characters`)
}

/** The item as the form has it. */
export function newItem(group: 'ren' | 'cats', label: string, { type, color }: NewItem): NoteFieldItem {
  // 46656 is 36 to the power of 3, so the number fits in three base-36 digits; 35 becomes "00z".
  const random = Math.floor(Math.random() * 46_656)
    .toString(36)
    .padStart(3, '0')
  // A letter for the group, the time in milliseconds and the random digits. All are letters or
  // digits, which the pattern for custom ids in `fields.ts` requires when the item is read back.
  const id = (group === 'cats' ? 'k' : 'f') + Date.now().toString(36) + random
  const more = group === 'cats' ? { color } : { type, options: type === 'choice' ? optionsOf() : [] }
  return { id, label, own: true, hidden: false, custom: true, ...more }
}
