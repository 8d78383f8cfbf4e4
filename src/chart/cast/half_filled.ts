/** A form that is being filled in outlives the page: a reload, or a phone that has thrown it away in the background. */
import { asRecord, session } from '../../base/storage.ts'
import { onVisible } from '../../base/visible.ts'
import { qwNsKey } from '../../cloud/keys.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { qwFormDirty, qwFormTouched } from '../../shell/form_baseline.ts'
import { activeScreen, show } from '../../shell/screens.ts'
import { pillarMode } from '../form/fields.ts'
import { ppGZGet } from '../form/pillars.ts'
import { ppPlacePre, ppSyncPlaceTxt, setPlacePre } from '../form/place_field.ts'
import type { PlacePrefill } from '../form/place_texts.ts'
import { ppSetEditMode } from '../keep/edit_mode.ts'
import { findRecord } from '../keep/shown.ts'
import { ppEditingId, ppFormRecId, setFormChart } from '../state.ts'
import { readForm } from './cast.ts'
import { castInput } from './input_rules.ts'
import { fillForm } from './load_record.ts'
import { enteredInput } from './pillar_cast.ts'

const KEY = 'qw_form'

interface HalfFilled {
  input: ChartInput
  /** The chart that the form holds, and whether it is edited. */
  id: string | null
  edited: boolean
  /** The birthplace is one that the form has filled in by itself. */
  pre: PlacePrefill | null
  /** Somebody was at it; otherwise the way back still leads there. */
  open: boolean
}

function remember(): void {
  const key = qwNsKey(KEY)
  if (!qwFormDirty()) {
    session.remove(key)
    return
  }
  const input = pillarMode() ? { ...enteredInput(), y: ppGZGet().yr } : castInput(readForm())
  const [id, edited, open] = [ppEditingId ?? ppFormRecId, ppEditingId !== null, activeScreen() === 'screen-paipan']
  session.writeJson(key, { input, id, edited, pre: ppPlacePre, open } satisfies HalfFilled)
}

/** Fills the form as the page before has left it, and leads back there. */
function recallForm(): void {
  const key = qwNsKey(KEY)
  const { input, id, edited, pre, open } = asRecord(session.readJson(key)) as Partial<HalfFilled>
  session.remove(key)
  if (!input) return
  const record = findRecord(id ?? null)
  fillForm({ ...input, id: record?.id ?? '' }, edited)
  setFormChart({ ppFormRecId: record?.id ?? null })
  ppSetEditMode(record && edited ? record : null)
  setPlacePre(pre ?? null)
  ppSyncPlaceTxt()
  qwFormTouched()
  if (open) show('screen-paipan', true)
}

/** Plugs this in. Called once. */
export function startHalfFilled(): void {
  window.addEventListener('pagehide', remember)
  document.addEventListener('visibilitychange', () => document.hidden && remember())
  onVisible('form', () => session.remove(qwNsKey(KEY)))
  recallForm()
}
