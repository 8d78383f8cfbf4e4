/**
 * The settings of the note fields as they are stored, and how two copies become one: fields and categories that people have made
 * are those of both, a deleted one is gone for good, and everything else is as it was changed last.
 */
import { asRecord, asText, isRecord, parseJson } from '../base/storage.ts'

export const FIELDS = 'qw_note_prefs'

type Settings = Record<string, unknown>

/**
 * When something was changed, in ms: an item ("ren.job"), the order of a group ("ren"), and '' for all that is not named.
 * A copy of an earlier version has none: there everything counts as changed with the copy.
 */
type Times = Record<string, number>

/** No later change brings back what was deleted. */
const DELETED = Number.MAX_SAFE_INTEGER

const GROUPS = ['ren', 'cats', 'jian'] as const

const text = JSON.stringify
const atOf = ({ at }: Settings) => Number(at) || 0
const timesOf = (settings: Settings) => (isRecord(settings.times) ? settings.times : { '': atOf(settings) }) as Times
const changedAt = (times: Times, what: string) => Math.max(times[what] ?? 0, times[''] ?? 0)

/** The items of a group by their ids. */
function itemsOf(settings: Settings, group: string): Map<string, Settings> {
  const list = settings[group]
  const items = new Map<string, Settings>()
  for (const item of (Array.isArray(list) ? list : []).map(asRecord)) {
    const id = asText(item.id)
    if (id && !items.has(id)) items.set(id, item)
  }
  return items
}

/** Notes in `next` what its user has changed: `before` is how all of it stood until then. */
export function withTimes(next: Settings, before: Settings): Settings {
  const times = { ...timesOf(before) }
  for (const group of GROUPS) {
    const [was, is] = [itemsOf(before, group), itemsOf(next, group)]
    for (const [id, item] of is) if (text(item) !== text(was.get(id))) times[`${group}.${id}`] = atOf(next)
    for (const id of was.keys()) if (!is.has(id)) times[`${group}.${id}`] = DELETED
    const order = [is, was].map(items => text(Array.from(items.keys()).filter(id => is.has(id) && was.has(id))))
    if (order[0] !== order[1]) times[group] = atOf(next)
  }
  return { ...next, times }
}

/** Both copies as one, whichever comes first. The answer is one of them where that holds all of the other. */
export function joinFields(a: Settings, b: Settings): Settings {
  const [later, earlier] = atOf(a) > atOf(b) || (atOf(a) === atOf(b) && text(a) >= text(b)) ? [a, b] : [b, a]
  const [laters, earliers] = [timesOf(later), timesOf(earlier)]
  const when = (what: string) => Math.max(changedAt(laters, what), changedAt(earliers, what))
  const isLaters = (what: string) => changedAt(laters, what) === when(what)
  const whats = Object.keys({ ...earliers, ...laters })
  const lists = GROUPS.map(group => {
    const [items, others] = [itemsOf(later, group), itemsOf(earlier, group)]
    const both = isLaters(group) ? [items, others] : [others, items]
    const ids = new Set(both.flatMap(list => Array.from(list.keys())))
    return Array.from(ids)
      .filter(id => when(`${group}.${id}`) !== DELETED)
      .map(id => (isLaters(`${group}.${id}`) && items.get(id)) || others.get(id) || items.get(id)!)
  })
  const same = GROUPS.every((group, i) => text(lists[i]) === text(Array.from(itemsOf(later, group).values())))
  if (same && whats.every(isLaters)) return later
  const [ren, cats, jian] = lists
  const times = Object.fromEntries(whats.map(what => [what, when(what)]))
  return { ...later, at: atOf(later) + 1, ren, cats, jian, times }
}

/**
 * The settings of one person, with the fields and categories that another one has made: notes that move from a guest to a user, or
 * back, are written in them. Everything else stays as it was. Both are texts, as they are stored.
 */
export function withFieldsOf(own: string | null, others: string): string {
  if (own === null) return others
  const theirs = asRecord(parseJson(others))
  const made = GROUPS.map(group => [group, Array.from(itemsOf(theirs, group).values()).filter(({ custom }) => custom)])
  return text(joinFields(asRecord(parseJson(own)), { ...Object.fromEntries(made), times: {} }))
}
