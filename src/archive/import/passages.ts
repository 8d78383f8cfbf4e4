/**
 * Parts a long text into passages as short as the texts from which the trained reader has learned: among many births it
 * gives one person's name to another.
 */
import { partsIn } from './parts.ts'
import { LUNAR, SOLAR } from './texts.ts'

/** A passage as it is searched, and as it was written. */
export interface Passage {
  plain: string
  text: string
}

interface Unit {
  from: number
  to: number
  /** How many days it tells. */
  days: number
}

/** So many days, and characters, are read at once; what can't be parted may have some more. */
interface Most {
  days: number
  length: number
}
const MOST: Most = { days: 3, length: 300 }
const BEARABLE: Most = { days: 5, length: 500 }
/** Where each line tells of somebody else, it is read by itself. */
const OF_LIST: Most = { days: 1, length: 300 }
const holds = (most: Most, { from, to, days }: Unit) => days <= most.days && to - from <= most.length

/** Where units end: paragraphs, lines, sentences, clauses. */
const ENDS = [/\n\s*\n/g, /\n/g, /[。;!?]|\.(?=\s)/g, /,/g] as const

/** 以上都是农历, 公历：, 民国年份 */
const TELLS_WAY = new RegExp(`${LUNAR.source}|${SOLAR.source}|民国`, 'i')
const OF_ALL = /都|均|全|皆|以[上下]|[上下]面|\b(?:all|both|above|below)\b/i
const ALONE = /^[^\p{L}]*(?:[\u4e00-\u9fff]历|lunar|solar)(?:生日|日期| dates?)?[^\p{L}]*$/iu
const OF_BELOW = /:\s*$|以下|下面|below/i
/** Longer lines are no headings. */
const LONGEST = 60

/** The passages of a text that may hold births; undefined when it can't be told which words belong together. */
export function passagesOf(plain: string, written: string, year: number): Passage[] | undefined {
  const daysIn = (text: string) => {
    const kinds = partsIn(text, year).map(({ kind }) => kind)
    return kinds.filter(kind => kind === 'date' || kind === 'day').length || Number(kinds.includes('year'))
  }
  const whole = { from: 0, to: plain.length, days: daysIn(plain) }
  if (!whole.days) return []
  if (holds(MOST, whole)) return [{ plain, text: written }]
  const lines = plain.split('\n').filter(line => line.trim())
  const most = isList(lines.map(daysIn)) ? OF_LIST : MOST

  /** What is said of the calendar of all, above or below. */
  const headings: (Unit & { isAbove: boolean })[] = []
  const parted = (unit: Unit, level = 0): Unit[] | undefined => {
    if (holds(most, unit)) return [unit]
    const end = ENDS[level]
    if (!end) return holds(BEARABLE, unit) ? [unit] : undefined
    const text = plain.slice(unit.from, unit.to)
    const ends = endsIn(text, end)
    if (!ends.length) return parted(unit, level + 1)
    const units: Unit[] = []
    let from = unit.from
    for (const to of [...ends.map(end => unit.from + end), unit.to]) {
      const own = plain.slice(from, to)
      const one = { from, to, days: own.trim() ? daysIn(own) : 0 }
      from = to
      if (!own.trim()) continue
      if (!one.days && own.length < LONGEST && TELLS_WAY.test(own) && (OF_ALL.test(own) || ALONE.test(own)))
        headings.push({ ...one, isAbove: OF_BELOW.test(own) || !units.some(({ days }) => days) })
      else units.push(one)
    }
    const gathered = gather(units)
    if (!gathered) return holds(BEARABLE, unit) ? [unit] : undefined
    const parts = gathered.map(one => parted(one, level + 1))
    return parts.includes(undefined)
      ? undefined
      : joined(
          parts.flatMap(part => part!),
          most,
        )
  }

  return parted(whole)?.map(({ from, to }) => {
    const heading =
      headings.filter(one => one.isAbove && one.to <= from).pop() ??
      headings.find(one => !one.isAbove && one.from >= to)
    const spans = [heading, { from, to }].flatMap(span => span ?? [])
    const cut = (text: string) => spans.map(span => text.slice(span.from, span.to).trimEnd()).join('\n')
    return { plain: cut(plain), text: cut(written) }
  })
}

/** Whether most lines have a day of their own, as where a family's birthdays stand one below the other. */
function isList(days: readonly number[]): boolean {
  const dated = days.filter(count => count === 1).length
  return dated > 2 && dated > (days.length - dated) * 2
}

function endsIn(text: string, form: RegExp): number[] {
  const ends: number[] = []
  text.replace(form, (end, ...[at]: [number]) => {
    ends.push(at + end.length)
    return end
  })
  return ends
}

const both = (one: Unit, other: Unit): Unit => ({ from: one.from, to: other.to, days: one.days + other.days })

/** Passages that are read in one go. */
function joined(units: readonly Unit[], most: Most): Unit[] {
  const all: Unit[] = []
  for (const unit of units) {
    const last = all[all.length - 1]
    const more = last && both(last, unit)
    if (more && holds(most, more)) all[all.length - 1] = more
    else all.push(unit)
  }
  return all
}

/**
 * Each unit without a day goes to the one with the day to which it belongs. Names stand before, and nothing behind the
 * last day; or the first unit has a day, and what is behind belongs to it. Else nobody can tell.
 */
function gather(units: readonly Unit[]): Unit[] | undefined {
  const first = units.findIndex(({ days }) => days)
  const last = units.reduce((at, { days }, i) => (days ? i : at), 0)
  const isApart = units.slice(first, last).some(({ days }) => !days)
  const isBefore = first > 0
  if (isApart && isBefore && last < units.length - 1) return undefined
  const all: Unit[] = []
  let open: Unit | undefined
  for (const [i, unit] of units.entries()) {
    const known = all[all.length - 1]
    if (unit.days || (isBefore && i < last)) {
      const more = open ? both(open, unit) : unit
      open = unit.days ? undefined : more
      if (unit.days) all.push(more)
    } else if (known) all[all.length - 1] = both(known, unit)
  }
  return all
}
