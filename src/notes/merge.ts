/** Notes that were changed on two devices become one, where the two have not changed the same thing differently. */
import { qnCheck } from './limits.ts'
import { type CaseNotes, type NoteEvent, type NotePerson, type NoteView, qnNorm } from './record.ts'

/** Both sides have changed a value, each in its own way. */
const CONFLICT = Symbol('conflict')

/** One value of three versions; an absent one counts as null. */
function qnM3<T>(base: T, mine: T, theirs: T): T | typeof CONFLICT {
  const [was, here, there] = [base, mine, theirs].map(value => JSON.stringify(value ?? null))
  if (here === there || there === was) return mine
  return here === was ? theirs : CONFLICT
}

/** Three versions in normal form as one; null when they conflict, or when the whole breaks a limit. */
export function qnMerge(base: CaseNotes, mine: CaseNotes, theirs: CaseNotes): CaseNotes | null {
  let conflict = false
  const one = <T>(was: T, here: T, there: T): T => {
    const value = qnM3(was, here, there)
    if (value !== CONFLICT) return value
    conflict = true
    return here
  }

  const ren = { ...mine.ren, x: {} as NotePerson['x'] }
  const person = <K extends keyof NotePerson>(key: K) => {
    ren[key] = one(base.ren[key], mine.ren[key], theirs.ren[key])
  }
  for (const key of ['job', 'edu', 'wealth', 'marriage', 'health', 'family', 'traits'] as const) person(key)
  for (const id of new Set([base, mine, theirs].flatMap(({ ren }) => Object.keys(ren.x)))) {
    const value = one(base.ren.x[id], mine.ren.x[id], theirs.ren.x[id])
    if (value != null) ren.x[id] = value
  }

  const [was, here, there] = [base, mine, theirs].map(({ events }) => new Map(events.map(event => [event.id, event])))
  const events = [...new Set([...here!.keys(), ...there!.keys()])]
    .map(id => one(was!.get(id), here!.get(id), there!.get(id)))
    .filter((event): event is NoteEvent => event !== undefined)

  const jian = { ...mine.jian }
  const view = <K extends keyof NoteView>(key: K) => {
    jian[key] = one(base.jian[key], mine.jian[key], theirs.jian[key])
  }
  for (const key of ['strength', 'patterns', 'summary'] as const) view(key)
  const pair = ({ jian: { xi, ji } }: CaseNotes) => ({ xi, ji })
  Object.assign(jian, one(pair(base), pair(mine), pair(theirs)))

  const merged = qnNorm({ ...mine, at: Math.max(mine.at, theirs.at), ren, events, jian })
  return conflict || qnCheck(merged) ? null : merged
}
