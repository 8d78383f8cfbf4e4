/**
 * A chart that was begun on the form stays until it is cast or cleared. It waits while the form is needed for another one, and
 * outlives the page: a reload, or a phone that has thrown it away in the background.
 */
import type { ChartRecord } from '../../archive/record.ts'
import { seeRecord } from '../../archive/store.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { asRecord, session } from '../../base/storage.ts'
import { onVisible } from '../../base/visible.ts'
import { ownerNow } from '../../cloud/keys.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { qnT } from '../../i18n/lang.ts'
import { keepOnWayBack } from '../../shell/back_stack.ts'
import { qwFormClean, qwFormDirty, qwFormTouched } from '../../shell/form_baseline.ts'
import { activeScreen, qwOnShowAdd, show } from '../../shell/screens.ts'
import { pillarMode } from '../form/fields.ts'
import { ppNewChartReset } from '../form/form.ts'
import { ppPlacePre, ppSyncPlaceTxt, setPlacePre } from '../form/place_field.ts'
import type { PlacePrefill } from '../form/place_texts.ts'
import { ppDstFound, ppDstLoaded } from '../form/summer_time.ts'
import { editedFrom, ppSetEditMode } from '../keep/edit_mode.ts'
import { chartCalls } from '../ports.ts'
import { ppEditingId, ppEditModeOn, ppFormRecId, setFormChart } from '../state.ts'
import { readForm } from './cast.ts'
import { castInput } from './input_rules.ts'
import { fillForm } from './load_record.ts'
import { ppGZYear } from './pillar_births.ts'
import { enteredInput } from './pillar_cast.ts'

const KEY = 'qw_form'
/** What somebody had begun who has left, until they come back. */
const LEFT = 'qw_form_left'

interface HalfFilled {
  input: ChartInput
  /** The chart that the form holds, and whether it is edited. */
  id: string | null
  edited: boolean
  /** The edited record as it was then. */
  from?: ChartRecord
  /** The birthplace is one that the form has filled in by itself. */
  pre: PlacePrefill | null
  /** Tells it from what else the form has held. */
  no: number
  /** What daylight saving was answered to (`ppDstFound`). */
  dstFound?: string | null
}

/** What the next page needs: what stands on the form, and what waits. */
interface Remembered extends Partial<HalfFilled> {
  /** Somebody was at it; otherwise the way back still leads there. */
  open: boolean
  aside: HalfFilled | null
}

/** The chart that waits for the form. */
let aside: HalfFilled | null = null
/** The number of what stands on the form. */
let no = Date.now()

/** What stands on the form and was not cast; null for nothing. */
function begun(): HalfFilled | null {
  if (!qwFormDirty()) return null
  const input = pillarMode() ? { ...enteredInput(), y: ppGZYear() } : castInput(readForm())
  const dstFound = pillarMode() ? undefined : ppDstFound()
  const id = ppEditingId ?? ppFormRecId
  return { input, id, edited: ppEditModeOn(), from: editedFrom(), pre: ppPlacePre, no, dstFound }
}

function setAside(same = false): void {
  aside = begun() ?? aside
  if (!same) no = Math.max(no + 1, Date.now())
}

function fill({ input, id, edited, from, pre, dstFound }: HalfFilled): void {
  const record = seeRecord(id)
  fillForm({ ...input, id: record?.id ?? '' }, edited)
  if (dstFound !== undefined) ppDstLoaded(dstFound)
  setFormChart({ ppFormRecId: record?.id ?? null })
  ppSetEditMode(record && edited ? record : null, from)
  setPlacePre(pre)
  ppSyncPlaceTxt()
  qwFormTouched()
}

function takeUp(edited?: string): boolean {
  if (!aside) {
    aside = (session.readJson(LEFT + ownerNow()) ?? null) as HalfFilled | null
    session.remove(LEFT + ownerNow())
  }
  if (!aside || (edited !== undefined && !(aside.edited && aside.id === edited))) return false
  const form = aside
  aside = null
  fill(form)
  no = form.no
  return true
}

/** The next user must not see what was begun; it waits for the former one. */
function forgetBegun(former: string): void {
  setAside()
  if (aside) session.writeJson(LEFT + former, aside)
  aside = null
  qwFormClean()
}

/** Says on a form that somebody comes back to what it holds, with the way to an empty one. */
function sayBegun(): void {
  const note = byId('pp-begun')
  if (!note) return
  note.hidden = !qwFormDirty()
  const [text, button] = ppEditModeOn()
    ? [
        qnT('改动还没保存。', 'These changes are not saved yet.'),
        qnT('放弃改动，另排一张', 'Discard, start a new chart'),
      ]
    : [qnT('上次填到这里，还没排盘。', 'You left off here.'), qnT('清空重填', 'Clear the form')]
  setHtml(note, html`${text}<button class="link" data-tap="ppFormDrop">${button}</button>`)
}

function remember(): void {
  const key = KEY + ownerNow()
  const form = begun()
  const open = activeScreen() === 'screen-paipan'
  if (form || aside) session.writeJson(key, { ...form, open, aside } satisfies Remembered)
  else session.remove(key)
}

/** Fills the form as the page before has left it, and leads back there. */
function recallForm(): void {
  const key = KEY + ownerNow()
  const { open, aside: waiting = null, ...form } = asRecord(session.readJson(key)) as Partial<Remembered>
  session.remove(key)
  if (form.input) fill(form as HalfFilled)
  aside = waiting
  no = form.no ?? no
  if (form.input && open) show('screen-paipan', true)
}

/** Plugs this in. Called once. */
export function startHalfFilled(): void {
  chartCalls.provide({ setAside, takeUp, forgetBegun })
  actions('tap', {
    ppFormDrop() {
      qwFormClean()
      ppSetEditMode(null)
      ppNewChartReset()
      sayBegun()
    },
  })
  qwOnShowAdd(id => id === 'screen-paipan' && sayBegun())
  keepOnWayBack({
    screens: ['screen-paipan'],
    now: () => (qwFormDirty() ? { key: String(no) } : undefined),
    again: ({ key }) => key === String(aside?.no) && takeUp(),
    // what stood on it before somebody else, or on the page before, is done with
    there: ({ key }) => [no, aside?.no].some(kept => key === String(kept)),
  })
  window.addEventListener('pagehide', remember)
  document.addEventListener('visibilitychange', () => document.hidden && remember())
  onVisible('form', () => session.remove(KEY + ownerNow()))
  recallForm()
}
