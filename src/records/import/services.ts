/** What the import must know of the app: places, tags, calendars, charts. */
import { placeMatch, placeVal } from '../../archive/import/places.ts'
import type { FoundPlace, ImportDeps } from '../../archive/import/shapes.ts'
import { type Trained, unpacking } from '../../archive/import/trained.ts'
import { qwRelList } from '../../archive/rel_tags.ts'
import { ppRecPillars } from '../../archive/summary.ts'
import { loadOnce } from '../../base/load_once.ts'
import { pause } from '../../base/pause.ts'
import { inSlices } from '../../base/slices.ts'
import { lunarOf, monthDays, solarOf } from '../../calendar/lunar.ts'
import { DISTRICTS, loadDistricts, REGIONS } from '../../engine/places.ts'
import { loadPinyin, PYMAP } from '../../i18n/pinyin.ts'
import { placeSyllables } from '../../i18n/place_names.ts'
import { S2T_MAP } from '../../i18n/tw/index.ts'

/** Gets the tables by which places are found. Without a network places are found by their Chinese names only. */
export async function loadPlaceTables(): Promise<void> {
  await Promise.all([loadDistricts(), loadPinyin()]).catch(() => {})
}

let trained: Trained | undefined
/** Gets the trained reader of free texts, as soon as somebody is about to paste one. */
export const loadReader = loadOnce(async () => {
  const { CHARS, SIZES, WEIGHTS } = await import('../../archive/import/trained.data.ts')
  trained = await inSlices(unpacking(CHARS, SIZES, WEIGHTS))
})

/** In ms; on a slow line, or without one, the rules read alone. */
const PATIENCE = 5000
/** Waits for the trained reader as long as people do. */
export const readerSoon = () => Promise.race([loadReader().catch(() => {}), pause(PATIENCE)])

/** Built afresh for every import, for tags and places may have changed; each place is looked up once. */
export function importDeps(): ImportDeps {
  const tags = qwRelList()
  const places = new Map<string, PlaceFound | null>()
  return {
    now: Date.now(),
    relList: () => tags,
    trained,
    t2s: simplifiedText,
    lunarOk: isLunarDate,
    findPlace(text) {
      let place = places.get(text)
      if (place === undefined) {
        place = ppPlaceResolve(text)
        places.set(text, place)
      }
      return place
    },
    pillarsAt: ppRecPillars,
    solarDay: ({ y, m, d, leap }) => solarOf({ year: y, month: m, day: d, leap }),
    leapAt: ({ y, m, d }) => lunarOf(y!, m!, d!).leap,
  }
}

export interface PlaceFound extends FoundPlace {
  /** The city with its district. */
  label: string
}

/** Finds a place by its name, or by the names of its parts; null when there is none. */
export function ppPlaceResolve(place: string | { prov?: string; city?: string; dist?: string }): PlaceFound | null {
  const text = typeof place === 'string' ? place : [place.prov, place.city, place.dist].filter(Boolean).join(' ')
  const match = placeMatch(text, REGIONS, DISTRICTS, { t2s: simplifiedText, py: placeInLatin })
  const found = placeVal(match)
  return match && found ? { ...found, label: [match.city, match.d?.[0]].filter(Boolean).join('·') } : null
}

/** 成都 is chengdu, though 都 alone reads dou; empty while the pinyin table is not there. */
const placeInLatin = (name: string) => (PYMAP.size ? placeSyllables(name).join('') : '')

/** Whether a lunar date exists. */
export function isLunarDate(y: number, m: number, d: number, leap: boolean): boolean {
  return d >= 1 && d <= monthDays(y, m, leap)
}

/**
 * Characters with a meaning of their own in both scripts: 乾造 stays 乾造. The others are simplified ones, of which
 * traditional script has a rarer form, too: 赤峰 stays 赤峰.
 */
const KEPT = new Set('乾後后餘余著于於云雲吒吃峰梁床痴皂秘灶粽才群唇核麴')

let simple: { map: ReadonlyMap<string, string>; all: RegExp } | undefined

/** Traditional characters as simplified ones. */
export function simplifiedText(text: unknown): string {
  if (!simple) {
    const map = new Map<string, string>()
    for (const [to, from] of S2T_MAP) if (from !== to && !KEPT.has(from) && !map.has(from)) map.set(from, to)
    simple = { map, all: new RegExp(`[${Array.from(map.keys()).join('')}]`, 'g') }
  }
  const { map, all } = simple
  return text == null ? '' : String(text).replace(all, char => map.get(char)!)
}
