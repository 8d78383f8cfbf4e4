/** A line of free text, and what it says of persons. */
import { birthsAmong } from './birth.ts'
import { isNoName, withoutTitle } from './called.ts'
import { type DateAt, datesIn, plainText } from './dates.ts'
import { readNames } from './name_reader.ts'
import { PILLAR, parsePillars } from './pillars.ts'
import type { ImportDeps } from './shapes.ts'
import { taken } from './taking.ts'
import { attempt, type Fold } from './texts.ts'
import { timesIn } from './times.ts'
import { type Mark, marksIn } from './who.ts'

export interface Line {
  text: string
  plain: string
  dates: DateAt[]
}

export function lineOf(text: string, fold: Fold): Line {
  const plain = plainText(text, fold)
  const { dates } = datesIn(plain)
  const births = birthsAmong(dates, plain)
  // 930417 is a date where there is no other
  return { text, plain, dates: births.length ? births : dates.filter(({ weak }) => weak) }
}

/** Whether a text has a date or pillars at all. */
export const tells = (text: string, fold: Fold) => {
  const plain = plainText(text, fold)
  return datesIn(plain).dates.length > 0 || !!parsePillars(plain)
}

/** What a text says of persons, with names that are no places. */
export function whoIn(plain: string, deps: ImportDeps): { marks: Mark[]; rest: string } {
  const { rest } = timesIn(datesIn(plain).rest.replace(PILLAR, taken))
  return { marks: whoInRest(rest, deps), rest }
}

/** The same of a line whose dates and times were taken out. */
export function whoInRest(untimed: string, deps: ImportDeps): Mark[] {
  const { marks } = marksIn(untimed)
  for (const { from, to, sure } of readNames(untimed).names) {
    const text = untimed.slice(from, to)
    if (
      sure < 0.5 ||
      (sure < 0.9 && (isNoName(text) || (text.length > 1 && attempt(() => deps.findPlace?.(text), undefined))))
    )
      continue
    // the 婆婆 of 哑婆婆 begins where the name does
    for (const mark of marks) if (mark.from > from && mark.from < to) mark.from = from
    marks.push({ from, to, kind: 'name', text: withoutTitle(text) })
  }
  return marks.sort((a, b) => a.from - b.from)
}

/** What may be a name in lines of text, each once. */
export const namesIn = (plain: string, deps: ImportDeps): string[] => {
  const names = plain.split('\n').flatMap(line => {
    const { rest } = timesIn(datesIn(line).rest.replace(PILLAR, taken))
    return readNames(rest).names.flatMap(({ from, to, sure }) => {
      const name = rest.slice(from, to)
      const isName = sure > 0.5 || (sure > 0.3 && !isNoName(name) && !attempt(() => deps.findPlace?.(name), undefined))
      return isName ? withoutTitle(name) : []
    })
  })
  return Array.from(new Set(names))
}

export const nameOf = (text: string, deps: ImportDeps, fold: Fold) =>
  whoIn(plainText(text, fold), deps).marks.some(({ kind }) => kind === 'name')

/** Somebody whose birth is missing, not just words between others. */
export function isSomebody(text: string, deps: ImportDeps, fold: Fold): boolean {
  const { marks } = whoIn(plainText(text, fold), deps)
  const has = (kind: Mark['kind']) => marks.some(mark => mark.kind === kind)
  const dated = /\d/.test(text)
  return has('name') ? dated || has('gender') || has('role') : dated && has('role')
}
