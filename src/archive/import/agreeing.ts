/** Labels are read by their names. The same words are read as a sentence, too: where both say different things, the user decides. */
import { issue } from './issues.ts'
import type { RowOutcome } from './record.ts'
import type { ImportDeps, ImportedRecord } from './shapes.ts'
import { attempt } from './texts.ts'

const isOpen = ({ issues }: RowOutcome, code: string) => issues.some(one => one.code === code)
const isSame = (a: ImportedRecord, b: ImportedRecord, fields: readonly (keyof ImportedRecord)[]) =>
  fields.every(field => (a[field] || 0) === (b[field] || 0))

const dayOf = ({ cal, y = 0, m = 0, d = 0, leap = false }: ImportedRecord) => ({
  y,
  m,
  d,
  leap,
  lunar: cal === 'lunar',
})

/** What labels say of somebody, beside what the same words say in a row; `others` are further people in those words. */
export function agreeing(
  labels: RowOutcome,
  [words, ...others]: readonly RowOutcome[],
  { solarDay }: ImportDeps,
): RowOutcome {
  const [rec, other] = [labels.rec, words?.rec]
  if (!rec) return other && !others.length ? words! : labels
  if (!other || rec.cal === 'ganzhi' || others.some(one => one.rec)) return labels
  const result = { ...labels, rec, issues: [...labels.issues] }
  const open = (code: string) => {
    result.issues = result.issues.filter(one => one.code !== code)
  }
  // 来电：楼女士，五十出头，1973年5月5日
  if ((!rec.name || /[,，。;；]/.test(rec.name)) && other.name) rec.name = other.name
  if (isOpen(labels, 'gender_default') && !isOpen(words!, 'gender_default')) {
    rec.gender = other.gender
    open('gender_default')
  }
  const solar = (one: ImportedRecord) => {
    const day = dayOf(one)
    return day.lunar ? attempt(() => solarDay?.(day), undefined) : day
  }
  const [a, b] = [solar(rec), solar(other)]
  const isSameDay =
    a && b ? a.y === b.y && a.m === b.m && a.d === b.d : isSame(rec, other, ['cal', 'y', 'm', 'd', 'leap'])
  if (!isSameDay) {
    if (!labels.issues.some(({ ways }) => ways?.some(way => way.day)))
      result.issues.push(issue('date_which', { ways: [{ day: dayOf(rec) }, { day: dayOf(other) }] }))
  } else if (rec.hu && !other.hu) {
    Object.assign(rec, { h: other.h, mi: other.mi, hu: undefined })
    open('time_default')
    open('time_unknown')
    result.issues.push(...words!.issues.filter(({ code }) => /^(?:time_|shichen)/.test(code)))
  }
  // …，城市：杭州。日期不确定: what follows the labels may doubt them
  for (const form of [/^date_which$/, /^time_amb$/]) {
    if (isSameDay && !result.issues.some(({ code }) => form.test(code)))
      result.issues.push(...words!.issues.filter(({ code }) => form.test(code)))
  }
  return { ...result, lv: result.issues.length ? 'warn' : 'ok' }
}
