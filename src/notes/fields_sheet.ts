/** The sheet on which the fields of all notes are named, ordered, hidden and made. Every change is saved at once. */
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { afterPress } from '../base/press.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { sureToDelete } from '../shell/deleting.ts'
import { qwAdIco } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { appToast } from '../shell/toast.ts'
import { staysForText } from '../shell/written.ts'
import { addForm, type NewItem, newItem, QN_FCOL, QN_FLIM, refusal, tidy, tooLong, typed } from './field_form.ts'
import { type NoteFieldItem, qnColor, qnF, qnFDef, qwNotePrefs } from './fields.ts'
import { qnPrefsSave } from './fields_sync.ts'
import { qnLen } from './limits.ts'
import { isOpen, openSheet } from './sheet.ts'
import { type FieldType, type Group, qnFName, qnL, qnLab } from './words.ts'

type Item = NoteFieldItem

/**
 * A group without `add` gets no button for new items. That is so for "jian", where `fields.ts`
 * accepts no custom items.
 */
const QN_FGRP: readonly { group: Group; head: () => string; add?: () => string }[] = [
  {
    group: 'ren',
    head: () => qnT('其人', 'The person'),
    add: () => qnT('＋ 自定义一项（文字 / 选项 / 程度）', '+ Custom field (text / options / level)'),
  },
  {
    group: 'cats',
    head: () => qnT('其事 · 事件类别', 'Events · categories'),
    add: () => qnT('＋ 自定义类别', '+ Custom category'),
  },
  { group: 'jian', head: () => qnT('我见', 'My view') },
]

/**
 * What the sheet draws besides the stored settings. It is replaced as a whole and not changed in
 * place, so `FRESH` can be used again and an earlier state can be put back after a refused save.
 */
interface SheetState extends NewItem {
  /** The row whose name is being changed, and what was typed there and refused. */
  edit: { group: Group; id: string; typed?: string } | null
  /** The group whose form for a new item is open. */
  add: Group | null
}

const FRESH: SheetState = { edit: null, add: null, type: 'text', color: QN_FCOL[0], err: '' }
let QN_FS: SheetState = FRESH

/**
 * The pane is drawn before it is opened and focused, because the button that takes the focus does
 * not exist until then.
 */
export function qwNoteFieldsSheet(): void {
  QN_FS = FRESH
  qnFRender()
  openSheet(true, { holds: () => staysForText(document.querySelector('#qn-pane .nt-new')) })
  document.querySelector<HTMLElement>('#qn-pane .nt-top .btn')?.focus({ preventScroll: true })
}

/**
 * Builds the whole pane anew from the stored settings and `QN_FS`. The old elements go, and with
 * them the focus and any text not in the state; callers that need those restore them afterwards.
 */
function qnFRender(): void {
  const pane = byId('qn-pane')
  // Read before the content is replaced, since the new list would start at the top.
  const top = pane?.querySelector('.nt-in')?.scrollTop ?? 0
  const prefs = qwNotePrefs()
  const hint = qnT(
    '按住 ≡ 拖动排序（也可用 ↑ ↓）；关掉「显示」就不在笔记里出现（已填的内容保留）；改名只影响你自己的笔记。设置对所有案主通用。',
    'Hold ≡ to drag (or use ↑ ↓). Turn off "Shown" to hide a field (anything filled in is kept). Renaming only affects your own notes. Settings apply to every person.',
  )
  setHtml(
    pane,
    html`<div class="nt-top"><div class="ad-title">${qwAdIco('neutral')}<span id="qn-title">${qnT('笔记配置', 'Note settings')}</span></div><button class="btn low" data-tap="qwNoteSheetClose">${qnT('确认', 'OK')}</button></div>
<div class="nt-in"><p class="note">${hint}</p>${QN_FGRP.map(
      ({ group, head, add }) =>
        html`<h3>${head()}<small aria-hidden="true">${qnT('显示', 'Shown')}</small></h3><div data-group="${group}">${prefs[group].map((item, i) => qnFRow(group, item, i, prefs[group].length))}</div>${
          QN_FS.add === group
            ? addForm(group, QN_FS)
            : add && html`<button class="nt-add" data-tap="qnFAddOpen" data-group="${group}">${add()}</button>`
        }`,
    )}</div>`,
  )
  // Looked up again: the element measured above is no longer on the page.
  const list = pane?.querySelector('.nt-in')
  if (list) list.scrollTop = top
}

function qnFRow(group: Group, item: Item, i: number, count: number): Markup {
  const { id, custom, hidden } = item
  const name = qnFName(item)
  // Each control carries the group and id itself, so `rowOf` works on whatever element was tapped.
  const of = html`data-group="${group}" data-id="${id}"`
  // Left out of the tab order and hidden from screen readers; the arrow buttons do the same work
  // for the keyboard.
  const grip = html`<button class="grip" tabindex="-1" ${of} title="${qnT('按住拖动排序', 'Drag to reorder')}" aria-hidden="true">${icon('grip')}</button>`
  if (QN_FS.edit?.group === group && QN_FS.edit.id === id) {
    const given = qnFDef(group, id)
    // The placeholder shows the name that an empty input will result in: the built-in one, or the
    // present label of a custom item.
    const holder = given ? qnL(given.label) : item.label
    // Text that was refused comes first, then the user's own name. A built-in name is not filled
    // in and shows only as the placeholder.
    return html`<div class="nt-row" ${of}>${grip}<input class="name" ${of} value="${QN_FS.edit.typed ?? (item.own ? item.label : '')}" placeholder="${holder}" aria-label="${qnT('改名：', 'Rename: ')}${name}" enterkeyhint="done" autocomplete="off"></div>`
  }
  const mark = custom ? qnT('自定义', 'Custom') : id === 'patterns' && group === 'jian' && qnT('最多 3 个', 'Up to 3')
  const move = (by: 1 | -1, off: boolean, says: string) =>
    html`<button class="mv ${by < 0 ? 'up' : 'down'}" data-tap="qnFMove" ${of} data-by="${by}" aria-label="${says}${name}"${off && html` disabled`}>${icon(by < 0 ? 'up' : 'down')}</button>`
  return html`<div class="nt-row${hidden && ' off'}" ${of}>${grip}${group === 'cats' && html`<i class="dotc" style="--c:${qnColor(item.color)}"></i>`}<button class="name" data-tap="qnFRen" ${of} title="${qnT('点按改名', 'Tap to rename')}">${qnLab(item)}${mark && html`<small>${mark}</small>`}${hidden && html`<small>${qnT('已隐藏', 'Hidden')}</small>`}</button>${
    custom &&
    html`<button class="mv del" data-tap="qnFDel" ${of} aria-label="${qnT('删除 ', 'Delete: ')}${name}">${icon('x')}</button>`
  }${move(-1, i === 0, qnT('上移 ', 'Move up: '))}${move(1, i === count - 1, qnT('下移 ', 'Move down: '))}<button class="switch${!hidden && ' on'}" role="switch" aria-checked="${String(!hidden)}" data-tap="qnFToggle" ${of} aria-label="${qnT('在笔记里显示 ', 'Show in notes: ')}${name}"></button></div>`
}

// ---- Changing the rows ----

type Row = { group: Group; id: string }

const rowOf = ({ dataset }: HTMLElement): Row => ({ group: dataset.group as Group, id: dataset.id ?? '' })

/** Saves a group in another form and draws it; false when that was refused. */
function save(group: Group, items: readonly Item[]): boolean {
  // The settings are read afresh, so the other groups keep what is stored now. A refused save
  // draws nothing: the caller has to redraw or restore the state itself.
  const saved = qnPrefsSave({ ...qwNotePrefs(), [group]: items })
  if (saved) qnFRender()
  return saved
}

/** Changes one item; false when it is gone, stays as it was or was refused. */
function qnFMut({ group, id }: Row, change: (item: Item) => Item): boolean {
  const items = qwNotePrefs()[group]
  // `change` must return the very same object to say that nothing changed; a copy with equal
  // values would be saved. The comparison works only within this one reading, as `qwNotePrefs`
  // builds new objects each time.
  const changed = items.map(item => (item.id === id ? change(item) : item))
  return changed.some((item, i) => item !== items[i]) && save(group, changed)
}

/** Gives the focus to a control of a row. */
function qnFFocus({ group, id }: Row, control: string): boolean {
  const row = all('#qn-pane .nt-row').find(({ dataset }) => dataset.group === group && dataset.id === id)
  // A disabled control is passed over and gives false, which lets `qnFMove` try the other arrow.
  const el = row?.querySelector<HTMLElement>(`${control}:not(:disabled)`)
  el?.focus({ preventScroll: true })
  return !!el
}

function qnFRen(row: Row): void {
  // Renaming closes the form for a new item, so only one of the two is open at a time.
  QN_FS = { ...QN_FS, edit: row, add: null }
  qnFRender()
  if (qnFFocus(row, 'input.name')) (document.activeElement as HTMLInputElement).select()
}

/** Takes the name that was typed. An empty one gives a built-in field its own name back. */
function qnFRenDone(input: HTMLInputElement): void {
  const row = rowOf(input)
  // Ignores an input whose edit has already ended. Escape clears `edit` before it redraws, so a
  // focusout from the removed input cannot save the text.
  if (QN_FS.edit?.group !== row.group || QN_FS.edit.id !== row.id) return
  const name = tidy(input.value)
  if (qnLen(name) > QN_FLIM.label) {
    appToast(tooLong())
    // The edit stays open with the text as typed, so a later redraw shows it again instead of the
    // stored name.
    QN_FS = { ...QN_FS, edit: { ...row, typed: input.value } }
    // The input is looked up at that moment, because a redraw may have replaced it by then.
    afterPress(() => document.querySelector<HTMLElement>('#qn-pane input.name')?.focus())
    return
  }
  QN_FS = { ...QN_FS, edit: null }
  const given = qnFDef(row.group, row.id)?.label
  // A press on another button may be what ended the edit. Redrawing at once would replace that
  // button in the middle of the press.
  afterPress(() => {
    const renamed = qnFMut(row, item => {
      // For "job", whose built-in name is 职业, typing 工作 stores it as the user's own. Clearing it
      // later gives 职业 again with `own` false. A custom item has no built-in name and keeps its
      // label.
      const label = name || given || item.label
      return label === item.label ? item : { ...item, label, own: label !== given }
    })
    // Nothing was saved, so nothing was drawn, and the input would still stand in the row.
    if (!renamed) qnFRender()
    // Only when the focus is nowhere; if the user has gone on to another control, it stays there.
    if (document.activeElement === document.body) qnFFocus(row, '.name')
  })
}

function qnFMove(row: Row, by: number): void {
  const items = [...qwNotePrefs()[row.group]]
  const at = items.findIndex(({ id }) => id === row.id)
  const other = items[at + by]
  // The check on `at` is needed of its own: for a row that is gone, -1 + 1 would find the first
  // item.
  if (at < 0 || !other) return
  items[at + by] = items[at]!
  items[at] = other
  if (!save(row.group, items)) return
  // The same arrow keeps the focus for repeated moves. A row moved up from second to first has its
  // up arrow disabled, so the focus goes to the down arrow.
  const [same, otherWay] = by < 0 ? ['.up', '.down'] : ['.down', '.up']
  if (!qnFFocus(row, same)) qnFFocus(row, otherWay)
}

async function qnFDel(row: Row): Promise<void> {
  const item = qnF(qwNotePrefs(), row.group, row.id)
  // Built-in items can only be hidden: one taken out of the stored list would be added again at
  // the next reading.
  if (!item?.custom) return
  const kept =
    row.group === 'cats'
      ? qnT('已记的事仍保留，类别显示为「其他」。', 'Events already recorded are kept and shown as "Other".')
      : qnT(
          '各案主已填的内容仍保留在记录里，只是不再显示。',
          "Anything already filled in stays in the records; it just won't be shown.",
        )
  const yes = await sureToDelete({
    title: qnT('删除这一项？', 'Delete this item?'),
    message: html`<b>${qnRaw(item.label)}</b><br>${kept}`,
  })
  if (!yes) return
  // Read again after the question was answered, so changes made in the meantime are not
  // overwritten.
  save(
    row.group,
    qwNotePrefs()[row.group].filter(({ id }) => id !== row.id),
  )
}

/** A row follows the finger; the others make room. */
function qnFDrag(event: PointerEvent, grip: HTMLElement): void {
  const row = grip.closest<HTMLElement>('.nt-row')
  const list = row?.parentElement
  // Only the main button, numbered 0, starts a drag.
  if (!row || !list || event.button) return
  event.preventDefault()
  row.classList.add('drag')
  // Moves keep arriving at the grip even when the finger leaves it.
  grip.setPointerCapture(event.pointerId)
  // Tells whether the middle of another row lies above the pointer: with top 100 and height 40
  // that begins below 120. A missing row gives NaN, and so false, which ends the first loop below
  // at the end of the list.
  const isAbove = (other: Element | null, y: number) => {
    const { top, height } = other?.getBoundingClientRect() ?? { top: Number.NaN, height: 0 }
    return top + height / 2 < y
  }
  // the others are moved around it: taken out of the page for a moment it would lose the finger
  grip.onpointermove = ({ clientY }) => {
    // Loops, because one quick move can pass several rows.
    while (isAbove(row.nextElementSibling, clientY)) row.before(row.nextElementSibling!)
    // Needs its own check for a missing row, since the negated test would be true there and the
    // loop would go on.
    while (row.previousElementSibling && !isAbove(row.previousElementSibling, clientY)) {
      row.after(row.previousElementSibling)
    }
  }
  // A cancelled drag ends like a finished one: the order reached so far is stored.
  grip.onpointerup = grip.onpointercancel = () => {
    grip.onpointermove = grip.onpointerup = grip.onpointercancel = null
    row.classList.remove('drag')
    qnFOrder(
      row.dataset.group as Group,
      all('.nt-row', list).map(({ dataset }) => dataset.id ?? ''),
    )
  }
}

/** Stores a group in the order of its rows. */
function qnFOrder(group: Group, ids: readonly string[]): void {
  // One reading serves for the lookup and the comparison, which goes by object identity.
  const prefs = qwNotePrefs()
  const items = ids.map(id => qnF(prefs, group, id)).filter((item): item is Item => item !== undefined)
  // A different count means that the stored list no longer matches the rows, for example after an
  // item was added during the drag. Saving would then lose it, so the order is dropped.
  const same = items.length !== prefs[group].length || items.every((item, i) => item === prefs[group][i])
  // Drawn even when nothing is saved, to bring the moved rows back in line with the settings.
  if (same || !save(group, items)) qnFRender()
}

// ---- A new one ----

/** Changes the form and leaves what was typed into it. */
function qnFKeep(change: Partial<SheetState>): void {
  // Read before the redraw, which empties the inputs.
  const texts = ['qn-f-name', 'qn-f-opts'].map(id => [id, typed(id)] as const)
  QN_FS = { ...QN_FS, ...change }
  qnFRender()
  for (const [id, text] of texts) {
    const field = byId<HTMLInputElement>(id)
    // The options input is missing for the other types, and its text is then not put back.
    if (field) field.value = text
  }
}

function qnFAddSave(group: 'ren' | 'cats'): void {
  const name = tidy(typed('qn-f-name'))
  const err = refusal(group, name, QN_FS.type)
  if (err) {
    qnFKeep({ err })
    // The message itself tells which input to go to, so a new wording about options must keep 选项
    // or "option", and other messages must avoid them.
    byId(/选项|option/i.test(err) ? 'qn-f-opts' : 'qn-f-name')?.focus()
    return
  }
  const item = newItem(group, name, QN_FS)
  const before = QN_FS
  // The form is closed before saving because `save` draws from this state. If it is refused,
  // nothing has been drawn: the form and its text are still on the page, and the old state is put
  // back to match.
  QN_FS = { ...QN_FS, add: null, err: '' }
  if (save(group, [...qwNotePrefs()[group], item])) qnFFocus({ group, id: item.id }, '.name')
  else QN_FS = before
}

actions('tap', {
  qnFRen: el => qnFRen(rowOf(el)),
  qnFMove: el => qnFMove(rowOf(el), Number(el.dataset.by)),
  qnFToggle(el) {
    qnFMut(rowOf(el), item => ({ ...item, hidden: !item.hidden }))
    // The redraw has replaced the switch that was tapped, so its successor gets the focus.
    qnFFocus(rowOf(el), '.switch')
  },
  qnFDel: el => qnFDel(rowOf(el)),
  qnFAddOpen(el) {
    // Starting from `FRESH` also ends an open rename and forgets the type and colour chosen
    // before.
    QN_FS = { ...FRESH, add: el.dataset.group as Group }
    qnFRender()
    byId('qn-f-name')?.focus()
  },
  qnFAddClose() {
    QN_FS = FRESH
    qnFRender()
  },
  // The message is cleared, as it may have been about options that the new type does not have.
  qnFType: el => qnFKeep({ type: el.dataset.type as FieldType, err: '' }),
  qnFCol: el => qnFKeep({ color: QN_FCOL[Number(el.dataset.i)] ?? QN_FCOL[0] }),
  qnFAddSave: el => qnFAddSave(el.dataset.group as 'ren' | 'cats'),
})

/** Starts what taps do not reach. Called once. */
export function listenToFields(pane: HTMLElement): void {
  // The name button of a row has the class "name" too, so the check for an input element is what
  // tells them apart.
  const nameOf = ({ target }: Event) =>
    target instanceof HTMLInputElement && target.matches('.name') && isOpen(true) ? target : null
  // The listeners sit on the pane, which stays while its content is replaced, so they need not be
  // added again after a redraw.
  pane.addEventListener('pointerdown', event => {
    const grip = event.target instanceof Element ? event.target.closest<HTMLElement>('.grip') : null
    if (grip) qnFDrag(event, grip)
  })
  pane.addEventListener('focusout', event => {
    const input = nameOf(event)
    // the window itself may have lost the focus
    if (input && document.activeElement !== input) qnFRenDone(input)
  })
  pane.addEventListener('keydown', event => {
    // While an input method is composing, Enter and Escape belong to it: Enter may only confirm
    // the characters. Key code 229 marks such key presses where `isComposing` is not set.
    if (event.isComposing || event.keyCode === 229) return
    const input = nameOf(event)
    const form = event.target instanceof HTMLInputElement && event.target.closest('.nt-new')
    if (event.key === 'Enter' && (input || form)) {
      // it would press the button that gets the focus
      event.preventDefault()
      if (form) form.querySelector<HTMLElement>('[data-tap=qnFAddSave]')?.click()
      else input?.blur()
    } else if (input && (event.key === 'Escape' || event.key === 'Esc')) {
      // the sheet stays open
      event.preventDefault()
      event.stopPropagation()
      const row = rowOf(input)
      // Cleared before the redraw, so that the row is drawn with its stored name and the typed
      // text is dropped.
      QN_FS = { ...QN_FS, edit: null }
      qnFRender()
      qnFFocus(row, '.name')
    }
  })
}
