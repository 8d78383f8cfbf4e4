/** The ten-year luck pillars of a chart. */
import { ymd } from '../calendar/date_text.ts'
import { addDays, addMonths, addYears, type DateFace } from '../calendar/dates.ts'
import { type Pillar, pillarAt, pillarIndex } from '../calendar/ganzhi.ts'
import { luckSpan } from '../calendar/pillars.ts'
import type { Gender } from './chart_input.ts'
import type { CoreChart, LuckInfo, LuckPillar } from './core_types.ts'

const QWC_DAYUN_STEPS = 24

/** The schedules that were asked for, by chart and gender. Only charts of the engine have an entry. */
const known = new WeakMap<object, [female?: LuckInfo, male?: LuckInfo]>()

/** Lets `qwChartYun` answer for a new chart. */
export function enrolChart(chart: CoreChart): void {
  known.set(chart, [])
}

/**
 * The luck schedule of a chart, always the same record for the same gender. Null for any other gender and for a record
 * that the engine did not make.
 */
export function qwChartYun(chart: CoreChart | null | undefined, gender: unknown): LuckInfo | null {
  const sex = genderOf(gender)
  const slots = chart && known.get(chart)
  if (!slots || sex === null) return null
  return (slots[sex] = slots[sex] ?? schedule(chart, sex))
}

/** 1 for male, 0 for female, null for a text or number that names neither. */
export function genderOf(value: unknown): Gender | null {
  if (value === 1 || value === '1' || value === true || value === '男' || value === 'male') return 1
  if (value === 0 || value === '0' || value === false || value === '女' || value === 'female') return 0
  return null
}

function schedule(chart: CoreChart, gender: Gender): LuckInfo {
  const forward = chart.yangYear === (gender === 1)
  // both ends stand on the birthplace's standard clock, so that summer time never counts
  const onClock = (utcSec: number) => (utcSec + Math.round(chart.yunStdOffMin * 60)) * 1000
  const birth = onClock(chart.utcMs / 1000)
  const span = forward ? luckSpan(birth, onClock(chart.jieNext.utcSec)) : luckSpan(onClock(chart.jiePrev.utcSec), birth)
  const after = (face: DateFace) => addDays(addMonths(addYears(face, span.years), span.months), span.days)

  const birthYear = chart.clock.y
  const startSolar = after(chart.clock)
  const bjStart = after(chart.bj)
  const firstYear = startSolar.y
  return Object.freeze({
    gender,
    forward,
    stdOffMin: chart.yunStdOffMin,
    startYear: span.years,
    startMonth: span.months,
    startDay: span.days,
    startHour: 0,
    birthYear,
    startSolar: Object.freeze(startSolar),
    startYmd: ymd(startSolar),
    firstYear,
    firstAge: firstYear - birthYear + 1,
    pre: Object.freeze({ startYear: birthYear, startAge: 1, endYear: firstYear - 1, endAge: firstYear - birthYear }),
    dayun: luckPillars(chart.gz[1], chart.gzNorth[1], forward, firstYear, birthYear),
    bjBirthYear: chart.bj.y,
    bjStartYmd: ymd(bjStart),
    bjFirstYear: bjStart.y,
  })
}

/** The luck pillars that follow a month pillar. */
export function luckPillars(
  month: Pillar,
  monthNorth: Pillar,
  forward: boolean,
  firstYear: number,
  birthYear: number,
): readonly LuckPillar[] {
  const from = pillarIndex(month)
  const fromNorth = pillarIndex(monthNorth)
  const pillars = Array.from({ length: QWC_DAYUN_STEPS }, (_, i): LuckPillar => {
    const step = forward ? i + 1 : -i - 1
    const startYear = firstYear + i * 10
    const startAge = startYear - birthYear + 1
    return Object.freeze({
      index: i + 1,
      gz: pillarAt(from + step),
      gzNorth: pillarAt(fromNorth + step),
      startYear,
      endYear: startYear + 9,
      startAge,
      endAge: startAge + 9,
    })
  })
  return Object.freeze(pillars)
}
