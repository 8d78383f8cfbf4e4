/** People told of in free text: rules and the trained reader look at it side by side. */
import { askingLeft } from './asking_left.ts'
import { orderOf, plainText } from './dates.ts'
import { lineFields } from './free_line.ts'
import { peopleIn } from './people.ts'
import { buildRec } from './record.ts'
import { thisYear } from './row_birth.ts'
import { type Piece, settled } from './settled.ts'
import type { FieldSet, ImportDeps } from './shapes.ts'
import type { Progress } from './steps.ts'
import type { Fold } from './texts.ts'
import { piecesOf, toldIn } from './told.ts'

/** A person, read when asked for. */
export type Reading = () => FieldSet

/** The people of a text. */
export function* freeText(text: string, deps: ImportDeps, fold: Fold): Generator<Progress, Reading[]> {
  const found = yield* peopleIn(text, deps, fold)
  const ruled = found.map(({ text: own, cal, gender, name, who, free, about, maybe }) => () => ({
    who,
    ...(cal && { cal }),
    ...(about && { about }),
    ...(maybe && { maybe }),
    ...called(lineFields(own, deps, fold, name), free),
    // who is spoken of is known here, and no longer in their own words
    gender,
  }))
  return yield* withTrained(text, ruled, deps, fold)
}

/** Longer texts are lists, which are regular, and would take too long. */
const LONGEST = 20_000

/** The people of a text as both readers take them; `ruled` are those whom rules or labels tell. */
export function* withTrained(
  text: string,
  ruled: Reading[],
  deps: ImportDeps,
  fold: Fold,
): Generator<Progress, Reading[]> {
  const { trained, now = 0 } = deps
  if (!trained || text.length > LONGEST) return ruled
  const plain = plainText(text, fold)
  // folding keeps the places of the characters, so that a name can be taken as it was written
  const written = plain.length === text.length ? text : plain
  const order = orderOf([text])
  const pieces: Piece[] = []
  for (const { text: piece, at } of piecesOf(plain)) {
    const told = toldIn(piece, trained, thisYear(now), order)
    if (told.length) pieces.push({ text: written.slice(at, at + piece.length), told })
    yield { done: at, all: plain.length * 2 }
  }
  if (!pieces.length) return ruled
  const options = { now, order }
  const rows = ruled.map(read => {
    const fields = read()
    return { fields, outcome: askingLeft(fields, buildRec(fields, deps, options), deps, fold, options) }
  })
  return settled(pieces, rows, deps).map(fields => () => fields)
}

/** Whoever has no name may have one that nobody else has. */
const called = (fields: FieldSet, free: string[] = []): FieldSet =>
  fields.name || fields.names || !free.length ? fields : { ...fields, names: ['', ...free] }
