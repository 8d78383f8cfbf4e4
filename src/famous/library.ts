/** The library as one: who is in it, where they were born, and their charts. */
import { local } from '../base/storage.ts'
import { ppCoreOf } from '../engine/birth_chart.ts'
import type { ChartInput, PlaceToken } from '../engine/chart_input.ts'
import { inScript, qnEn } from '../i18n/lang.ts'
import { FAMOUS, type FamousEntry } from './people.ts'
import { FAMOUS_X } from './server_people.ts'

export function _famousP(id: string): FamousEntry | null {
  if (id.startsWith('fb:')) return FAMOUS_X.find(({ _id }) => _id === id.slice(3)) ?? null
  return FAMOUS[Number(/^fm(\d+)$/.exec(id)?.[1])] ?? null
}

export interface Listed {
  id: string
  person: FamousEntry
}

/** Everybody once: whom the service describes, it describes in place of the app. */
export function everybody(): Listed[] {
  const sent = FAMOUS_X.map(person => ({ id: `fb:${person._id}`, person }))
  const names = new Set<string>()
  return [...sent, ...FAMOUS.map((person, i) => ({ id: `fm${i}`, person }))].filter(
    ({ person: { name } }) => name && !names.has(name) && names.add(name),
  )
}

/** Categories on English pages. */
export const CAT_EN: Readonly<Record<string, string>> = {
  中国近现代政商: 'Modern China · Politics & Business',
  国际政治领袖: 'World Political Leaders',
  科学家发明家: 'Scientists & Inventors',
  商业科技: 'Business & Technology',
  文艺思想: 'Arts, Literature & Thought',
  影视音乐体育: 'Film, Music & Sports',
  其他: 'Other',
}

/** The name as the page writes it: the English one on English pages, where there is one. */
export function nameOf({ name, name_en }: FamousEntry): string {
  return (qnEn() && name_en) || inScript(name)
}

// ---- Birthplaces ----

const BUILT_IN = new Map(FAMOUS.map(person => [person.name, person]))

/** Who was born in the south, by name, and the service's list that was asked. */
let southern = new Map<string, boolean>()
let askedOf: readonly FamousEntry[] | undefined

/** Whether somebody was born in the southern hemisphere. What the service says of a name holds for the built-in person too. */
export function famousSouth(person: FamousEntry | null): boolean {
  return (person && saidSouth(person)) ?? false
}

/** Undefined where nobody has said it of them. */
function saidSouth(person: FamousEntry): boolean | undefined {
  if (askedOf !== FAMOUS_X) {
    askedOf = FAMOUS_X
    const known = [...FAMOUS, ...FAMOUS_X].filter(({ south }) => south !== undefined)
    southern = new Map(known.map(({ name, south }) => [name, south!]))
  }
  return (person._id ? person.south : undefined) ?? southern.get(person.name)
}

/** Whether a place can be cast for. */
function famousPlOk(token: PlaceToken): boolean {
  const [, degrees, hours] = token.split('|')
  if (!degrees || !hours) return false
  const [lng, off] = [Number(degrees), Number(hours)]
  return Math.abs(lng) <= 180 && off >= -12 && off <= 14
}

export interface Birthplace {
  /** Empty when unknown or damaged. */
  pl: PlaceToken
  dst: boolean
  miss: boolean
  badPl?: true
}

/** Where somebody was born; the service's people may borrow that from the built-in person of their name. */
export function famousPlOf(person: FamousEntry | null): Birthplace {
  if (!person) return { pl: '', dst: false, miss: true }
  const { pl: token = '', dst = false } = person.pl ? person : (BUILT_IN.get(person.name) ?? { dst: person.dst })
  if (!token) return { pl: '', dst, miss: true }
  if (!famousPlOk(token)) return { pl: '', dst, miss: true, badPl: true }
  const fields = token.split('|')
  const south = saidSouth(person)
  if (fields.length > 3 && south !== undefined) fields[3] = south ? '1' : '0'
  return { pl: fields.join('|'), dst, miss: false }
}

// ---- Charts ----

/** A person's chart as a record that is only looked at. */
export interface FamousRecord extends ChartInput {
  id: string
}

export function famousRec(id: string): FamousRecord | null {
  const person = _famousP(id)
  if (!person) return null
  const { pl, dst } = famousPlOf(person)
  const { y, m, d, hour, minute, gender } = person
  return {
    id,
    name: nameOf(person),
    gender: gender ? 1 : 0,
    cal: 'solar',
    y,
    m,
    d,
    h: hour < 0 ? 12 : hour,
    mi: minute || 0,
    leap: false,
    prov: '',
    place: pl,
    dst,
    rel: '名人',
    _famous: true,
    ...(famousSouth(person) && { south: true }),
  }
}

const KEY = 'qw_fam_tst'

/** Whether the library casts by true solar time, not by the clock of the birthplace as it stands. */
export function famousTstOn(): boolean {
  return local.read(KEY) === '1'
}

export function setFamousTst(on: boolean): void {
  local.write(KEY, on ? '1' : '0')
}

type Pillars = readonly string[]

/** The four pillars, in the library's way of casting; null for a date that never was. */
export function famousGz(person: FamousEntry): Pillars | null {
  return famousTstOn() ? famousGzTst(person) : famousGzClk(person)
}

export function famousGzTst(person: FamousEntry): Pillars | null {
  const { pl, dst } = famousPlOf(person)
  return pillarsOf(person, { place: pl, dst, tst: true, ...(!pl && famousSouth(person) && { south: true }) })
}

export function famousGzClk(person: FamousEntry): Pillars | null {
  return pillarsOf(person, famousSouth(person) ? { south: true } : {})
}

function pillarsOf({ y, m, d, hour, minute }: FamousEntry, how: ChartInput): Pillars | null {
  const core = ppCoreOf({ cal: 'solar', y, m, d, h: hour < 0 ? 12 : hour, mi: minute || 0, ...how })
  return core && [...core.gz]
}

/** The pillars of hour and day where the two ways of casting differ, as the asked one has them; null where they agree. */
export function famousTstDiff(person: FamousEntry, tst: boolean): { hour?: string; day?: string } | null {
  if (person.hour < 0) return null
  const [solar, clock] = [famousGzTst(person), famousGzClk(person)]
  if (!solar || !clock) return null
  const asked = tst ? solar : clock
  const hour = solar[3] === clock[3] ? undefined : asked[3]
  const day = solar[2] === clock[2] ? undefined : asked[2]
  return hour || day ? { hour, day } : null
}
