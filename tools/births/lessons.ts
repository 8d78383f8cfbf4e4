/**
 * Prepares what the reader of births learns from: `node tools/run.mjs tools/births/lessons.ts` finds the parts of all
 * labelled texts with the app's own code, and tells `learn.py` which of them belong to whom.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { type Part, partsIn } from '../../src/archive/import/parts.ts'
import { type Labelled, labelledIn } from './labels.ts'
import { isNameless, namePlaces } from './names.ts'
import { type Owned, ownersOf } from './owners.ts'

const FOLDER = 'node_modules/.cache/births'
/** The texts are of this year: 去年 in them is the one before. */
const YEAR = 2026

/** In how many ways a part can be read. */
const readingsOf = (part: Part): number =>
  ('ways' in part ? part.ways : 'years' in part ? part.years : 'times' in part ? part.times : [part]).length

/** A text as `texts.py` reads it. */
function lessonOf({ text, people }: Labelled) {
  const parts = partsIn(text, YEAR)
  const { births, isMissing } = ownersOf(parts, people)
  return {
    text,
    people: people.length,
    is_missing: isMissing,
    parts: parts.map(part => ({
      kind: part.kind,
      start: part.from,
      end: part.to,
      readings: readingsOf(part),
    })),
    births: Array.from(births, ([at, owned]) => [at, owned ? birthOf(text, owned) : null]),
  }
}

function birthOf(text: string, { person, calendar, way, days, years, months, times }: Owned) {
  const { name, gender, isLeap, time } = person
  return {
    name,
    is_nameless: isNameless(name),
    names: namePlaces(text, name),
    gender,
    calendar,
    is_leap: isLeap,
    // there are hardly more than two
    way: Math.min(way, 2),
    days,
    years,
    months,
    times: times ?? null,
    is_late: time.includes(':') ? Number(time.slice(0, 2)) >= 12 : null,
  }
}

mkdirSync(FOLDER, { recursive: true })
for (const [name, file] of [
  ['lessons', 'tools/births/lessons.tsv'],
  // nothing is learned from these: they tell how well the reader reads
  ['exams', 'src/records/import/fixtures/births.tsv'],
]) {
  const lessons = labelledIn(file!).map(lessonOf)
  writeFileSync(`${FOLDER}/${name}.jsonl`, lessons.map(lesson => `${JSON.stringify(lesson)}\n`).join(''))
  console.log(`${name}: ${lessons.length} texts`)
}
process.exit(0)
