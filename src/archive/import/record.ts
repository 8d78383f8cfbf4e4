/** From the texts of one row to a chart record, with all that may be wrong about it. */
import { cut, two } from '../../base/text.ts'
import { cnMonth, cnNum, cnYear, findDate } from './dates.ts'
import type { Field } from './fields.ts'
import { type ImportIssue, type IssueLevel, issue } from './issues.ts'
import { BRANCHES, type Pillars, parsePillars, STEMS, southWriting } from './pillars.ts'
import { attempt, cleanCell, type Fold, foldOf, halfWidth, LUNAR, SOLAR, t2s, textOf } from './texts.ts'
import { hourName, parseTime, type TimeReading } from './times.ts'

/** The texts of a row by what they are. */
export type FieldSet = Partial<Record<Field, string>>

export interface FoundPlace {
  prov: string
  place: string
  dist: string
}

/** What the app knows and an import needs. Whatever is missing or fails counts as no answer. */
export interface ImportDeps {
  /** The time of the import in ms. */
  now?: number
  relList?(): readonly { v: string; en: string }[]
  t2s?: Fold
  lunarOk?(y: number, m: number, d: number, leap: boolean): boolean
  findPlace?(text: string): FoundPlace | null | undefined
  /** The four pillars of a dated record. */
  pillarsAt?(record: ImportedRecord): readonly string[] | null | undefined
  /** Whether the solar date of a record lies in a lunar leap month. */
  leapAt?(record: ImportedRecord): boolean | null | undefined
}

export interface ImportedRecord {
  name: string
  gender: 0 | 1
  cal: 'solar' | 'lunar' | 'ganzhi'
  y?: number
  m?: number
  d?: number
  h?: number
  mi?: number
  leap?: boolean
  prov?: string
  place?: string
  dist?: string
  dst?: boolean
  hu?: true
  gan?: string[]
  zhi?: string[]
  fav?: boolean
  rel?: string
  rels?: string[]
  notes?: { v: 1; at: number; ren: object; events: unknown[]; jian: { summary: string } }
}

export interface RowOutcome {
  /** Missing when the row cannot be imported or is an example. */
  rec?: ImportedRecord
  issues: ImportIssue[]
  lv: 'ok' | IssueLevel
}

export const NAME_UNITS = 50
const NOTE_UNITS = 2000
/** Longer texts hold no tags. */
const REL_UNITS = 500

export function parseGender(value: unknown): 0 | 1 | undefined {
  const text = textOf(value).trim().toLowerCase()
  if (/女|坤|female|woman|^[fw0]$/.test(text)) return 0
  return /男|乾|male|^(?:man|[m1])$/.test(text) ? 1 : undefined
}

export function parseCal(value: unknown): 'lunar' | 'ganzhi' | 'solar' | '' {
  const text = textOf(value).trim().toLowerCase()
  if (LUNAR.test(text) || /^[农阴]$/.test(text)) return 'lunar'
  if (/干支|四柱|八字|ganzhi|pillar|bazi/.test(text)) return 'ganzhi'
  return SOLAR.test(text) || /^[公阳]$/.test(text) ? 'solar' : ''
}

/** Whether a cell says yes. */
export function parseFlag(value: unknown): boolean {
  if (!value) return false
  const text = textOf(value).trim().toLowerCase()
  return /^(?:[是有★☆✓√✔yt1x]|yes|true|on|leap|star|starred|闰.*)$/.test(text)
}

/** The tags of a list that a text names, each once; other words are passed over. */
export function relSplit(value: unknown, tags: readonly { v: string; en: string }[]): string[] {
  if (!value) return []
  const found = cut(textOf(value), REL_UNITS)
    .split(/[、,，;；/|]/)
    .map(piece => piece.replace(/^[\s["'“「]+/, '').replace(/[\s\]"'”」]+$/, ''))
    .filter(Boolean)
    .map(piece => tags.find(({ v, en }) => v === piece || v === t2s(piece) || sameWord(en, piece))?.v)
  return Array.from(new Set(found.filter((tag): tag is string => tag !== undefined)))
}

const sameWord = (a: string, b: string) => textOf(a).toLowerCase() === b.toLowerCase()

/** `own`: the row comes from the app's own sheet. */
export function buildRec(
  fields: FieldSet,
  deps: ImportDeps = {},
  opts: { now?: number; own?: boolean } = {},
): RowOutcome {
  const issues: ImportIssue[] = []
  const rec = build(fields, deps, opts, (...about) => {
    issues.push(issue(...about))
  })
  const lv = (['err', 'skip', 'warn'] as const).find(level => issues.some(({ lv }) => lv === level)) ?? 'ok'
  return rec && lv !== 'err' && lv !== 'skip' ? { rec, issues, lv } : { issues, lv }
}

type Report = (...about: Parameters<typeof issue>) => void

function build(
  fields: FieldSet,
  deps: ImportDeps,
  opts: { now?: number; own?: boolean },
  report: Report,
): ImportedRecord | undefined {
  const fold = foldOf(deps)
  const get = (field: Field) => (fields[field] == null ? '' : String(fields[field]).trim())
  const folded = (field: Field) => fold(get(field))

  const called = cleanCell(get('name'))
  // 陈雨（女）
  const [, nameAlone = called, inName] = (!get('gender') && /^(.+?)[\s,，、(（]+([男女])[)）]?$/.exec(called)) || []
  const name = cut(nameAlone, NAME_UNITS)
  if (/^(?:示例|範例|范例|example|sample)/i.test(name)) return void report('example')
  // a column headed 是否农历 answers yes or no
  const cal = parseCal(folded('cal')) || (parseFlag(folded('ldate')) ? 'lunar' : '')
  const date = birthDate(get, fold, cal)
  const written = get('pillars') || [get('py'), get('pm'), get('pd'), get('ph')].join(' ')
  const pillars = parsePillars(written)

  const gender = parseGender(folded('gender') || inName)
  if (gender === undefined) report('gender_default')
  const place = birthPlace(get, deps, report)
  const tags = relSplit(
    get('rel'),
    attempt(() => deps.relList?.() ?? [], []),
  )
  const summary = get('notes').replace(/^'(?=[=+\-@])/, '')
  const marked = (rec: ImportedRecord) => {
    rec.fav = parseFlag(folded('fav'))
    rec.rel = tags[0] ?? ''
    if (tags.length > 1) rec.rels = tags
    if (summary) {
      rec.notes = { v: 1, at: opts.now ?? 0, ren: {}, events: [], jian: { summary: cut(summary, NOTE_UNITS) } }
    }
    return rec
  }

  if (!date) {
    const own = opts.own === true && cal === 'ganzhi'
    if (!pillars) return void report('no_date', get('date') ? { v: get('date') } : {})
    const kept = keptPillars(pillars, place?.place.split('|')[3] === '1', own, report)
    return kept && marked({ name, gender: gender ?? 1, cal: 'ganzhi', ...kept, ...place })
  }

  const { y, m, d } = date
  const lunar = date.cal === 'lunar'
  let leap = date.leap || parseFlag(folded('leap'))
  if (!(y >= 1800 && y <= 2100)) return void report('year_range')
  if (!(m >= 1 && m <= 12 && d >= 1 && d <= (lunar ? 30 : monthLength(y, m)))) {
    return void report('date_bad', {}, [y, m, d].map(part => (Number.isNaN(part) ? '?' : part)).join('-'))
  }
  if (leap && !lunar) {
    leap = false
    report('leap_ignored')
  }
  const { lunarOk } = deps
  if (lunar && lunarOk && !attempt(() => lunarOk(y, m, d, leap), false)) {
    return void report('lunar_bad', {}, `${y}年${leap ? '闰' : ''}${m}月${d}日`)
  }
  if (date.amb) report('date_amb')

  const time = parseFlag(folded('unk')) ? { unknown: true as const } : birthTime(get, fold, date)
  if (time && 'bad' in time) return void report('time_bad')
  const known = time && 'h' in time ? time : undefined
  if (!time) report('time_default')
  else if (!known) report('time_unknown')
  else if (known.zhi) {
    const { h, zhi, early } = known
    const hour = `${early ? 'Early ' : ''}${hourName(zhi)} hour, set to ${two(h)}`
    report('shichen', {}, `${early ? '早子' : zhi}时，按 ${h} `, hour)
  }

  // one by one: to join objects takes longer than all else that is done for a row
  const rec = marked({
    name,
    gender: gender ?? 1,
    cal: date.cal,
    y,
    m,
    d,
    h: known?.h ?? 12,
    mi: known?.mi ?? 0,
    leap,
    prov: place?.prov ?? '',
    place: place?.place ?? '',
    dist: place?.dist ?? '',
    dst: parseFlag(folded('dst')),
  })
  if (time && !known) rec.hu = true
  check(rec, pillars, known ? 4 : 3, get('lleap') && folded('lleap'), deps, report)
  return rec
}

interface BirthDate {
  y: number
  m: number
  d: number
  cal: 'solar' | 'lunar'
  leap: boolean
  amb: boolean
  /** What else stands with the date: the time of day, perhaps. */
  rest: string
  /** It stood where the time belongs. */
  inTime?: boolean
}

type Get = (field: Field) => string

function birthDate(get: Get, fold: Fold, given: ReturnType<typeof parseCal>): BirthDate | undefined {
  const calendar = (lunar: boolean) => (given === 'solar' || given === 'lunar' ? given : lunar ? 'lunar' : 'solar')
  // what a cell says of itself holds over its header
  const solar = findDate(get('sdate'), fold)
  if (solar) return { ...solar, cal: solar.named || 'solar' }
  const lunar = findDate(get('ldate'), fold)
  if (lunar) return { ...lunar, cal: lunar.named || 'lunar' }
  const date = findDate(get('date'), fold) ?? findDate(get('y'), fold)
  if (date) return { ...date, cal: date.named || calendar(date.lunar) }
  const [year, month, day] = [get('y'), get('m'), get('d')].map(text => halfWidth(fold(text)).trim())
  if (year && month && day) {
    const m = month.replace(/月$/, '').replace(/^闰/, '')
    const d = day.replace(/[日号]$/, '')
    const numbers = { y: cnYear(year.replace(/年$/, '').trim()), m: cnMonth(m), d: cnNum(d) }
    const isLunar = !/^\d+$/.test(m + d)
    return { ...numbers, cal: calendar(isLunar), leap: month.includes('闰'), amb: false, rest: '' }
  }
  const other = findDate(get('time'), fold)
  return other && { ...other, cal: other.named || calendar(other.lunar), inTime: true }
}

/** A time that stands with the date in the other calendar, or alone below 公历出生时间. */
function besideDate(get: Get, fold: Fold): TimeReading | undefined {
  for (const field of ['sdate', 'ldate', 'date'] as const) {
    const time = parseTime(findDate(get(field), fold)?.rest ?? get(field), fold)
    if (time) return time
  }
  return undefined
}

function birthTime(get: Get, fold: Fold, date: BirthDate): TimeReading | undefined {
  // a time of another year tells when the row was written; sheets put mere times into 1899 or 1900
  const day = findDate(get('time'), fold)
  const isOther = date.inTime || (day && day.y > 1900 && Math.abs(day.y - date.y) > 1)
  const time = (!isOther && parseTime(get('time'), fold)) || parseTime(date.rest, fold) || besideDate(get, fold)
  if (time) return time
  const hour = parseTime(get('h'), fold)
  const minute = halfWidth(get('mi'))
  if (!hour || !('h' in hour) || hour.zhi || !minute) return hour
  const mi = Number.parseInt(minute, 10)
  return mi >= 0 && mi <= 59 ? { ...hour, mi } : { bad: true }
}

function birthPlace(get: Get, { findPlace }: ImportDeps, report: Report): FoundPlace | undefined {
  const text = [get('prov'), get('city'), get('place'), get('dist')].filter(Boolean).join(' ')
  if (!text || /^(?:未知地?|不详|unknown|[-–—\s]+)$/i.test(text) || /^未知地?[\s(（]/.test(text)) return undefined
  const found = attempt(() => findPlace?.(text), undefined)
  if (!found) return void report('place_unknown', { v: text })
  const { prov, place, dist } = found
  return { prov, place, dist }
}

/** What is stored of a chart without a date. A southern one has the northern month's stem and the opposite branch. */
function keptPillars(
  pillars: Pillars,
  south: boolean,
  own: boolean,
  report: Report,
): Pick<ImportedRecord, 'gan' | 'zhi'> | undefined {
  const { ok, okx } = pillars
  const gan = [...pillars.gan]
  const zhi = [...pillars.zhi]
  const month = () => `${gan[1]}${zhi[1]}`
  const before = month()
  const writing = okx && south ? southWriting(pillars) : ''
  if (writing && (own || !ok)) {
    if (writing === 'old') {
      gan[1] = STEMS.charAt((STEMS.indexOf(gan[1]!) + 4) % 10)
      report('south_old', { v: `${before} → ${month()}` })
    } else if (!own) {
      report('south_kept')
    }
  } else if (!ok) {
    return void report('pillars_bad')
  } else if (south && own) {
    report('south_review')
  } else if (south) {
    zhi[1] = BRANCHES.charAt((BRANCHES.indexOf(zhi[1]!) + 6) % 12)
    report('south_month', { v: `${before} → ${month()}` })
  }
  return { gan, zhi }
}

/** Compares the chart with the pillars and the leap month that the row itself names. */
function check(
  rec: ImportedRecord,
  pillars: Pillars | undefined,
  known: 3 | 4,
  leap: string,
  { pillarsAt, leapAt }: ImportDeps,
  report: Report,
): void {
  const computed = pillars && attempt(() => pillarsAt?.(rec), null)
  if (pillars && computed && computed.length >= 4) {
    const given = pillars.gan.map((stem, i) => stem + pillars.zhi[i]!)
    if (given.slice(0, known).some((pillar, i) => pillar !== computed[i])) {
      report('pillars_mis', { v: given.join(' '), sys: computed.slice(0, 4).join(' ') })
    }
  }
  if (!leap || rec.cal !== 'solar') return
  const isLeap = attempt(() => leapAt?.(rec), null)
  if (typeof isLeap === 'boolean' && isLeap !== parseFlag(leap)) report('leap_mis')
}

/** The days of a Gregorian month. */
function monthLength(y: number, m: number): number {
  return new Date(Date.UTC(y, m, 0)).getUTCDate()
}
