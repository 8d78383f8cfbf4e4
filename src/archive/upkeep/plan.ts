/**
 * What two changed rules of casting mean for a saved chart. A chart follows the rules by itself; what was stored with it
 * under the old ones does not: texts for the cloud's lists, and southern month pillars that the user has entered. Each plan
 * is worked out from a record alone and changes nothing.
 */
import { isRecord } from '../../base/storage.ts'
import { hms, ymd } from '../../calendar/date_text.ts'
import { BRANCHES, branchIndex, mod, nayin, pillarAt, pillarIndex, STEMS, stemIndex } from '../../calendar/ganzhi.ts'
import { ppCoreOf, ppTstIsGz } from '../../engine/birth_chart.ts'
import type { CoreChart } from '../../engine/core_types.ts'
import { ppFiveHu, xunKong } from '../../engine/cycle.ts'
import { diShi, QN_WX, shiShen, type Wx, wxOf } from '../../engine/elements.ts'
import { inputOf } from '../../engine/record_input.ts'
import type { ChartRecord } from '../record.ts'
import { enteredPillars, ppCloudExtra } from '../summary.ts'

/** The day pillar changes at 23:00, no longer at midnight. */
export const QW_FIX_RULE = 'zi23-v1'
/** A southern month pillar keeps its northern stem; it used to move by six places of the cycle, stem and all. */
export const QW_FIX_RULE_S = 'south-keepgan-v1'
export type FixRule = typeof QW_FIX_RULE | typeof QW_FIX_RULE_S

/** The texts that the cloud shows of a chart, as far as its record holds them. */
type Texts = Partial<Record<'bazi' | 'sx' | 'born', string>>

export interface FixPillarSummary {
  gz: string[]
  bazi: string
  /** The day stem and its element. */
  dm: string
  dmWx: string
  /** How often each element occurs. */
  wx: Record<Wx, number>
  /** The ten gods of the stems of year, month and hour. */
  ss: string[]
  /** The growth stage of the day stem in each branch, and in that of the day. */
  xy: string[]
  zz: string
  /** The void branches and the nayin of the day pillar. */
  kong: string
  ny: string
  stored?: Texts
  /** The entered stems. */
  gan?: string[]
}

/** What a rule has changed in a record, so that it can be taken back. */
export interface FixLogEntry {
  rule: FixRule
  /** In UTC, as an ISO text. */
  at: string
  by: string
  why: string
  /** The face from which the pillars of day and hour were read. */
  tst?: string
  before: FixPillarSummary
  after: FixPillarSummary
  restoredAt?: string
}

export interface FixPlan {
  act: 'fix' | 'none' | 'skip' | 'fail'
  why: string
  /** The face shows 23:00 or later. */
  h23?: boolean
  /** The stored pillars are those of another rule. */
  stale?: boolean
  /** Somebody should look at it. */
  review?: boolean
  tst?: string
  kind?: 'date' | 'pillars'
  /** The chart's pillars as they are. */
  now?: string
  before?: FixPillarSummary
  after?: FixPillarSummary
  /** The texts as they should be. */
  extra?: Texts
  gan?: string[]
  zhi?: string[]
}

/** A pillar moved by so many places of the cycle; any other text stays. */
function qwFixShift(pillar: string, by: number): string {
  const index = pillarIndex(pillar)
  return index < 0 ? pillar : pillarAt(index + by)
}

function qwFixSum(pillars: readonly string[]): FixPillarSummary {
  const [year = '', month = '', day = '', hour = ''] = pillars
  const stem = day.charAt(0)
  const stages = pillars.map(pillar => diShi(stem, pillar.charAt(1)))
  const elements = Array.from(pillars.join(''), wxOf)
  const wx = Object.fromEntries(QN_WX.map(name => [name, elements.filter(element => element === name).length]))
  return {
    gz: [...pillars],
    bazi: pillars.join(' '),
    dm: stem,
    dmWx: wxOf(stem) ?? '',
    wx: wx as Record<Wx, number>,
    ss: [year, month, hour].map(pillar => shiShen(stem, pillar.charAt(0))),
    xy: stages,
    zz: stages[2] ?? '',
    kong: xunKong(stem, day.charAt(1)),
    ny: nayin(day),
  }
}

function storedTexts({ bazi, sx, born }: ChartRecord): Texts | undefined {
  const texts = Object.entries({ bazi, sx, born }).filter(([, text]) => typeof text === 'string')
  return texts.length ? Object.fromEntries(texts) : undefined
}

function newTexts(record: ChartRecord): Texts {
  const { bazi = '', sx = '', born = '' } = ppCloudExtra(record) as Texts
  return { bazi, sx, born }
}

/** No correction from the clock to the Sun takes a birth within these hours to 23:00. */
const FAR = { from: 4, to: 18 }

/** What the 23:00 rule means for a record. */
export function qwFixPlan(record: ChartRecord): FixPlan {
  try {
    if (!isRecord(record)) return { act: 'fail', why: 'bad_record' }
    if (record.cal === 'ganzhi') return { act: 'skip', why: 'pillars_only' }
    const stored = storedTexts(record)
    const input = inputOf(record)
    const hour = Number(input.h)
    if (!stored && !ppTstIsGz(input) && hour >= FAR.from && hour <= FAR.to) return { act: 'none', why: '', h23: false }
    const core = ppCoreOf(input)
    if (!core) return { act: 'fail', why: 'bad_input' }
    if (core.legacy) return { act: 'skip', why: 'legacy' }
    const h23 = core.tst.h >= 23
    const face = { h23, tst: faceText(core) }
    if (isEntered(record)) {
      const differs = enteredPillars(record).slice(0, 4).join(' ') !== core.gz.join(' ')
      return { act: 'skip', why: 'user_pillars', ...face, ...(h23 && differs && { review: true }) }
    }
    if (!h23 && !stored) return { act: 'none', why: '', ...face, stale: false }
    const extra = newTexts(record)
    const stale = stored?.bazi !== undefined && extra.bazi !== '' && stored.bazi !== extra.bazi
    const old = core.gz.map((pillar, i) => (i === 2 && h23 ? qwFixShift(pillar, -1) : pillar))
    const why = [h23 && 'h23', stale && 'stale'].filter(Boolean).join(',')
    const before = { ...qwFixSum(old), ...(stored && { stored }) }
    const after = { ...qwFixSum(core.gz), stored: extra }
    return { act: why ? 'fix' : 'none', why, ...face, stale, before, after, extra }
  } catch (error) {
    return { act: 'fail', why: `error: ${String((error as Error)?.message ?? error).slice(0, 80)}` }
  }
}

function faceText({ tst }: CoreChart): string {
  return `${ymd(tst)} ${hms(tst)}`
}

/** Whether a record holds four pillars that the user has entered. */
const isEntered = ({ cal, src, gan, zhi }: ChartRecord) =>
  (cal === 'ganzhi' || src === 'ganzhi') && (gan?.length ?? 0) >= 4 && (zhi?.length ?? 0) >= 4

/** How a southern month pillar is written: by the new rule, by the old one, or by neither. */
export function qwFixSouthWriting(stems: readonly string[], branches: readonly string[]): 'new' | 'old' | null {
  const year = stemIndex(stems[0] ?? '')
  const stem = stemIndex(stems[1] ?? '')
  const branch = branchIndex(branches[1] ?? '')
  if (year < 0 || stem < 0 || branch < 0 || stem % 2 !== branch % 2) return null
  const northern = STEMS.indexOf(ppFiveHu(year, BRANCHES[(branch + 6) % 12]!))
  if (stem === northern) return 'new'
  return mod(stem - 6, 10) === northern ? 'old' : null
}

/** What the southern rule means for a record. */
export function qwFixPlanSouth(record: ChartRecord): FixPlan {
  try {
    if (!isRecord(record)) return { act: 'fail', why: 'bad_record' }
    const south = record.south === true || String(record.place ?? '').split('|')[3] === '1'
    if (!south) return { act: 'none', why: 'north' }
    if (record.cal === 'ganzhi' || isEntered(record)) return enteredPlan(record)
    const stored = storedTexts(record)
    if (stored?.bazi === undefined) return { act: 'none', why: 'no_stored' }
    const core = ppCoreOf(inputOf(record))
    if (!core) return { act: 'fail', why: 'bad_input' }
    const oldMonth = qwFixShift(core.gzNorth[1], 6)
    if (stored.bazi.split(' ')[1] !== oldMonth) return { act: 'none', why: record.sr ? 'done' : 'stored_ok' }
    const extra = newTexts(record)
    const before = { ...qwFixSum(core.gz.map((pillar, i) => (i === 1 ? oldMonth : pillar))), stored }
    const after = { ...qwFixSum(core.gz), stored: extra }
    return { act: 'fix', why: 'south', kind: 'date', stale: true, before, after, extra }
  } catch (error) {
    return { act: 'fail', why: `error: ${String((error as Error)?.message ?? error).slice(0, 80)}` }
  }
}

function enteredPlan(record: ChartRecord): FixPlan {
  if (!isEntered(record)) return { act: 'fail', why: 'bad_pillars' }
  const [stems, branches] = [record.gan!.slice(0, 4), record.zhi!.slice(0, 4)]
  const writing = qwFixSouthWriting(stems, branches)
  if (writing === 'new') return { act: 'none', why: 'pillars_new' }
  if (!writing) return { act: 'skip', why: 'pillars_unknown', review: true }
  const gan = stems.map((stem, i) => (i === 1 ? STEMS[mod(stemIndex(stem) - 6, 10)]! : stem))
  const pillars = enteredPillars({ gan, zhi: branches })
  const bazi = pillars.join(' ')
  if (record.cal !== 'ganzhi') {
    const now = ppCoreOf(inputOf(record))?.gz.join(' ') ?? ''
    if (now !== bazi) return { act: 'skip', why: 'reverse_mismatch', review: true, now }
  }
  const stored = storedTexts(record)
  const before = { ...qwFixSum(enteredPillars({ gan: stems, zhi: branches })), ...(stored && { stored }), gan: stems }
  const after = { ...qwFixSum(pillars), stored: { bazi }, gan }
  const why = record.cal === 'ganzhi' ? 'pillars_old' : 'reverse_old'
  return { act: 'fix', why, kind: 'pillars', before, after, extra: { bazi }, gan, zhi: branches }
}

/** A record's log entry of a rule. */
export function qwFixLogOf({ fixLog }: ChartRecord, rule: FixRule): FixLogEntry | undefined {
  const entries = Array.isArray(fixLog) ? fixLog : []
  return entries.find((entry): entry is FixLogEntry => isRecord(entry) && entry.rule === rule)
}

/** A log with one entry for each rule, the newest last. */
export function qwFixLogMerge(log: unknown, entry: FixLogEntry): unknown[] {
  const others = Array.isArray(log) ? log.filter(old => isRecord(old) && old.rule !== entry.rule) : []
  return [...others, entry]
}

/** The record as a plan wants it, with what it was before in its log. Its version stays: nobody has edited it. */
export function qwFixApply(record: ChartRecord, rule: FixRule, plan: FixPlan, at: string): ChartRecord {
  const earlier = qwFixLogOf(record, rule)
  const { why, tst, after, gan, zhi } = plan
  const before = earlier?.before ?? plan.before!
  const entry: FixLogEntry = { rule, at, by: 'app', why, ...(tst && { tst }), before, after: after! }
  const fixed = { ...withTexts(record, plan.extra), fixLog: qwFixLogMerge(record.fixLog, entry) }
  if (gan && zhi) {
    fixed.gan = [...gan, ...record.gan!.slice(4)]
    fixed.zhi = [...zhi, ...record.zhi!.slice(4)]
  }
  return rule === QW_FIX_RULE ? { ...fixed, rv: rule } : { ...fixed, sr: rule }
}

/** A record with new texts where it holds any. */
export function withTexts(record: ChartRecord, texts: Texts = {}): ChartRecord {
  const held = Object.entries(texts).filter(([key]) => typeof record[key as keyof Texts] === 'string')
  return { ...record, ...Object.fromEntries(held) }
}
