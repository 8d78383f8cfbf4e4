/**
 * Joins notes that two devices have changed apart. Nobody has kept the notes that both began with, but they can be told when
 * they are found: where only one side has changed a thing, the other still has it as it was.
 */
import { qnMerge } from './merge.ts'
import { type CaseNotes, qnEmpty, qnNorm } from './record.ts'

/** How many characters of notes may be looked through. */
const EFFORT = 2_000_000

type Things = Map<string, unknown>

/** Each thing that counts as one in a merge, by name. */
function thingsOf({ ren: { x, ...ren }, events, jian: { xi, ji, ...jian } }: CaseNotes): Things {
  return new Map<string, unknown>([
    ...Object.entries(ren).map(([key, value]) => [`ren ${key}`, value] as const),
    ...Object.entries(x).map(([id, value]) => [`x ${id}`, value] as const),
    ...events.map(event => [`event ${event.id}`, event] as const),
    ...Object.entries(jian).map(([key, value]) => [`jian ${key}`, value] as const),
    ['elements', { xi, ji }],
  ])
}

function notesOf(things: Things): CaseNotes {
  const of = (kind: string) =>
    [...things]
      .filter(([name, value]) => name.startsWith(`${kind} `) && value !== undefined)
      .map(([name, value]) => [name.slice(kind.length + 1), value] as const)
  return qnNorm({
    ren: { ...Object.fromEntries(of('ren')), x: Object.fromEntries(of('x')) },
    events: of('event').map(([, event]) => event),
    jian: { ...Object.fromEntries(of('jian')), ...(things.get('elements') as object) },
  })
}

const isNothing = (value: unknown) => !value || /^(""|\[\]|\{"xi":\[\],"ji":\[\]\})$/.test(JSON.stringify(value))

/** The notes that both can have begun with, the likeliest first: most people add, and few take away. */
function* beginnings(mine: CaseNotes, theirs: CaseNotes): Generator<CaseNotes> {
  const [here, there] = [thingsOf(mine), thingsOf(theirs)]
  // events stand in the order of the side that still has them all
  const orders = [
    [...there.keys(), ...here.keys()],
    [...here.keys(), ...there.keys()],
  ].map(names => [...new Set(names)])
  const changed = orders[0]!.filter(name => JSON.stringify(here.get(name)) !== JSON.stringify(there.get(name)))
  const choices = 2 ** Math.min(changed.length, 20)
  const most = Math.min(choices, EFFORT / JSON.stringify([mine, theirs]).length)
  for (let choice = 0; choice < most; choice++) {
    const was: Things = new Map(there)
    changed.forEach((name, i) => {
      const values = [there.get(name), here.get(name)]
      if (isNothing(values[1])) values.reverse()
      was.set(name, values[(choice >> i) & 1])
    })
    for (const names of orders) yield notesOf(new Map(names.map(name => [name, was.get(name)])))
  }
}

/**
 * Both as one; null when they have changed the same thing. `isBefore` tells the notes that both began with; null stands for
 * none.
 */
export function qnJoin(
  mine: unknown,
  theirs: unknown,
  isBefore: (notes: CaseNotes | null) => boolean,
): CaseNotes | null {
  const [here, there] = [qnNorm(mine), qnNorm(theirs)]
  for (const before of beginnings(here, there)) {
    if (isBefore(qnEmpty(before) ? null : before)) return qnMerge(before, here, there)
  }
  return null
}
