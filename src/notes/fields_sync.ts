/** Saves the settings of the note fields on the device and keeps them in step with the user's account. */
import { guard } from '../base/guard.ts'
import { local } from '../base/storage.ts'
import { joinFields, withTimes } from '../cloud/note_fields.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { type NoteFieldItem, type NotePrefs, prefsKey, qnPrefsRaw, qwNotePrefs } from './fields.ts'
import { qnBytes } from './limits.ts'
import { noteView } from './ports.ts'

type Stored = Record<string, unknown>

const MAX_BYTES = 8000

/** The settings as they are stored: of what is built in only what the user has changed. */
export function qnPrefsPack({ at, ren, cats, jian }: NotePrefs): Stored {
  const item = ({ id, label, own, hidden, custom, type, options, color }: NoteFieldItem) => ({
    id,
    ...((own || custom) && { label }),
    ...(hidden && { hidden }),
    ...(custom && { custom, ...(color === undefined ? { type } : { color }) }),
    ...(custom && type === 'choice' && { options }),
  })
  return { at, ren: ren.map(item), cats: cats.map(item), jian: jian.map(item) }
}

/** Saves changed settings; false when they were refused, which the user has been told. */
export function qnPrefsSave(prefs: NotePrefs): boolean {
  const stored = qnPrefsRaw()
  const whose = typeof stored?.u === 'string' && { u: stored.u }
  const at = Math.max(Date.now(), (Number(stored?.at) || 0) + 1)
  const before = { ...qnPrefsPack(qwNotePrefs()), ...whose }
  const next = { ...qnPrefsPack(prefs), at, ...whose }
  const bytes = qnBytes(next)
  // two devices may have made more than that together: then what makes it less is saved
  if (bytes > MAX_BYTES && bytes >= qnBytes(before)) {
    appToast(qnT('字段设置太多了，请先删掉几个自定义项', 'Too many custom fields; please remove a few first'))
    return false
  }
  if (!local.writeJson(prefsKey(), withTimes(next, { ...before, times: stored?.times }))) {
    appToast(qnT('本机存储已满，字段设置没有保存', 'Local storage is full; field settings were not saved'))
    return false
  }
  qnPrefsRedraw()
  clearTimeout(timer)
  timer = window.setTimeout(qnPrefsSync, 800)
  return true
}

let timer = 0

const inForce = () => JSON.stringify({ ...qnPrefsPack(qwNotePrefs()), at: 0 })

/** The settings that the screens were last drawn for. */
let shown = inForce()

/** Draws anew what shows the settings, if others hold now: also after a sign-in, and after a change in another tab. */
export function qnPrefsRedraw(): void {
  const now = inForce()
  if (now === shown) return
  shown = now
  guard('open notes', noteView.draw)
  guard('notes card', redraw.qwNoteCardRender)
  if (activeScreen() === 'screen-records') guard('records', redraw.renderRecords)
}

let running = false
let again = false

/** Brings device and account in step. A run that is asked for while another goes on follows it. */
export async function qnPrefsSync(): Promise<void> {
  qnPrefsRedraw()
  again = running
  if (running) return
  running = true
  try {
    await step()
  } catch {
    // the next run tries again
  }
  running = false
  if (again) await qnPrefsSync()
}

async function step(): Promise<void> {
  const user = QC.user()?.id
  if (!user || !takeIn(user)) return
  // another device may have changed them since the session was renewed
  await QC.fetchNotePrefs()
  const more = takeIn(user)
  if (more && (await QC.setNotePrefs(more))) takeIn(user)
}

/** Joins what the account is known to hold to what is here. Answers all of it when the account lacks some, else null. */
function takeIn(user: string): Stored | null {
  const stored = qnPrefsRaw()
  const theirs = QC.notePrefs()
  if (QC.user()?.id !== user || !(stored ?? theirs)) return null
  const { u, ...mine } = stored ?? {}
  const joined = !theirs ? mine : !stored || givesWay(stored, theirs, user) ? theirs : joinFields(mine, theirs)
  const more = JSON.stringify(joined) !== JSON.stringify(theirs)
  // marked with whose account has all of it
  const next = more ? { ...joined, u } : { ...joined, u: user }
  if (JSON.stringify(next) !== JSON.stringify(stored)) local.writeJson(prefsKey(), next)
  qnPrefsRedraw()
  return more ? joined : null
}

/** Whether the copy here is another account's, or one that an earlier version had in step and that knows of no deletions. */
function givesWay({ u, times, at }: Stored, theirs: Stored, user: string): boolean {
  return typeof u === 'string' && (u !== user || (!times && (Number(theirs.at) || 0) > (Number(at) || 0)))
}
