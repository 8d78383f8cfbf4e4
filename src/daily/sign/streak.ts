/** The days in a row on which the sign was opened, and the seals collected on the way. */
import { asRecord, asText, local, parseJson } from '../../base/storage.ts'
import { DAY_MS } from '../../calendar/dates.ts'
import { QW_JQ_NAMES } from '../../calendar/terms.ts'
import { qwFeat, qwFeatExempt, qwFeatLive } from '../../cloud/features.ts'

export interface StreakRecord {
  /** The last day that counted, YYYY-MM-DD; empty before the first. */
  last: string
  /** Days in a row. */
  n: number
  /** Leap days held: one stands in for a missed day. */
  fz: number
}

/** When each seal was collected first: by day pillar, and by solar term. */
export interface SealAlbum {
  gz: Record<string, string>
  jq: Record<string, string>
}

const STREAK = 'qw_streak'
const SEALS = 'qw_seals'

/** Whether leap days are given and used. */
export function qwLeapOn(): boolean {
  const entry = qwFeat('leap_max')
  return qwFeatLive(entry) || qwFeatExempt(entry)
}

function streakIn(text: string | null): StreakRecord {
  const { last, n, fz } = asRecord(parseJson(text))
  const whole = (value: unknown) => Math.max(0, Math.floor(Number(value)) || 0)
  return typeof n === 'number' ? { last: asText(last), n: whole(n), fz: whole(fz) } : { last: '', n: 0, fz: 0 }
}

function albumIn(text: string | null): SealAlbum {
  const { gz, jq } = asRecord(parseJson(text))
  return { gz: { ...asRecord(gz) }, jq: { ...asRecord(jq) } } as SealAlbum
}

export const qwStreak = () => streakIn(local.read(STREAK))
export const qwSeals = () => albumIn(local.read(SEALS))

/**
 * The record once a day has counted; the same one when nothing changes: the day has counted before, or the clock has gone
 * back a day or two, on a journey or because it was put right. A last day that lies further ahead comes from a clock that
 * was wrong, and does not hold up the days to come.
 */
export function counted(record: StreakRecord, date: string, leap: boolean): StreakRecord {
  const days = (Date.parse(date) - Date.parse(record.last)) / DAY_MS
  if (days <= 0 && days >= -2) return record
  const bridged = days === 2 && leap && record.fz > 0
  const n = days === 1 || bridged ? record.n + 1 : 1
  const fz = record.fz - (bridged ? 1 : 0)
  return { last: date, n, fz: leap && fz < 1 && n % 7 === 0 ? fz + 1 : fz }
}

/** Counts a day and collects its seals; null when that could not be stored. */
export function dailyMark(date: string, pillar: string, term: string): StreakRecord | null {
  const [streak, seals] = [local.find(STREAK), local.find(SEALS)]
  if (streak === undefined || seals === undefined) return null
  const before = streakIn(streak)
  const record = counted(before, date, qwLeapOn())
  const album = albumIn(seals)
  album.gz[pillar] ??= date
  if (QW_JQ_NAMES.includes(term)) album.jq[term] ??= date
  const stored = (record === before || local.writeJson(STREAK, record)) && local.writeJson(SEALS, album)
  return stored ? record : null
}
