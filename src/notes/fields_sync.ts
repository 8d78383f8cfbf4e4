/** Saves the settings of the note fields on the device and keeps them in step with the user's account. */
import { guard } from '../base/guard.ts'
import { local } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { type NoteFieldItem, type NotePrefs, prefsKey, qnPrefsRaw } from './fields.ts'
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
  const { u } = stored ?? {}
  const at = Math.max(Date.now(), (Number(stored?.at) || 0) + 1)
  const next = { ...qnPrefsPack(prefs), at, ...(typeof u === 'string' && { u }) }
  if (qnBytes(next) > MAX_BYTES) {
    appToast(qnT('字段设置太多了，请先删掉几个自定义项', 'Too many custom fields; please remove a few first'))
    return false
  }
  if (!local.writeJson(prefsKey(), next)) {
    appToast(qnT('本机存储已满，字段设置没有保存', 'Local storage is full; field settings were not saved'))
    return false
  }
  qnPrefsRedraw()
  clearTimeout(timer)
  timer = window.setTimeout(qnPrefsSync, 800)
  return true
}

let timer = 0

/** Draws anew what shows the settings. */
function qnPrefsRedraw(): void {
  guard('open notes', noteView.draw)
  guard('notes card', redraw.qwNoteCardRender)
  if (activeScreen() === 'screen-records') guard('records', redraw.renderRecords)
}

let running = false
let again = false

/** Brings device and account in step. A run that is asked for while another goes on follows it. */
export async function qnPrefsSync(): Promise<void> {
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
  if (!user) return
  const mine = qnPrefsRaw()
  const theirs = QC.notePrefs()
  const [here, there] = [mine, theirs].map(prefs => Number(prefs?.at) || 0) as [number, number]
  // a copy that another account has left here gives way even when it is newer
  if (theirs && (there > here || (typeof mine?.u === 'string' && mine.u !== user))) {
    local.writeJson(prefsKey(), { ...theirs, u: user })
    qnPrefsRedraw()
  } else if (mine && here > there) {
    const { u: _, ...sent } = mine
    if (await QC.setNotePrefs(sent)) markAs(user, here)
  } else if (mine && theirs) {
    markAs(user, here)
  }
}

/** The copy here is what the account holds, unless it was changed meanwhile. */
function markAs(user: string, at: number): void {
  const now = qnPrefsRaw()
  if (QC.user()?.id === user && now && (Number(now.at) || 0) === at && now.u !== user) {
    local.writeJson(prefsKey(), { ...now, u: user })
  }
}
