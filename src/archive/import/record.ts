/** From the texts of one row to a chart record, with all that may be wrong about it. */
import { cut, two } from '../../base/text.ts'
import type { BirthContext } from './birth.ts'
import type { DateHints } from './date_forms.ts'
import { type DateAt, type Day, datesIn, plainText } from './dates.ts'
import { dayAsked } from './day_asked.ts'
import type { Field } from './fields.ts'
import { type ImportIssue, type IssueLevel, issue, type Way } from './issues.ts'
import { BRANCHES, type Pillars, parsePillars, STEMS, southWriting } from './pillars.ts'
import { birthOf, calendarOf, readable, republicOf, thisYear } from './row_birth.ts'
import type { FieldSet, FoundPlace, ImportDeps, ImportedRecord } from './shapes.ts'
import { attempt, cleanCell, foldOf, t2s, textOf } from './texts.ts'
import { doubleHour, type Time } from './time_forms.ts'
import { hourName, type TimeReading } from './times.ts'
import { familyGender, sexOfCard } from './who.ts'
import { monthLength, parseFlag, parseGender } from './words.ts'

export interface RowOutcome {
  /** Missing when the row cannot be imported or is an example. */
  rec?: ImportedRecord
  issues: ImportIssue[]
  lv: 'ok' | IssueLevel
  /** Words of its tag columns that are no tags here, as they stand in the notes: 标签：VIP. */
  noted?: string[]
}

export const NAME_UNITS = 50
/** The longest remark that notes take. */
export const NOTE_UNITS = 2000
/** Longer texts hold no tags. */
const REL_UNITS = 500

type Tags = readonly { v: string; en: string }[]

const piecesOf = (value: unknown) =>
  cut(textOf(value), REL_UNITS)
    .split(/[、,，;；/|]/)
    .map(piece => piece.replace(/^[\s["'“「]+/, '').replace(/[\s\]"'”」]+$/, ''))
    .filter(Boolean)
const tagOf = (piece: string, tags: Tags) =>
  tags.find(({ v, en }) => v === piece || v === t2s(piece) || sameWord(en, piece))?.v

/** The tags of a list that a text names, each once; other words are passed over. */
export function relSplit(value: unknown, tags: Tags): string[] {
  const found = piecesOf(value).map(piece => tagOf(piece, tags))
  return Array.from(new Set(found.filter((tag): tag is string => tag !== undefined)))
}

/** The other words of such columns, each column in a line. */
function notedOf(tagged: FieldSet['tagged'], tags: Tags): string[] {
  return (tagged ?? []).flatMap(([header, cell]) => {
    const words = piecesOf(cell).filter(piece => !tagOf(piece, tags) && !/^[-–—.\s]+$/.test(piece))
    const isHan = /[\u3400-\u9fff]/.test(header)
    return words.length ? header + (isHan ? `：${words.join('、')}` : `: ${words.join(', ')}`) : []
  })
}

const sameWord = (a: string, b: string) => textOf(a).toLowerCase() === b.toLowerCase()

export interface RowOptions extends DateHints {
  now?: number
  /** The row comes from the app's own sheet. */
  own?: boolean
  /** Its headers are in traditional script. */
  traditional?: boolean
}

export function buildRec(fields: FieldSet, deps: ImportDeps = {}, opts: RowOptions = {}): RowOutcome {
  const issues: ImportIssue[] = []
  const noted = notedOf(fields.tagged, tagsOf(deps))
  const rec = build(fields, noted, deps, opts, (...about) => {
    issues.push(issue(...about))
  })
  const lv = (['err', 'skip', 'warn'] as const).find(level => issues.some(({ lv }) => lv === level)) ?? 'ok'
  return rec && lv !== 'err' && lv !== 'skip' ? { rec, issues, lv, ...(noted.length && { noted }) } : { issues, lv }
}

const tagsOf = (deps: ImportDeps): Tags => attempt(() => deps.relList?.() ?? [], [])

type Report = (...about: Parameters<typeof issue>) => void

function build(
  given: FieldSet,
  noted: readonly string[],
  deps: ImportDeps,
  opts: RowOptions,
  report: Report,
): ImportedRecord | undefined {
  const fold = foldOf(deps)
  // 命盘：庚申 丁亥 癸巳 辛酉 1980年11月20日
  const chart = given.date || given.sdate || given.ldate || given.y ? '' : given.pillars
  const fields = chart && datesIn(plainText(chart, fold)).dates.length ? { ...given, date: chart } : given
  const get = (field: Field) => (fields[field] == null ? '' : String(fields[field]).trim())
  const folded = (field: Field) => fold(get(field))

  // a label such as 来电 may have a whole sentence behind it
  const whole = cleanCell(get('name'))
  const called = /\d/.test(whole) ? (/^([^,，;；。\d]{2,12})[,，;；。]/.exec(whole)?.[1] ?? whole) : whole
  // 陈雨（女）, 陈雨 女
  const [, nameAlone = called, inName] =
    /^(.+?)\s*[(（]([男女][性士]?|[乾坤]造?|[FM]|female|male)[)）]$/i.exec(called) ??
    /^(.+?)[\s,，、]+([男女])$/.exec(called) ??
    []
  const name = cut(nameAlone, NAME_UNITS)
  if (!opts.own && EXAMPLE.test(name)) return void report('example')
  const cal = calendarOf(folded)
  const context: BirthContext = {
    ...{ fold, order: opts.order, year: thisYear(opts.now), solarDay: deps.solarDay },
    republic: opts.republic ?? republicOf(fields, fold, opts.traditional),
  }
  const birth = given.birth ?? birthOf(get, context, cal)
  const read = birth.date && readable(birth.date, deps)
  const calendar = folded('cal')
  // a cell that says neither
  const isUnclear = !!calendar && !cal && !/^[-–—/\s]+$/.test(calendar)
  const said =
    read && isUnclear && !read.named
      ? inEither(read)
      : read && fields.about && !read.doubt
        ? withNeighbours(read, fields.about)
        : read
  const written = get('pillars') || [get('py'), get('pm'), get('pd'), get('ph')].join(' ')
  const pillars = parsePillars(written)

  const gender = parseGender(
    folded('gender') || inName || familyGender(folded('name')) || familyGender(folded('rel')) || sexOfCard(get('date')),
  )
  if (gender === undefined) report('gender_default', { ways: [{ gender: 1 }, { gender: 0 }] })
  if (given.names) report('name_amb', { ways: given.names.map(one => ({ name: one || (given.who ?? '') })) })
  const place = birthPlace(get, deps, report)
  const date = said && inOrderOf(place, said, get('date'))
  const tags = relSplit(get('rel'), tagsOf(deps))
  const remark = get('notes').replace(/^'(?=[=+\-@])/, '')
  const summary = [remark, ...noted].filter(Boolean).join('\n')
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
    const text = get('date')
    const isDay = text !== '' && datesIn(plainText(text, fold)).days.length > 0
    if (!pillars) return void report(isDay ? 'no_year' : 'no_date', text ? { v: text } : {})
    const kept = keptPillars(pillars, place?.place.split('|')[3] === '1', own, report)
    return kept && marked({ name, gender: gender ?? given.sex ?? 1, cal: 'ganzhi', ...kept, ...place })
  }

  const { y, m, d, lunar } = date.days[0]!
  let leap = date.days[0]!.leap || parseFlag(folded('leap'))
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
  // in whichever calendar, nobody was born in a year to come
  const isToCome = opts.now !== undefined && date.days.every(day => day.y > thisYear(opts.now))
  if (isToCome) report(...dayAsked('which', date.days.slice(0, 1), get('date')))
  else if (date.doubt) report(...dayAsked(date.doubt, date.days, get('date')))

  const time = parseFlag(folded('unk'))
    ? { unknown: true as const }
    : (birth.time ?? hourIn(fields.pillars === fields.date ? pillars : undefined, date.days[0]!, deps))
  if (time && 'bad' in time) return void report('time_bad')
  const known = time && 'h' in time ? time : undefined
  if (!time) report('time_default')
  else if (!known) report('time_unknown')
  else if (known.unsure || known.also || known.turn !== undefined) {
    const ways = [known, ...(known.also ?? [])].flatMap(timeWays)
    const isFirst = ({ time }: Way, i: number) =>
      ways.findIndex(way => way.time!.h === time!.h && way.time!.mi === time!.mi) === i
    report('time_amb', { ways: [...ways.filter(isFirst), ...(known.unsure ? [{ unknown: true as const }] : [])] })
  } else if (known.zhi === '子' && !known.early && !known.late) {
    // midnight goes through this hour: its two halves have pillars of their own
    report('zi_amb', { ways: [{ time: { h: 23, mi: 0 } }, { time: { h: 0, mi: 0 } }, { unknown: true }] })
  } else if (known.zhi) {
    const { h, zhi, early } = known
    const hour = `${early ? 'Early ' : ''}${hourName(zhi)} hour, set to ${two(h)}`
    report('shichen', {}, `${early ? '早子' : zhi}时，按 ${h} `, hour)
  }

  // one by one: to join objects takes longer than all else that is done for a row
  const rec = marked({
    name,
    gender: gender ?? given.sex ?? 1,
    cal: lunar ? 'lunar' : 'solar',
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
  // an hour that nobody has named must not look like one
  if (!known) rec.hu = true
  check(rec, pillars, known ? 4 : 3, get('lleap') && folded('lleap'), deps, report)
  return rec
}

/** 庚午 辛巳 辛未 壬辰，1990年5月6日 tells the hour, too, where the other pillars are those of the day. */
export function hourIn(
  pillars: Pillars | undefined,
  { lunar, ...day }: Day,
  { pillarsAt }: ImportDeps,
): TimeReading | undefined {
  const hour = pillars?.zhi[3]
  if (!hour) return undefined
  const rec: ImportedRecord = { name: '', gender: 1, cal: lunar ? 'lunar' : 'solar', ...day, h: 12, mi: 0 }
  const computed = attempt(() => pillarsAt?.(rec), null)
  return pillars.gan.slice(0, 3).every((stem, i) => stem + pillars.zhi[i]! === computed?.[i])
    ? doubleHour(hour)
    : undefined
}

/** Whoever is three years older may have been born four calendar years before; years of animals begin in spring. */
function withNeighbours(date: DateAt, about: NonNullable<FieldSet['about']>): DateAt {
  const [day] = date.days as [Day]
  // nobody knows when 昨天 was written
  if (about === 'today') return { ...date, doubt: 'which' }
  if (about === 'sign')
    return day.lunar || day.m > 2 ? date : { ...date, days: [{ ...day, y: day.y + 1 }, day], doubt: 'year' }
  return {
    ...date,
    days: (about === 'baby' ? [0, -1] : [0, -1, 1]).map(more => ({ ...day, y: day.y + more })),
    doubt: 'year',
  }
}

/** 04/07/2004 is in April for whoever was born in Denver; elsewhere it may be in July. */
function inOrderOf(place: FoundPlace | undefined, date: DateAt, text: string): DateAt {
  if (date.doubt !== 'order' || !place?.place.startsWith('美国·')) return date
  const month = Number(/(\d{1,2})\s?[-./]\s?\d{1,2}\s?[-./]\s?\d/.exec(text)?.[1])
  const day = date.days.find(({ m }) => m === month)
  return day ? { ...date, days: [day], doubt: undefined } : date
}

/** Nobody can tell in which calendar a day is. */
function inEither(date: DateAt): DateAt {
  const [day, ...more] = date.days as [Day, ...Day[]]
  return more.length ? date : { ...date, days: [day, { ...day, lunar: !day.lunar }], doubt: 'calendar' }
}

const EXAMPLE = /^(?:示例|範例|范例|example|sample)/i

/** Half past midnight of a night may be on either side of it. */
function timeWays({ h, mi, turn }: Time): Way[] {
  return turn === undefined ? [{ time: { h, mi } }] : [{ time: { h: 0, mi: turn } }, { time: { h: 24, mi: turn } }]
}

function birthPlace(get: (field: Field) => string, { findPlace }: ImportDeps, report: Report): FoundPlace | undefined {
  const text = [get('prov'), get('city'), get('place'), get('dist')].filter(Boolean).join(' ')
  if (!text || /^(?:未知地?|不详|unknown|[-–—\s]+)$/i.test(text) || /^未知地?[\s(（]/.test(text)) return undefined
  const find = (words: string) => attempt(() => findPlace?.(words), undefined)
  // 南京(现居上海); Johannesburg. Male.
  const found = find(text) ?? find(text.replace(/\s*(?:[(（](?!.*出生[于在地]).*|[.。](?:\s.*)?)$/, ''))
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
