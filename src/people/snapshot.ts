/** The people of a match: their charts as they were when they were chosen, and their luck pillars. */
import { ppNoName } from '../archive/names.ts'
import type { ChartRecord } from '../archive/record.ts'
import { seeRecord } from '../archive/store.ts'
import { enteredPillars, ppRecPillars, recSummary } from '../archive/summary.ts'
import { guard } from '../base/guard.ts'
import { asText, isRecord } from '../base/storage.ts'
import { ppNameTidy } from '../base/text.ts'
import { ppData } from '../chart/result/shown_data.ts'
import { ppLastInput, ppShownId } from '../chart/state.ts'
import { ppCoreOf, ppYunOf } from '../engine/birth_chart.ts'
import { dayunSeq } from '../engine/match/lookups.ts'
import { type LuckStep, luckIndexAt } from '../engine/match/luck_steps.ts'
import { type LuckWrapper, ppDaYunObjs } from '../engine/pillar_wrappers.ts'
import { inputOf } from '../engine/record_input.ts'

/** A person's chart as matches and comparisons carry and store it. */
export interface PersonSnapshot {
  /** The id of the chart's record; empty for a chart that was not saved. */
  rid: string
  name: string
  gender: 0 | 1
  /** Year to hour; an unknown hour is empty. */
  gz: string[]
  hu: boolean
  /** The Gregorian date of birth as 1990-03-07; empty for a chart without one, and for one taken off the result. */
  date: string
  /** The first ten. */
  dy: LuckStep[] | null
}

const LUCK = 10

const shownName = (name: unknown) => ppNameTidy(name) || ppNoName()

/** Four pillars with an empty one for an unknown hour. */
function fourOf(pillars: readonly string[], hu: boolean): string[] {
  return [0, 1, 2, 3].map(i => (i === 3 && hu ? '' : asText(pillars[i])))
}

/** A saved chart; null when it gives no pillars. */
export function hpSnapFromRec(record: Readonly<ChartRecord> | undefined): PersonSnapshot | null {
  if (!record) return null
  const entered = record.cal === 'ganzhi'
  const pillars = guard('pillars', () => (entered ? enteredPillars(record) : ppRecPillars(inputOf(record))), null)
  if (!pillars || pillars.length < 3) return null
  const hu = !!record.hu
  return {
    rid: String(record.id),
    name: shownName(record.name),
    gender: Number(record.gender) === 0 ? 0 : 1,
    gz: fourOf(pillars, hu),
    hu,
    date: entered ? '' : recSummary(record).date,
    dy: hpDyFromRec(record),
  }
}

/** The chart on the result; null when there is none. */
export function hpSnapFromShown(): PersonSnapshot | null {
  if (!ppData || !ppLastInput) return null
  const { gans, zhis, hu, gender, daYun } = ppData
  if (gans.length < 3 || zhis.length < 3) return null
  return {
    rid: ppShownId ?? '',
    name: shownName(ppLastInput.name),
    gender,
    gz: fourOf(
      gans.map((stem, i) => stem + (zhis[i] ?? '')),
      hu,
    ),
    hu,
    date: '',
    dy: stepsOf(daYun),
  }
}

function stepsOf(luck: readonly LuckWrapper[]): LuckStep[] | null {
  const steps = luck
    .slice(0, LUCK)
    .map(step => ({ g: step.getGanZhi(), a: step.getStartAge(), y: step.getStartYear() }))
  return steps.length ? steps : null
}

/** The luck pillars of a saved chart; null when it has none, as without a date of birth. */
function hpDyFromRec(record: Readonly<ChartRecord> | undefined): LuckStep[] | null {
  if (!record || record.cal === 'ganzhi' || !record.y) return null
  return guard('luck', () => stepsOf(ppDaYunObjs(ppYunOf(ppCoreOf(inputOf(record)), record.gender))), null)
}

/** The luck pillars to show for a person: where nothing is known of the birth, eight that follow the month pillar. */
export function hpDy({ dy, rid, gz, gender }: PersonSnapshot): LuckStep[] {
  if (dy?.length) return dy
  const [year = '', month = ''] = gz
  return (
    hpDyFromRec(seeRecord(rid)) ??
    dayunSeq(month, year.charAt(0), gender).map((g): LuckStep => ({ g, a: null, y: null }))
  )
}

/** The one that is in force now. */
export function hpCurDy(steps: readonly LuckStep[]): number {
  return luckIndexAt(steps, new Date().getFullYear())
}

/** The person as their saved chart has them now; as they were when that is gone or has no pillars any more. */
export function asSavedNow(person: PersonSnapshot): PersonSnapshot {
  return hpSnapFromRec(seeRecord(person.rid)) ?? person
}

/** A person of a stored match, whoever wrote it: each field is of its kind. */
export function personInOrder(value: Readonly<Record<string, unknown>>): PersonSnapshot {
  const gz: unknown[] = Array.isArray(value.gz) ? value.gz : []
  const steps: unknown[] = Array.isArray(value.dy) ? value.dy : []
  const year = (n: unknown) => (typeof n === 'number' && Number.isFinite(n) ? n : null)
  const dy = steps.filter(isRecord).map(({ g, a, y }): LuckStep => ({ g: asText(g), a: year(a), y: year(y) }))
  return {
    rid: typeof value.rid === 'number' ? String(value.rid) : asText(value.rid),
    name: shownName(value.name),
    gender: Number(value.gender) === 0 ? 0 : 1,
    gz: fourOf(gz.map(asText), !!value.hu),
    hu: !!value.hu,
    date: asText(value.date),
    dy: dy.length && dy.every(({ g }) => g.length === 2) ? dy : null,
  }
}
