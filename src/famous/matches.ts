/** Who of the built-in people has the same pillars as a chart. */
import { mod, pillarAt } from '../calendar/ganzhi.ts'
import type { FamousMatch } from '../reading/input.ts'
import { CAT_EN, famousGz } from './library.ts'
import { FAMOUS, type FamousEntry } from './people.ts'

const UNSURE: readonly string[] = ['缺', '传', '存疑']

/** Pillars from the year on: three where the hour is unknown. */
export function bjFamousMatch(pillars: readonly string[]): FamousMatch[] {
  const [year, month, day, hour] = pillars
  return FAMOUS.filter(person => bornUnder(person, year!)).flatMap(person => {
    const theirs = famousGz(person)
    if (theirs?.[0] !== year || theirs?.[1] !== month || theirs?.[2] !== day) return []
    const sure = person.hour >= 0 && !UNSURE.includes(person.timeConf)
    const { name, brief, cat } = person
    const shown = [...theirs!.slice(0, 3), sure ? theirs![3] : '（时辰存疑）']
    return [{ name, brief, cat, sameTime: sure && theirs![3] === hour, bazi: shown.join(' ') }]
  })
}

/** Casting everybody would take a moment. A year's first weeks belong to the pillar before. */
function bornUnder({ y }: FamousEntry, pillar: string): boolean {
  return [y, y - 1].some(year => pillarAt(mod(year - 4, 60)) === pillar)
}

/** The same for an English reading. */
export function inEnglish(match: FamousMatch): FamousMatch {
  const { name_en, brief_en } = FAMOUS.find(({ name }) => name === match.name) ?? {}
  const bazi = match.bazi.replace('（时辰存疑）', '(hour uncertain)')
  return { ...match, bazi, name: name_en || match.name, brief: brief_en || match.brief, cat: CAT_EN[match.cat] ?? '' }
}
