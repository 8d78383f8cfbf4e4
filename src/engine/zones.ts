/**
 * Time zones: how far a zone's clock stood from UTC, at an instant and at a time that somebody read off it.
 * The platform's zone database knows it but answers slowly, so its answers are kept.
 */
import { DAY_MS, type DateFace, faceMs, msFace } from '../calendar/dates.ts'

/** A zone that the platform knows. Offsets are in seconds, east of Greenwich positive. */
export interface Zone {
  offsetAt(ms: number): number
}

const zones = new Map<string, Zone | null>()

/** The zone of an IANA name, also under an older or newer name of it; null for a name that the platform lacks. */
export function zoneOf(name: string): Zone | null {
  const id = name.trim()
  if (!id) return null
  let zone = zones.get(id)
  if (zone !== undefined) return zone
  for (const candidate of [id, ...otherNames(id)]) {
    zone = openZone(candidate)
    if (zone) break
  }
  zones.set(id, zone ?? null)
  return zone ?? null
}

/** Forgets all zones. */
export function clearZones(): void {
  zones.clear()
}

/** How a wall time was read: `fold` occurred twice, `gap` was skipped by the clock. */
export type WallStatus = 'ok' | 'fold' | 'gap'

/**
 * The offset in force when the zone's clock showed `wall` (face ms). Of a time that occurred twice the first is taken,
 * or the second with `later`; a time that was skipped is read with the offset before the jump.
 */
export function offsetOfWall(zone: Zone, wall: number, later = false): { offset: number; status: WallStatus } {
  const near = [zone.offsetAt(wall - DAY_MS), zone.offsetAt(wall), zone.offsetAt(wall + DAY_MS)]
  const fits = new Set<number>()
  for (const offset of [...near, ...near.map(o => zone.offsetAt(wall - o * 1000))]) {
    if (!fits.has(offset) && zone.offsetAt(wall - offset * 1000) === offset) fits.add(offset)
  }
  if (fits.size === 0) return { offset: near[0]!, status: 'gap' }
  return { offset: (later ? Math.min : Math.max)(...fits), status: fits.size > 1 ? 'fold' : 'ok' }
}

/**
 * The offset without summer time of a wall time (face ms) that was read with `offset`: the smaller of those at New Year
 * and in July. A clock that stands ahead for years is not on summer time: its zone has a new standard time.
 */
export function standardOffset(zone: Zone, wall: number, offset: number): number {
  const { y, m } = msFace(wall)
  const half = 2 * y + (m < 7 ? 0 : 1)
  /** The offset at the beginning of a half-year. */
  const begun = (halves: number) => {
    const found = zone.offsetAt(faceMs({ y: Math.floor(halves / 2), m: halves % 2 ? 7 : 1, d: 1, h: 12, mi: 0, s: 0 }))
    // a zone that crossed the date line did not turn its clocks by a day
    return found + Math.round((offset - found) / 86_400) * 86_400
  }
  const standard = Math.min(begun(2 * y), begun(2 * y + 1))
  if (offset === standard) return standard
  const halves = Array.from({ length: 2 * LASTING }, (_, i) => i)
  const stays = halves.every(i => begun(half + 1 + i) >= offset) || halves.every(i => begun(half - i) >= offset)
  // summer time that came as in the year before, and was never taken back
  const seasons = Math.min(begun(2 * y - 2), begun(2 * y - 1)) < offset
  const usual = seasons && zone.offsetAt(wall - offset * 1000 - 364 * DAY_MS) === offset
  return stays && !usual ? offset : standard
}

/** The years after which a clock that stands ahead shows standard time. No war has put clocks ahead for as long. */
const LASTING = 5

/** Seconds rounded to whole minutes, halves away from zero. */
export function wholeMinutes(seconds: number): number {
  const minutes = Math.floor(Math.abs(seconds) / 60 + 0.5) * 60
  return seconds < 0 && minutes > 0 ? -minutes : minutes
}

/** The UTC offset of a zone at a local wall time, in whole minutes; null for an unknown zone or no date. */
export function qwTzOffsetMin(name: string, y: number, m: number, d: number, h = 0, mi = 0, fold = 0): number | null {
  const offset = wallOffset(name, y, m, d, h, mi, fold)
  return offset === null ? null : wholeMinutes(offset) / 60
}

/** A zone's hours from UTC without daylight saving, this year; undefined for an unknown zone. */
export function standardHours(name: string): number | undefined {
  const year = new Date().getFullYear()
  const [winter, summer] = [qwTzOffsetMin(name, year, 1, 1, 12), qwTzOffsetMin(name, year, 7, 1, 12)]
  return winter === null || summer === null ? undefined : Math.min(winter, summer) / 60
}

/** Whether summer time was in force at a local wall time; null for an unknown zone or no date. */
export function qwAutoDst(name: string, y: number, m: number, d: number, h = 0, mi = 0, fold = 0): boolean | null {
  const offset = wallOffset(name, y, m, d, h, mi, fold)
  const wall = faceMs({ y, m, d, h: h || 0, mi: mi || 0, s: 0 })
  return offset === null ? null : offset > standardOffset(zoneOf(name)!, wall, offset)
}

/**
 * What the clocks of a zone showed in place of a time that they skipped: 03:30 for 02:30 in the night in which they went
 * from 2 to 3. Null for a time that they did show.
 */
export function skippedTo(name: string, clock: Readonly<DateFace>): DateFace | null {
  const zone = zoneOf(name)
  const wall = faceMs(clock)
  const read = zone && offsetOfWall(zone, wall)
  if (read?.status !== 'gap') return null
  const instant = wall - read.offset * 1000
  return msFace(instant + zone!.offsetAt(instant) * 1000)
}

/** Where the platform's dates end, less some days. */
const LAST_INSTANT = 8.63e15

function wallOffset(name: string, y: number, m: number, d: number, h: number, mi: number, fold: number): number | null {
  const zone = zoneOf(name)
  const wall = faceMs({ y, m, d, h: h || 0, mi: mi || 0, s: 0 })
  return zone && Math.abs(wall) < LAST_INSTANT ? offsetOfWall(zone, wall, fold === 1).offset : null
}

/**
 * Offsets are asked for at the ends of fixed spans of time; when both ends agree, so does all between, else the change
 * is searched for. This holds because no zone has ever changed twice within three days: the shortest summer time on
 * record lasted four (Freetown, September 1939).
 */
const SPAN = 3 * DAY_MS

function openZone(id: string): Zone | null {
  let clock: Intl.DateTimeFormat
  try {
    clock = new Intl.DateTimeFormat('en-US', {
      timeZone: id,
      hour12: false,
      year: 'numeric',
      month: 'numeric',
      day: 'numeric',
      hour: 'numeric',
      minute: 'numeric',
      second: 'numeric',
    })
  } catch {
    return null
  }
  const ends = new Map<number, number>()
  const changes = new Map<number, number>()

  /** Asks the platform. */
  function ask(ms: number): number {
    const [m = 0, d = 0, y = 0, h = 0, mi = 0, s = 0] = clock.format(ms).match(/\d+/g)!.map(Number)
    // some engines print midnight as hour 24
    return Date.UTC(y, m - 1, d, h % 24, mi, s) / 1000 - Math.floor(ms / 1000)
  }

  function end(span: number): number {
    let offset = ends.get(span)
    if (offset === undefined) {
      offset = ask(span * SPAN)
      ends.set(span, offset)
    }
    return offset
  }

  /** The second at which the offset changed within a span. */
  function change(span: number, before: number): number {
    const known = changes.get(span)
    if (known !== undefined) return known
    let low = span * SPAN
    let high = low + SPAN
    while (high - low > 1000) {
      const middle = low + Math.floor((high - low) / 2000) * 1000
      if (ask(middle) === before) low = middle
      else high = middle
    }
    changes.set(span, high)
    return high
  }

  return {
    offsetAt(ms) {
      const span = Math.floor(ms / SPAN)
      const before = end(span)
      const after = end(span + 1)
      return before === after || ms < change(span, before) ? before : after
    },
  }
}

/** Names of the same zone. */
const SAME_ZONE = [
  'Asia/Kolkata=Asia/Calcutta',
  'Asia/Ho_Chi_Minh=Asia/Saigon',
  'Asia/Yangon=Asia/Rangoon',
  'Asia/Kathmandu=Asia/Katmandu',
  'Europe/Kyiv=Europe/Kiev',
  'America/Argentina/Buenos_Aires=America/Buenos_Aires',
  'America/Argentina/Cordoba=America/Cordoba',
  'America/Nuuk=America/Godthab',
  'Atlantic/Faroe=Atlantic/Faeroe',
  'Pacific/Chuuk=Pacific/Truk',
  'Pacific/Pohnpei=Pacific/Ponape',
  'Asia/Makassar=Asia/Ujung_Pandang',
  'Asia/Macau=Asia/Macao',
  'Asia/Dhaka=Asia/Dacca',
  'Asia/Thimphu=Asia/Thimbu',
  'Africa/Asmara=Africa/Asmera',
  'America/Indiana/Indianapolis=America/Indianapolis=America/Fort_Wayne',
  'Asia/Ulaanbaatar=Asia/Ulan_Bator',
  'Pacific/Kanton=Pacific/Enderbury',
  'Asia/Ashgabat=Asia/Ashkhabad',
  'Asia/Shanghai=Asia/Chongqing=Asia/Chungking=Asia/Harbin=PRC',
  'Europe/Istanbul=Asia/Istanbul=Turkey',
  'Asia/Hong_Kong=Hongkong',
  'Asia/Taipei=ROC',
  'Asia/Singapore=Singapore',
  'Asia/Tokyo=Japan',
  'Asia/Seoul=ROK',
  'Asia/Jerusalem=Asia/Tel_Aviv=Israel',
  'Pacific/Auckland=NZ',
  'Europe/London=GB',
  'America/Kentucky/Louisville=America/Louisville',
  'Pacific/Honolulu=US/Hawaii',
  'Etc/UTC=UTC=Etc/GMT=GMT',
].map(names => names.split('='))

/** The other names under which a zone is known. */
export function otherNames(id: string): string[] {
  return (SAME_ZONE.find(names => names.includes(id)) ?? []).filter(name => name !== id)
}

type WarRow = readonly [standard: number, first: number, last: number]

/**
 * Standard offsets (minutes) of years whose clocks stood ahead even in winter: there the zone database's winter time
 * still holds summer time.
 */
const WAR_TIME = new Map<string, WarRow>([
  ['Asia/Shanghai', [480, 1919, 1991]],
  ['Europe/London', [0, 1940, 1945]],
  ['Europe/Dublin', [0, 1940, 1946]],
  ['America/New_York', [-300, 1942, 1945]],
  ['America/Chicago', [-360, 1942, 1945]],
  ['America/Denver', [-420, 1942, 1945]],
  ['America/Los_Angeles', [-480, 1942, 1945]],
  ['America/Phoenix', [-420, 1942, 1944]],
  ['America/Puerto_Rico', [-240, 1942, 1945]],
  ['America/Toronto', [-300, 1940, 1945]],
  ['America/Vancouver', [-480, 1942, 1945]],
  ['America/Edmonton', [-420, 1942, 1945]],
  ['Asia/Kolkata', [330, 1941, 1945]],
  ...(
    'Berlin Paris Rome Vienna Prague Bratislava Brussels Amsterdam Luxembourg Warsaw Copenhagen Oslo Stockholm Malta ' +
    'Budapest Belgrade Zagreb Ljubljana Sarajevo'
  )
    .split(' ')
    .map((city): [string, WarRow] => [`Europe/${city}`, [60, 1940, 1942]]),
])

const WAR_NAMES = new Map([
  ['Asia/Chongqing', 'Asia/Shanghai'],
  ['Asia/Chungking', 'Asia/Shanghai'],
  ['Asia/Harbin', 'Asia/Shanghai'],
  ['PRC', 'Asia/Shanghai'],
  ['GB', 'Europe/London'],
  ['Eire', 'Europe/Dublin'],
  ['Asia/Calcutta', 'Asia/Kolkata'],
  ['US/Eastern', 'America/New_York'],
  ['US/Central', 'America/Chicago'],
  ['US/Mountain', 'America/Denver'],
  ['US/Pacific', 'America/Los_Angeles'],
])

/** The standard offset (seconds) of a zone in a year of war-time clocks; null in ordinary years. */
export function warStandard(name: string, year: number): number | null {
  const id = name.trim()
  const row = WAR_TIME.get(id) ?? WAR_TIME.get(WAR_NAMES.get(id) ?? '')
  return row && year >= row[1] && year <= row[2] ? row[0] * 60 : null
}
