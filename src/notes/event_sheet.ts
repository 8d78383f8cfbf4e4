/** The sheet on which an event is written, changed or deleted. */
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { two } from '../base/text.ts'
import { wheelOpen } from '../chart/wheel/wheel.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { sureToDelete } from '../shell/deleting.ts'
import { appDialog, qwAdIco } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { appToast } from '../shell/toast.ts'
import { grow, qnCnt } from './controls.ts'
import type { EventForm } from './drafts.ts'
import { qnDateParts } from './events.ts'
import { type NoteFieldItem, qnCatOf, qnColor, qwNotePrefs } from './fields.ts'
import { QN_LIM, qnLen } from './limits.ts'
import { type NoteEvent, qnDateOK } from './record.ts'
import { dropDraft, QN, qnTouch } from './saving.ts'
import { isOpen, openSheet, qwNoteSheetClose } from './sheet.ts'
import { qnEvFind, qnJumpEv, qnReShi } from './timeline.ts'
import { qnLab } from './words.ts'

/**
 * The years that the list offers and that `wrong` accepts. Its message spells them out, so it has
 * to be changed along with them.
 */
const [FIRST, LAST] = [1800, 2200]
/**
 * In the order year, month, day: `dateOf` takes the values apart by position, and the heads of the
 * wheel follow it.
 */
const DATE = ['qn-e-y', 'qn-e-m', 'qn-e-d']

/** The open sheet: the event that it changes (null for a new one), as it was then, and the categories that it offers. */
const QN_SH = { id: null as string | null, was: '', cat: '', cats: [] as readonly NoteFieldItem[] }

/** What the sheet held when it was opened. */
let QN_EV0 = ''

/** Opens the sheet for an event, or without one for a new one. `left`: what stood there when the page was left. */
export function qwNoteEvEdit(id?: string, left?: EventForm): void {
  const event = qnEvFind(id)
  // An id whose event is gone opens nothing, unless a form was left: that one is then written as a
  // new event.
  if (!QN.d || (id !== undefined && !event && !left)) return
  // The limit holds for new events only; with a full list the existing ones can still be changed.
  if (!event && QN.d.events.length >= QN_LIM.evN) {
    appToast(qnT(`大事最多记 ${QN_LIM.evN} 件`, `Up to ${QN_LIM.evN} events`))
    return
  }
  const prefs = qwNotePrefs()
  const own = event?.cat
  const shown = own && qnCatOf(prefs, own).id
  // A hidden category is still offered when the event belongs to it, or its chip would be missing.
  const cats = prefs.cats.filter(({ id, hidden }) => !hidden || id === shown)
  // Has to come before `draw`, which reads the id and the categories from here. `was` is the event
  // as it is now, so that `record` can tell later whether it has been changed elsewhere.
  Object.assign(QN_SH, { id: event?.id ?? null, was: JSON.stringify(event), cats, cat: own ?? cats[0]?.id ?? 'other' })
  // An empty year and '0' for month and day stand for "not chosen".
  const form = event ? formOf(event) : { id: null, y: '', m: '0', d: '0', cat: QN_SH.cat, text: '', hit: false }
  draw(form)
  openSheet(false, {
    holds: askAboutEvent,
    // an event that was left on a sheet is no draft any more
    closed: () => void (QN.dirty || dropDraft()),
  })
  // Read back from the drawn fields, and before a form that was left is drawn. So what was left
  // counts as not recorded, and closing the sheet asks about it.
  QN_EV0 = qnEvSig()
  if (left) {
    // `draw` takes the category from QN_SH and not from the form, so it is set first.
    QN_SH.cat = left.cat
    draw(left)
  }
  // Looked up only now, because drawing a second time replaces the text area.
  const text = field('qn-e-t')
  if (event || left) qnCnt(text, QN_LIM.ev)
  grow(text)
  // A new event begins with its date; otherwise the user goes on in the text.
  const first = event || left ? text : byId('qn-date')
  first?.focus({ preventScroll: true })
}

function formOf({ id, date, cat, text, hit }: NoteEvent): EventForm {
  const { y, m, d } = qnDateParts(date)
  return { id, y: String(y), m: String(m), d: String(d), cat, text, hit }
}

/**
 * Both expect the sheet to be drawn; without it the element is null and reading its value throws.
 */
const field = (id: string) => byId<HTMLTextAreaElement>(id)!
const select = (id: string) => byId<HTMLSelectElement>(id)!

function draw({ y, m, d, text, hit }: EventForm): void {
  const change = QN_SH.id !== null
  // The text begins on a line of its own because an HTML parser drops the first line break after
  // `<textarea>`; a break at the start of the text itself would be lost otherwise.
  const content = html`<div class="nt-top"><div class="ad-title">${qwAdIco('neutral')}<span id="qn-title">${change ? qnT('改这件事', 'Edit event') : qnT('记一件事', 'Add an event')}</span></div></div>
<div class="nt-in">
<span class="nt-lab" id="qn-l-date">${qnT('日期（年必填，月 / 日可选）', 'Date (year required; month / day optional)')}</span>
<div hidden>${selectHtml('qn-e-y', FIRST, LAST, '年', y)}${selectHtml('qn-e-m', 1, 12, '月', m)}${selectHtml('qn-e-d', 1, 31, '日', d)}</div>
<button class="nt-date num" id="qn-date" data-tap="qnDateWheel" aria-labelledby="qn-l-date qn-date"></button>
<span class="nt-lab" id="qn-l-cat">${qnT('类别', 'Category')}</span>
<div class="nt-cats" id="qn-cats" role="radiogroup" aria-labelledby="qn-l-cat"></div>
<label class="nt-lab" for="qn-e-t">${qnT('内容', 'What happened')}</label>
<textarea class="nt-lined" id="qn-e-t" rows="3" data-input="qnEvIn" placeholder="${qnT('比如：辞职，与朋友合伙开工作室', 'e.g. Quit the job and started a studio with a friend')}">
${text}</textarea><small class="nt-cnt num"></small>
<label class="tick"><input type="checkbox" id="qn-e-hit"${hit && html` checked`}><span class="box"></span>${qnT('应验（这件事印证了你的判断）', 'Confirmed (this event bears out your reading)')}</label>
<p class="nt-err" id="qn-e-err" role="alert"></p>
<div class="nt-btns"><button class="btn" data-tap="qwNoteSheetClose">${qnT('取消', 'Cancel')}</button>${change ? html`<button class="btn danger" data-tap="qnShDel">${qnT('删除', 'Delete')}</button>` : html`<span></span>`}<button class="btn primary" data-tap="qnShSave">${change ? qnT('完成', 'Done') : qnT('记下', 'Add')}</button></div>
</div>`
  setHtml(byId('qn-pane'), content)
  // The chips and the date label are filled into places that exist only after the sheet has been
  // set.
  qnShCats()
  qnDateLab()
}

/** A hidden list of numbers for the wheel; the first option stands for none. */
function selectHtml(id: string, from: number, to: number, unit: string, value: string): Markup {
  const year = id === 'qn-e-y'
  // Both ends are included: 1800 to 2200 makes 401 options.
  const options = Array.from({ length: to - from + 1 }, (_, i) => from + i)
  return html`<select id="${id}"><option value="${year ? '' : '0'}"${year && html` data-nowheel`}>${year ? qnT('年份', 'Year') : '—'}</option>${options.map(
    number =>
      html`<option value="${number}"${String(number) === value && html` selected`}>${qnT(`${number} ${unit}`, String(number))}</option>`,
  )}</select>`
}

function qnShCats(): void {
  // a category that was deleted shows as "other", and stays until another one is chosen
  const chosen = QN_SH.cats.some(({ id }) => id === QN_SH.cat) ? QN_SH.cat : 'other'
  // Each chip carries its index in QN_SH.cats, by which `qnShCat` finds the category again.
  const chips = QN_SH.cats.map((category, i) => {
    const on = category.id === chosen
    return html`<button class="chip${on && ' on'}" role="radio" aria-checked="${String(on)}" style="--c:${qnColor(category.color)}" data-tap="qnShCat" data-i="${i}">${qnLab(category)}</button>`
  })
  setHtml(byId('qn-cats'), html`${chips}`)
}

// ---- The date ----

const dateOf = () => {
  const [y, m, d] = DATE.map(id => select(id).value) as [string, string, string]
  return { y, m, d }
}

function qnDateLab(): void {
  const { y, m, d } = dateOf()
  // A day is shown only with a month. 2021, 1 and 0 give "2021 年 · 1 月", which in English becomes
  // "2021 · 1".
  const parts = [`${y} 年`, m !== '0' && `${m} 月`, m !== '0' && d !== '0' && `${d} 日`].filter(Boolean)
  const text = parts.join(' · ')
  const label = y ? (qnEn() ? text.replace(/ [年月日]/g, '') : text) : qnT('选择年份', 'Choose a year')
  const button = byId('qn-date')
  button?.classList.toggle('none', !y)
  setHtml(button, html`<span>${label}</span>${icon('down')}`)
}

function qnDateWheel(): void {
  const year = select('qn-e-y')
  const none = !year.value
  // The wheel starts at the current year when none was chosen, held within the range because a
  // select takes only values that it has options for.
  if (none) year.value = String(Math.min(LAST, Math.max(FIRST, new Date().getFullYear())))
  const after = () => {
    qnDateLab()
    byId('qn-date')?.focus({ preventScroll: true })
  }
  wheelOpen(qnT('选择日期', 'Choose a date'), DATE, qnDateLab, {
    heads: [qnT('年', 'Year'), qnT('月', 'Month'), qnT('日', 'Day')],
    top: true,
    onDone: after,
    onCancel: () => {
      // Takes back the year that was put in for the wheel; otherwise cancelling would leave a date
      // that nobody chose.
      if (none) year.value = ''
      after()
    },
  })
}

// ---- Saving ----

/** What stands on the sheet. */
function formNow(): EventForm {
  return {
    id: QN_SH.id,
    ...dateOf(),
    cat: QN_SH.cat,
    text: field('qn-e-t').value,
    hit: byId<HTMLInputElement>('qn-e-hit')!.checked,
  }
}

/**
 * Comparable as text because both sides come from `formNow`, with the same keys in the same order.
 */
const qnEvSig = () => JSON.stringify(formNow())

/** Whether the open sheet holds something that was not recorded. */
function qnEvDirty(): boolean {
  // The text area is looked for before the form is read, since `formNow` throws without it.
  return isOpen(false) && byId('qn-e-t') !== null && qnEvSig() !== QN_EV0
}

/** An event that would be lost with the page. */
export const eventLeft = () => (qnEvDirty() ? formNow() : undefined)

/** What is wrong with the sheet; empty for nothing. */
function wrong({ y, m, d, text }: EventForm, date: string): string {
  // An empty year becomes 0 and fails here. The condition is negated as a whole so that NaN fails
  // as well.
  if (!(Number(y) >= FIRST && Number(y) <= LAST)) return qnT('请填年份（1800–2200）', 'Enter a year (1800–2200)')
  // Must be asked of the form: `qnShSave` leaves out a day without a month, so the date alone
  // would look right.
  if (d !== '0' && m === '0') return qnT('填了日，也要选月', 'Pick a month when you set a day')
  if (!qnDateOK(date)) return qnT('没有这一天，请检查日期', 'That date does not exist')
  if (!text) return qnT('写一句发生了什么', 'Write what happened')
  const [length, max] = [qnLen(text), QN_LIM.ev]
  if (length <= max) return ''
  return qnT(
    `内容超过 ${max} 字（现在 ${length} 字），请精简后再记`,
    `Over ${max} characters (now ${length}); please trim it`,
  )
}

/** Records the event, or says what is wrong with it. */
function qnShSave(): void {
  if (!QN.d || !isOpen(false)) return
  // Only the trimmed text is checked and recorded, so blanks alone count as no text.
  const form = { ...formNow(), text: field('qn-e-t').value.trim() }
  const part = (text: string) => (text === '0' ? '' : `-${two(text)}`)
  // 2021, 11 and 0 give "2021-11"; 2021, 0 and 5 give "2021", which `wrong` then refuses because
  // of the day.
  const date = form.y + part(form.m) + (form.m === '0' ? '' : part(form.d))
  const why = wrong(form, date)
  // Runs without a fault too, and so clears the message of an earlier attempt.
  setHtml(byId('qn-e-err'), html`${why}`)
  if (why) {
    byId('qn-e-err')?.scrollIntoView({ block: 'nearest' })
    return
  }
  const { cat, text, hit } = form
  const event = qnEvFind(QN_SH.id ?? undefined)
  // An event that was opened and left as it was is not recorded again. This is decided before the
  // sheet closes, for a closed sheet never counts as changed.
  const id = event && !qnEvDirty() ? event.id : record(event, { date, cat, text, hit })
  qwNoteSheetClose()
  qnReShi()
  // Waits until the sheet is closed and the timeline drawn, so that a new event has its place
  // there to jump to.
  setTimeout(() => qnJumpEv(id), 60)
}

/** Puts what the sheet holds into the notes. An event that another device has changed meanwhile stays beside it. */
function record(event: NoteEvent | undefined, values: Omit<NoteEvent, 'id'>): string {
  const { events } = QN.d!
  // Compared as text with the event at opening. If it differs, or the event is gone, the values go
  // in as a new event with its own id, and nothing of the other version is overwritten.
  const same = event && JSON.stringify(event) === QN_SH.was
  const id = same ? event.id : newEventId(events)
  if (same) Object.assign(event, values)
  else events.push({ id, ...values })
  qnTouch()
  return id
}

function newEventId(events: readonly NoteEvent[]): string {
  // 1296 is 36 times 36, so the number fits into two digits of base 36, up to "zz".
  const random = () => two(Math.floor(Math.random() * 1296).toString(36))
  let id: string
  // The time and the random digits could still meet an id that is taken, so it tries until none of
  // the events has it.
  do id = `e${Date.now()}${random()}`
  while (events.some(event => event.id === id))
  return id
}

/** An event that was written is not left without a decision. True when there is one. */
function askAboutEvent(): boolean {
  const written = qnEvDirty()
  // Not awaited: the caller learns at once that there is something to decide, and the answer is
  // carried out when it comes.
  if (written) void saveOrDrop()
  return written
}

async function saveOrDrop(): Promise<void> {
  const answer = await appDialog({
    type: 'warn',
    cancelValue: 'stay',
    stack: true,
    title: qnT('这件事还没记下', 'This event isn’t saved yet'),
    message: qnT('刚才写的内容还没记下，要现在记下吗？', 'Save what you just wrote?'),
    buttons: [
      { label: qnT('记下', 'Save'), value: 'save', primary: true },
      { label: qnT('不记了', 'Discard'), value: 'drop', danger: true },
      { label: qnT('继续写', 'Keep writing'), value: 'stay' },
    ],
  })
  // If something is wrong with the event, `qnShSave` returns before closing, and the sheet stays
  // open with the message. Staying, which is also what cancelling means, needs no step here.
  if (answer === 'save') qnShSave()
  if (answer === 'drop') qwNoteSheetClose()
}

async function qnShDel(): Promise<void> {
  // Kept from before the question, because QN_SH may belong to another event by the time of the
  // answer.
  const { id } = QN_SH
  const yes = await sureToDelete({
    title: qnT('删除这件事？', 'Delete this event?'),
    message: qnT('删除后不能恢复。', 'This cannot be undone.'),
  })
  // Asked again after the wait: the notes may be gone, the sheet closed or opened for something
  // else.
  if (!yes || !QN.d || id === null || QN_SH.id !== id || !isOpen(false)) return
  QN.d.events = QN.d.events.filter(event => event.id !== id)
  qnTouch()
  qwNoteSheetClose()
  qnReShi()
}

actions('tap', {
  qwNoteEvEdit: el => qwNoteEvEdit(el.dataset.id),
  qnDateWheel,
  qnShCat(el) {
    // An index without a category leaves the choice as it was.
    QN_SH.cat = QN_SH.cats[Number(el.dataset.i)]?.id ?? QN_SH.cat
    qnShCats()
    // Drawing the chips anew removes the button that was tapped, so the focus is given to the
    // chosen one.
    all('[aria-checked="true"]', byId('qn-cats')!)[0]?.focus({ preventScroll: true })
  },
  qnShSave,
  qnShDel,
})

actions('input', {
  qnEvIn(el) {
    // Counts against the same limit as `wrong`, so the mark at the field and the refusal on saving
    // agree, apart from blanks that are trimmed off.
    qnCnt(el as HTMLTextAreaElement, QN_LIM.ev)
    grow(el as HTMLTextAreaElement)
  },
})
