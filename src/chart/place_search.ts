/** The search for a place of birth: by its Chinese name in both scripts, by pinyin and its initials, in English. */
import { pause } from '../base/pause.ts'
import type { DistrictToken } from '../engine/chart_input.ts'
import {
  DEVICE_REGION,
  DISTRICTS,
  type District,
  loadDistricts,
  ppDistList,
  ppDistVal,
  REGIONS,
  type RegionEntry,
  UNKNOWN_REGION,
} from '../engine/places.ts'
import { loadPinyin, pyOf } from '../i18n/pinyin.ts'
import { placeSyllables, ppPyCap } from '../i18n/place_names.ts'

/** One row of the results: a city, or a district of it. */
export interface SearchHit {
  /** Region and city as the place table names them. */
  r: string
  c: string
  /** English name of a city abroad. */
  en?: string
  d?: string
  /** The district's token, the value of its option in the form. */
  dv?: DistrictToken
  /** Listed under its city. */
  sub?: true
}

/** Cities, and districts found by themselves, that are listed at most. */
const MOST = 30
const SUFFIX = /(特别行政区|维吾尔自治区|壮族自治区|回族自治区|自治区|省|市)$/

/** A name in the forms in which it can be typed. */
interface Name {
  /** In small letters. */
  text: string
  /** The same without blanks, apostrophes and dots. */
  plain: string
  /** Its readings, and its English name. */
  pinyin: readonly string[]
  initials: readonly string[]
}

/** The forms of the names in the place tables. */
const names = new Map<string, Name>()
/** The simplified characters that a traditional one may stand for. */
let simplified: ReadonlyMap<string, string> = new Map()
let preparing: Promise<void> | undefined

/** Loads what the search needs. Call it when the field appears, so that the first letter finds everything ready. */
export function placesReady(): Promise<void> {
  preparing ??= prepare()
  return preparing
}

/**
 * What a text finds: cities in the order of the table, each with its districts when the text means just that city or
 * its region, or when few were found; then districts found by themselves. Waits for the tables, so the caller checks
 * that the field still holds the text. Never fails: offline it searches what is there.
 */
export async function placeSearch(text: string): Promise<SearchHit[]> {
  await placesReady()
  const query = text.trim().toLowerCase()
  const hits = query ? find(query) : []
  // "Chicago, IL": what follows the comma tells only where the city is
  const [, city] = /^([^,，]+)[,，]/.exec(query) ?? []
  return hits.length || !city ? hits : find(city)
}

async function prepare(): Promise<void> {
  const missing = (part: Promise<void>) =>
    part.then(
      () => false,
      () => true,
    )
  const lacks = await Promise.all([loadDistricts(), loadPinyin(), loadScripts()].map(missing))
  names.clear()
  await readNames()
  if (lacks.includes(true)) preparing = undefined
}

async function loadScripts(): Promise<void> {
  simplified = (await import('../i18n/tw/index.ts')).simplifiedOf()
}

/** Finds the forms of all names before they are asked for. That keeps a phone busy, so other work may come in between. */
async function readNames(): Promise<void> {
  const all = Array.from(REGIONS.keys())
  for (const rows of [...Array.from(REGIONS.values()), ...Array.from(DISTRICTS.values())]) {
    for (const [name] of rows) all.push(name)
  }
  for (let i = 0; i < all.length; i++) {
    nameOf(all[i]!)
    if (i % 300 === 299) await pause()
  }
}

function nameOf(name: string): Name {
  let forms = names.get(name)
  if (!forms) names.set(name, (forms = formsOf(name)))
  return forms
}

function formsOf(name: string): Name {
  const text = name.toLowerCase()
  const syllables = placeSyllables(name)
  const dot = syllables.indexOf('·')
  // of prefecture·seat and country·city people type either half
  const parts = dot < 0 ? [syllables] : [syllables, syllables.slice(0, dot), syllables.slice(dot + 1)]
  return {
    text,
    plain: plain(text),
    // the usual readings, and the name that the English page shows: 长沙 is found as zhangsha and as changsha
    pinyin: [pyOf(name), plain(ppPyCap(name).toLowerCase()), ...parts.map(part => plain(part.join('')))],
    initials: parts.map(part => plain(part.map(reading => reading.charAt(0)).join(''))),
  }
}

function plain(text: string): string {
  return text.replace(/[\s'’·]/g, '')
}

/** A pattern for a text in either script. */
function inBothScripts(text: string): string {
  return Array.from(text, char => {
    const others = simplified.get(char)
    return others ? `[${char}${others}]` : char.replace(/[\\^$.*+?()[\]{}|]/, '\\$&')
  }).join('')
}

function find(query: string): SearchHit[] {
  const compact = plain(query)
  const core = compact.replace(SUFFIX, '') || compact
  const latin = /^[a-zü]{2,}$/.test(compact)
  const whole = new RegExp(`^(${inBothScripts(compact)}|${inBothScripts(core)})$`)
  const part = new RegExp(inBothScripts(query))
  const exactly = ({ plain, pinyin }: Name) => whole.test(plain) || (latin && pinyin.includes(compact))
  const partly = ({ text, pinyin }: Name) =>
    part.test(text) || (latin && pinyin.some(reading => reading.startsWith(compact)))

  const cities: City[] = []
  const byInitials: City[] = []
  for (const [region, rows] of REGIONS) {
    if (region === UNKNOWN_REGION || region === DEVICE_REGION) continue
    const wholeRegion = !isAbroad(region) && exactly(nameOf(region))
    for (const row of rows) {
      const name = nameOf(row[0])
      const english = (row[5] ?? '').toLowerCase()
      const exact = wholeRegion || exactly(name) || (english !== '' && whole.test(plain(english.split(',')[0]!)))
      if (exact || partly(name) || english.includes(query)) cities.push({ region, row, exact })
      else if (latin && name.initials.includes(compact)) byInitials.push({ region, row, exact })
    }
  }
  const found = [...cities, ...byInitials].slice(0, MOST)

  const hits: SearchHit[] = []
  const listed = new Set<District>()
  for (const { region, row, exact } of found) {
    const [city, , , , , english] = row
    hits.push(english ? { r: region, c: city, en: english } : { r: region, c: city })
    if (isAbroad(region) || !(exact || found.length <= 3)) continue
    for (const district of ppDistList(region, city)) {
      hits.push({ ...districtHit(region, city, district), sub: true })
      listed.add(district)
    }
  }
  const most = hits.length + MOST
  for (const [key, districts] of DISTRICTS) {
    const [region, city] = key.split('|') as [string, string]
    for (const district of districts) {
      if (hits.length === most) return hits
      if (!listed.has(district) && partly(nameOf(district[0]))) hits.push(districtHit(region, city, district))
    }
  }
  return hits
}

interface City {
  region: string
  row: RegionEntry
  exact: boolean
}

function isAbroad(region: string): boolean {
  return region.includes('海外')
}

function districtHit(region: string, city: string, district: District): SearchHit {
  return { r: region, c: city, d: district[0], dv: ppDistVal(district) }
}
