/** The famous people whom a reading names, because they have the same pillars. */
import type { FamousMatch, ReadingInput } from '../reading/input.ts'
import { modules } from '../shell/ports.ts'

const MOST = 6

/** All but the one whose chart it is, also a saved one; null: name nobody. */
export async function samePillars(reading: ReadingInput, famousId: string): Promise<FamousMatch[] | null> {
  if (modules.qwModOff('famous')) return null
  try {
    const { _famousP } = await import('../famous/library.ts')
    const self = _famousP(famousId)?.name ?? reading.name
    return (await matches(reading)).flatMap(({ name, shown }) => (name === self ? [] : [shown])).slice(0, MOST)
  } catch {
    return null
  }
}

/** Those whom a reading of the other language names, in this one. */
export async function namedAgain(reading: ReadingInput): Promise<FamousMatch[] | null> {
  const named = reading.famousMatch?.map(({ name }) => name)
  if (!named?.length) return reading.famousMatch
  const found = await matches(reading)
  return found.filter(({ name, english }) => named.includes(name) || named.includes(english)).map(({ shown }) => shown)
}

/** Everybody with these pillars: their names in both languages, and how the reading shows them. */
async function matches({ gans, zhis, lang }: ReadingInput) {
  const { bjFamousMatch, inEnglish } = await import('../famous/matches.ts')
  return bjFamousMatch(gans.map((stem, i) => stem + zhis[i]!)).map(match => {
    const english = inEnglish(match)
    return { name: match.name, english: english.name, shown: lang === 'en' ? english : match }
  })
}
