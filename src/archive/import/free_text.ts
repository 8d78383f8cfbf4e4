/** People told of in free text: rules and the trained reader look at it side by side. */
import { type Aged, withYears } from './ages.ts'
import { askingLeft } from './asking_left.ts'
import { byPillars } from './by_pillars.ts'
import { withoutMoments } from './chat.ts'
import type { DateHints } from './date_forms.ts'
import { orderOf, plainText } from './dates.ts'
import { lineFields } from './free_line.ts'
import { passagesOf } from './passages.ts'
import { peopleIn } from './people.ts'
import { buildRec } from './record.ts'
import { republicOf, thisYear } from './row_birth.ts'
import { type Read, settled } from './settled.ts'
import type { FieldSet, ImportDeps } from './shapes.ts'
import { TOGETHER } from './sharing.ts'
import type { Progress } from './steps.ts'
import { attempt, type Fold } from './texts.ts'
import { toldIn } from './told.ts'
import type { Ruled } from './weighed.ts'

/** A person, read when asked for. */
export type Reading = () => FieldSet

/** The people of a text. */
export function* freeText(given: string, deps: ImportDeps, fold: Fold): Generator<Progress, Reading[]> {
  const { others, people: pillared } = byPillars(given, deps, fold)
  const aged = withYears(others, deps.now ?? 0, fold)
  const { text, years } = aged
  const people = yield* withTrained(text, yield* ruledIn(text, deps, fold), deps, fold)
  const told = years.length ? people.map(reading => () => inYears(reading(), aged)) : people
  const all = [...told, ...pillared.map(fields => () => fields)]
  const plain = all.length > 1 ? plainText(text, fold) : ''
  const place =
    placeOfAll(plain, all.length, deps) ??
    (TOGETHER.test(plain) ? all.map(reading => reading().place).find(Boolean) : undefined)
  return place ? all.map(reading => () => withPlace(reading(), place)) : all
}

const withPlace = (fields: FieldSet, place: string): FieldSet =>
  fields.place || fields.prov || fields.city ? fields : { ...fields, place }

/** 都是在大连出生, 都是烟台的, both born in Leeds; 都在北京 may say where they are now. */
const OF_ALL =
  /[都均全][是为在于]{0,2}([\u4e00-\u9fff]{2,8}?)(?:出生|出世|生的|[人的](?=$|[\s,;。!]))|\b(?:both|all)(?: of (?:us|them))?(?: were)? born in (\p{L}[\p{L} ]+)/giu

/** Where all of a text were born, if it says so. */
function placeOfAll(plain: string, people: number, { findPlace }: ImportDeps): string | undefined {
  OF_ALL.lastIndex = 0
  for (let match = OF_ALL.exec(plain); match; match = OF_ALL.exec(plain)) {
    // both of four are not all
    if (people > 2 && /^both/i.test(match[0])) continue
    const place = match[1] ?? match[2]!
    if (attempt(() => findPlace?.(place), undefined)) return place
  }
  return undefined
}

function* ruledIn(text: string, deps: ImportDeps, fold: Fold): Generator<Progress, Reading[]> {
  const found = yield* peopleIn(text, deps, fold)
  return found.map(({ text: own, cal, gender, name, who, free, about, maybe }) => () => {
    const fields = called(lineFields(own, deps, fold, name), free)
    return {
      who,
      ...(cal && { cal }),
      ...(about && { about: 'age' as const }),
      ...(maybe && { maybe }),
      ...fields,
      // who is spoken of is known here, and no longer in their own words
      gender: gender ?? (fields.date ? undefined : fields.gender),
    }
  })
}

/** Marks whose year was told without its number. */
function inYears(fields: FieldSet, { years, by }: Aged): FieldSet {
  const [day] = fields.birth?.date?.days ?? []
  const isTheirs = years.some(year => (day ? day.y === year : fields.date?.includes(`${year}年`)))
  return isTheirs ? { ...fields, about: by } : fields
}

/** Longer texts are lists, as a rule, which the rules read alone: a slow phone needs a second for 400 characters. */
const LONGEST = 1600
/** In texts as long as this not even passages with births are looked for. */
const FAR_TOO_LONG = 20_000

/** The people of a text as both readers take them; `ruled` are those whom rules or labels tell. */
export function* withTrained(
  given: string,
  ruled: Reading[],
  deps: ImportDeps,
  fold: Fold,
): Generator<Progress, Reading[]> {
  const { trained, now = 0 } = deps
  if (!trained || given.length > FAR_TOO_LONG) return ruled
  const text = withoutMoments(given, deps, fold)
  yield { done: 1, all: 4 }
  const plain = plainText(text, fold)
  // folding keeps the places of the characters, so that a name can be taken as it was written
  const passages = passagesOf(plain, plain.length === text.length ? text : plain, thisYear(now))
  const all = passages?.reduce((sum, passage) => sum + passage.plain.length, 0) ?? 0
  if (!all || all > LONGEST) return ruled
  yield { done: 1, all: 4 }
  // the whole text shows whose years may count from 1911
  const hints: DateHints = { order: orderOf([text]), republic: republicOf({ date: text }, fold) }
  const read: Read[] = []
  let done = 0
  for (const passage of passages!) {
    const reading = toldIn(passage.plain, trained, thisYear(now), hints)
    let step = reading.next()
    for (; !step.done; step = reading.next()) yield { done, all: all * 1.2 }
    if (step.value.length) read.push({ text: passage.text, told: step.value })
    done += passage.plain.length
  }
  if (!read.length) return ruled
  const options = { now, ...hints }
  const rows: Ruled[] = []
  for (const reading of ruled) {
    const fields = reading()
    rows.push({ fields, outcome: askingLeft(fields, buildRec(fields, deps, options), deps, fold, options) })
    yield { done, all: all * 1.2 }
  }
  return settled(read, rows, deps).map(fields => () => fields)
}

/** Whoever has no name may have one that nobody else has. */
const called = (fields: FieldSet, free: string[] = []): FieldSet =>
  fields.name || fields.names || !free.length ? fields : { ...fields, names: ['', ...free] }
