/** Somebody on the board: their chart as it was when they joined, with the years of their life. */
import type { ChartRecord } from '../archive/record.ts'
import { seeRecord } from '../archive/store.ts'
import { guard } from '../base/guard.ts'
import { asRecord, asText } from '../base/storage.ts'
import { two } from '../base/text.ts'
import { ppData } from '../chart/result/shown_data.ts'
import { ppLastInput } from '../chart/state.ts'
import { ppCoreOf, ppYunOf } from '../engine/birth_chart.ts'
import type { ChartInput } from '../engine/chart_input.ts'
import type { Life } from '../engine/match/year_facts.ts'
import { ppDaYunObjs } from '../engine/pillar_wrappers.ts'
import { inputOf } from '../engine/record_input.ts'
import { hpDy, hpSnapFromRec, hpSnapFromShown, type PersonSnapshot, personInOrder } from '../people/snapshot.ts'

export interface BoardPerson extends PersonSnapshot {
  /** The year of birth; null for a chart that is known by its pillars alone. */
  by: number | null
  /** How long after birth luck begins. */
  qy: { y: number; m: number; d: number } | null
  /** Born in the southern hemisphere. */
  south: boolean
  /** The time of birth as 07:12; empty when it is unknown. */
  tm: string
}

const UNDATED = { by: null, qy: null, south: false, tm: '' }

/** Adds the years of a life to a snapshot, from what its chart was cast from. */
function dbAug(person: PersonSnapshot, input: ChartInput): BoardPerson {
  const known: BoardPerson = { ...person, ...UNDATED }
  if (input.cal === 'ganzhi') return { ...known, south: input.south === true }
  guard('life of a person', () => {
    const core = ppCoreOf(inputOf(input))
    const luck = ppYunOf(core, person.gender)
    if (!core || !luck) return
    known.south = core.south
    known.by = luck.birthYear
    known.qy = { y: luck.startYear, m: luck.startMonth, d: luck.startDay }
    if (!person.hu) known.tm = `${two(core.clock.h)}:${two(core.clock.mi)}`
    const steps = ppDaYunObjs(luck).map(step => ({
      g: step.getGanZhi(),
      a: step.getStartAge(),
      y: step.getStartYear(),
    }))
    if (steps.length > (person.dy?.length ?? 0)) known.dy = steps
  })
  return known
}

/** A saved chart; null when it gives no pillars. */
export function dbSnapFromRec(record: Readonly<ChartRecord> | undefined): BoardPerson | null {
  const person = hpSnapFromRec(record)
  return person && dbAug(person, record as ChartRecord)
}

/** The chart on the result; null when there is none. */
export function dbSnapFromShown(): BoardPerson | null {
  const person = hpSnapFromShown()
  if (!person) return null
  const saved = dbSnapFromRec(seeRecord(person.rid))
  if (saved) return { ...saved, name: person.name }
  if (ppLastInput && ppLastInput.cal !== 'ganzhi' && ppLastInput.y) return dbAug(person, ppLastInput)
  return { ...person, ...UNDATED, south: !!ppData?.south }
}

/** The person as their saved chart has them now; the very same one while nothing has changed, or the chart is gone. */
export function personNow(person: BoardPerson): BoardPerson {
  const now = dbSnapFromRec(seeRecord(person.rid))
  return now && JSON.stringify(now) !== JSON.stringify(person) ? now : person
}

/** Whether two are the same: the same record, or the same name with the same pillars. */
export function dbSame(one: PersonSnapshot, other: PersonSnapshot): boolean {
  return (one.rid !== '' && one.rid === other.rid) || (one.name === other.name && one.gz.join() === other.gz.join())
}

const lives = new WeakMap<PersonSnapshot, Life>()

/** The years of somebody's life, worked out once. */
export function lifeOf(person: BoardPerson): Life {
  let life = lives.get(person)
  if (!life) lives.set(person, (life = { gz: person.gz, luck: hpDy(person), born: person.by }))
  return life
}

/** A person of a stored board, whoever wrote it: each field is of its kind. */
export function boardPersonInOrder(value: Readonly<Record<string, unknown>>): BoardPerson {
  const number = (n: unknown) => (typeof n === 'number' && Number.isFinite(n) ? n : null)
  const start = asRecord(value.qy)
  const [y, m, d] = [number(start.y), number(start.m), number(start.d)]
  return {
    ...personInOrder(value),
    by: number(value.by),
    qy: y === null ? null : { y, m: m ?? 0, d: d ?? 0 },
    south: value.south === true,
    tm: /^\d\d:\d\d$/.test(asText(value.tm)) ? asText(value.tm) : '',
  }
}
