/** Turns what a reading has not used into a question: a row waits until the user says that it is right as it is. */
import type { DateHints } from './date_forms.ts'
import { datesIn, plainText } from './dates.ts'
import type { Column } from './fields.ts'
import { isBirthHeader } from './headers.ts'
import { issue } from './issues.ts'
import { type Left, leftOver } from './left_over.ts'
import type { RowOutcome } from './record.ts'
import { republicOf, thisYear } from './row_birth.ts'
import type { FieldSet, ImportDeps } from './shapes.ts'
import type { Fold } from './texts.ts'
import { timesIn } from './times.ts'

type Asked = readonly [zh: string, en: string]
const OTHER_DATE: Asked = ['文字里还写着「{v}」，这个生日对吗？', 'The text also says “{v}”. Is this birthday right?']
const CONTRADICTS: Asked = [
  '「{v}」和生日对不上，生日对吗？',
  '“{v}” does not fit the birthday. Is the birthday right?',
]
/** What is asked of each; "{v}" marks the place of the words in question. */
const KINDS: Readonly<Record<Left['kind'] | 'event', Asked>> = {
  date: OTHER_DATE,
  year: OTHER_DATE,
  time: ['文字里还写着「{v}」，这个时间对吗？', 'The text also says “{v}”. Is this time right?'],
  age: CONTRADICTS,
  animal: CONTRADICTS,
  calendar: OTHER_DATE,
  name: ['「{v}」说的可能不止一个人，这位对吗？', '“{v}” may be about somebody else too. Is this person right?'],
  words: ['「{v}」没看懂，这条对吗？', '“{v}” was not understood. Is this entry right?'],
  event: ['「{v}」是生日吗？', 'Is “{v}” a birthday?'],
}

const asking = ({ rec, issues }: RowOutcome, v: string, zh: string, en: string): RowOutcome => ({
  ...{ rec, lv: 'warn' },
  issues: [...issues, issue('left_over', { v, ways: [{}, { out: true }] }, zh, en)],
})

/** A row whose time may be told by another clock. */
export const askingClock = (outcome: RowOutcome, clock: string): RowOutcome =>
  outcome.rec && !outcome.rec.hu ? asking(outcome, clock, ...KINDS.time) : outcome

/** A row that somebody may not belong to, or beside which there may be another one. */
export function askingUnused({ maybe, unused, date = '' }: FieldSet, outcome: RowOutcome): RowOutcome {
  if (!outcome.rec || !(maybe || unused)) return outcome
  if (unused) return asking(outcome, unused, ...KINDS.date)
  // whether it is this day is the same question
  const issues = outcome.issues.filter(({ code, ways }) => code !== 'date_which' || !ways?.some(({ out }) => out))
  return asking({ ...outcome, issues }, date, ...KINDS.event)
}

/** A row read from free words. */
export function askingLeft(
  fields: FieldSet,
  outcome: RowOutcome,
  deps: ImportDeps,
  fold: Fold,
  { order, republic = republicOf(fields, fold) }: DateHints,
): RowOutcome {
  const { rec, issues } = outcome
  const text = fields.date
  if (!rec || !text) return outcome
  if (fields.maybe) return asking(outcome, text, ...KINDS.event)
  const asks = (form: RegExp) => issues.some(({ code }) => form.test(code))
  const reading = { rec, dateAsked: asks(/^(?:date|cal|year)_/), timeAsked: asks(/^time_amb$/) }
  const hints = { order, republic, year: thisYear(deps.now) }
  const left = leftOver(text, reading, deps, fold, hints)
  if (!left) return outcome
  const words = text.slice(left.from, left.to).trim()
  return asking(outcome, words, ...KINDS[left.kind])
}

/** How many rows of a table are looked at. */
const SEEN = 30

/** The column of a table that nobody reads though it holds births. */
export function columnLeft(
  headers: readonly string[],
  mapping: readonly Column[],
  rows: readonly (readonly string[])[],
  fold: Fold,
): number {
  const isTimeless = !mapping.includes('time') && !mapping.includes('h')
  const tells = (cell: string) => {
    const { dates, rest } = datesIn(plainText(cell, fold))
    return dates.length > 0 || (isTimeless && timesIn(rest).times.length > 0)
  }
  return headers.findIndex((header, i) => {
    if (mapping[i] || !isBirthHeader(header, fold)) return false
    return rows.slice(0, SEEN).some(row => row[i] && tells(row[i]))
  })
}

/** A row with a birth in a column that nobody reads. */
export function askingColumn(outcome: RowOutcome, header: string, cell: string | undefined): RowOutcome {
  if (!outcome.rec || !cell) return outcome
  return asking(
    outcome,
    header,
    '「{v}」这一列没有用上，这个生日对吗？',
    'The column “{v}” was not used. Is this birthday right?',
  )
}
