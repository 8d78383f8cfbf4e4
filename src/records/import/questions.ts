/** What an import cannot know and the user can: each question is a few readings, and one tap answers it. */
import type { ImportRow } from '../../archive/import/analyze.ts'
import type { ImportIssue, IssueCode, Way } from '../../archive/import/issues.ts'
import type { ImportedRecord } from '../../archive/import/shapes.ts'
import { NAME_MAX } from '../../archive/names.ts'
import { html, type Markup } from '../../base/html.ts'
import { ppNameTidy, two } from '../../base/text.ts'
import { addDays } from '../../calendar/dates.ts'
import { lunarOf, solarOf } from '../../calendar/lunar.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { birthHtml, nameHtml, saidHtml } from './preview_rows.ts'

/** A row that is there already: in the records, or further up in the same source. */
export type MarkedRow = ImportRow & {
  dup?: boolean
  /** The id of the chart that is there, when it lacks something that this row has. */
  completes?: string
  /** The user's answers, each a reading by its place. */
  answers?: Map<IssueCode, number>
  /** The record before any answer. */
  read?: ImportedRecord
  /** The user leaves it out. */
  out?: boolean
}

type Question = ImportIssue & { ways: Way[] }

const questionsOf = ({ rec, issues }: MarkedRow): Question[] =>
  rec ? issues.filter((issue): issue is Question => !!issue.ways) : []

/** A doubtful name holds nobody up: without an answer the likeliest one is taken. */
const NAME: IssueCode = 'name_amb'

/** Whether a row waits for an answer; until then it is not imported. Of whom is left out nothing more is asked. */
export const isOpen = (row: MarkedRow) =>
  !row.out && questionsOf(row).some(({ code }) => code !== NAME && !row.answers?.has(code))

/** Takes an answer into the row's record. */
export function answer(row: MarkedRow, code: IssueCode, way: number): void {
  row.answers = new Map(row.answers).set(code, way)
  row.read ??= row.rec!
  const rec = { ...row.read }
  row.out = questionsOf(row).some(question => question.ways[row.answers!.get(question.code) ?? -1]?.out)
  for (const question of questionsOf(row)) {
    const chosen = question.ways[row.answers.get(question.code) ?? -1]
    if (!chosen) continue
    const { name, gender, day, time, unknown, place } = chosen
    if (name !== undefined) rec.name = name
    if (gender !== undefined) rec.gender = gender
    if (place) Object.assign(rec, { prov: place.prov, place: place.place, dist: place.dist })
    if (day) Object.assign(rec, { cal: day.lunar ? 'lunar' : 'solar', y: day.y, m: day.m, d: day.d, leap: day.leap })
    if (unknown) Object.assign(rec, { h: 12, mi: 0, hu: true })
    if (time) Object.assign(rec, { h: time.h % 24, mi: time.mi }, time.h === 24 && nextDay(rec))
  }
  row.rec = rec
}

function nextDay({ cal, y = 0, m = 0, d = 0, leap = false }: ImportedRecord): Partial<ImportedRecord> {
  const day = cal === 'lunar' ? solarOf({ year: y, month: m, day: d, leap }) : { y, m, d }
  if (!day) return {}
  const next = addDays(day, 1)
  if (cal !== 'lunar') return next
  const lunar = lunarOf(next.y, next.m, next.d)
  return { y: lunar.year, m: lunar.month, d: lunar.day, leap: lunar.leap }
}

/** Questions whose answer may be the same for all. */
const COMMON = ['gender_default', 'date_amb', 'cal_amb', 'year_amb', 'zi_amb', 'left_over', 'place_left'] as const
type Common = (typeof COMMON)[number]

/** Which reading of a row is the one or the other answer for all, as the likeliest stands first in each; -1 for none. */
function sharedWay({ code, ways, v = '' }: Question, answer: number): number {
  const days = ways.flatMap(({ day }) => day ?? [])
  if (code === 'cal_amb') return days.findIndex(({ lunar }) => lunar === (answer === 1))
  // the month is written first, or last
  if (code === 'date_amb') return days.findIndex(({ m, d }) => (answer ? d : m) === Number.parseInt(v, 10))
  if (code !== 'year_amb') return answer
  // other doubtful years than those that may count from 1911 have nothing in common
  const [a = 0, b = 0] = days.map(({ y }) => y)
  return Math.abs(a - b) === 11 ? Number(a < b === (answer === 1)) : -1
}

/** The question of a row that can be answered for everybody at once. */
const commonOf = (row: MarkedRow, code: string) =>
  questionsOf(row).find(one => one.code === code && sharedWay(one, 0) >= 0 && sharedWay(one, 1) >= 0)

/** So many are asked at a time. */
const SHOWN = 12

/** The questions of an import: first those that can be answered for everybody at once. */
export function questionsHtml(rows: readonly MarkedRow[], shown: Set<MarkedRow>): Markup | false {
  const asked = rows.filter(row => !row.dup && questionsOf(row).length > 0)
  if (!asked.length) return false
  const open = asked.filter(isOpen)
  if (!Array.from(shown).some(isOpen)) {
    shown.clear()
    // what was answered before can be changed
    const next = asked.length > SHOWN && open.length ? open : asked
    for (const row of next.slice(0, SHOWN)) shown.add(row)
  }
  const groups = COMMON.map(code => ({
    code,
    rows: asked.filter(row => commonOf(row, code)),
  }))
  const more = open.filter(row => !shown.has(row)).length
  const isNamed = (row: MarkedRow) =>
    row.out || !!row.answers?.has(NAME) || !questionsOf(row).some(({ code }) => code === NAME)
  const title = open.length
    ? qnT(
        `有 ${open.length} 位，请你选一下`,
        open.length > 1 ? `Please choose for ${open.length} people` : 'Please choose for one person',
      )
    : asked.every(isNamed)
      ? qnT('都选好了', 'All done')
      : qnT('名字对吗？', 'Are the names right?')
  return html`<section class="asks"><h3 class="pc">${title}</h3>${groups.filter(group => group.rows.length > 2).map(groupHtml)}${Array.from(shown, row => rowHtml(row, rows.indexOf(row)))}${
    more > 0 && html`<p class="note">${qnT(`答完这些，还有 ${more} 位`, `${more} more after these`)}</p>`
  }</section>`
}

function groupHtml({ code, rows }: { code: Common; rows: readonly MarkedRow[] }): Markup {
  const labels = {
    gender_default: qnT(['都是男', '都是女'], ['All male', 'All female']),
    date_amb: qnT(['月在前', '日在前'], ['Month first', 'Day first']),
    cal_amb: qnT(['都是公历', '都是农历'], ['All solar', 'All lunar']),
    year_amb: qnT(['都按公元', '都按民国'], ['All Western years', 'All Minguo years']),
    zi_amb: qnT(['都在零点前', '都在零点后'], ['All before midnight', 'All after midnight']),
    place_left: qnT(['都是', '都不是'], ['Yes, all', 'No, none']),
    left_over: qnT(['都对', '都不导入'], ['Yes, all', 'No, leave them out']),
  }[code]
  const buttons = labels.map((label, i) =>
    chip(
      label,
      -1,
      code,
      i,
      rows.every(row => row.answers?.get(code) === sharedWay(commonOf(row, code)!, i)),
    ),
  )
  return html`<div class="asked all"><b>${qnT(`${rows.length} 位：`, `${rows.length} people: `)}${commonlyAsked(code, rows)}</b><p>${buttons}</p></div>`
}

/** What many are asked at once, where the words of one would not do for all. */
function commonlyAsked(code: Common, rows: readonly MarkedRow[]): Markup | string {
  const [question, ...others] = rows.map(row => commonOf(row, code)!) as [Question, ...Question[]]
  if (code === 'date_amb') return qnT('月写在前面，还是日写在前面？', 'Which comes first in the dates, month or day?')
  if (code === 'place_left') return qnT('原文里写的地方，是出生地吗？', 'Are the places in the text birthplaces?')
  const isSame = others.every(({ zh, v }) => zh === question.zh && v === question.v)
  return isSame
    ? saidHtml(question)
    : qnT('原文里还有没用上的字，这些生日都对吗？', 'The text says more than was used. Are these birthdays right?')
}

function rowHtml(row: MarkedRow, at: number): Markup {
  const all = questionsOf(row)
  // whether it is a birthday at all comes before whose
  const mayEnd = ({ ways }: Question) => ways.some(({ out }) => out)
  const questions = [...all.filter(mayEnd), ...(row.out ? [] : all.filter(question => !mayEnd(question)))]
  const asks = (what: 'day' | 'time') => all.some(({ ways }) => ways.some(way => way[what]))
  const birth = birthHtml(row.rec!, { day: asks('day'), time: asks('time') })
  return html`<div class="asked"><b>${nameHtml(row)}</b><small class="num">${birth}</small>${questions.map(
    question =>
      html`<p><span>${saidHtml(question)}</span>${question.ways.map((way, i) =>
        chip(
          label(way, question, row),
          at,
          question.code,
          i,
          (row.answers?.get(question.code) ?? (question.code === NAME ? 0 : -1)) === i,
        ),
      )}${question.code === NAME && otherNameHtml(at)}</p>`,
  )}</div>`
}

function otherNameHtml(at: number): Markup {
  const hint = qnT('别的名字', 'Another name')
  return html`<input data-change="b21ImpName" data-i="${at}" maxlength="${NAME_MAX}" placeholder="${hint}" aria-label="${hint}" autocomplete="off" enterkeyhint="done">`
}

const chip = (text: Markup | string, at: number, code: string, way: number, on: boolean) =>
  html`<button class="chip${on && ' on'}" data-tap="b21ImpAnswer" data-i="${at}" data-code="${code}" data-way="${way}" aria-pressed="${String(on)}">${text}</button>`

/** A reading in a few words. */
function label(
  { name, gender, day, time, unknown, out, place }: Way,
  { code, ways }: Question,
  row: MarkedRow,
): Markup | string {
  if (name !== undefined) return name ? qnRaw(name) : qnT('没写名字', 'No name given')
  if (out) return qnT('不对，不导入', 'No, leave it out')
  if (code === 'left_over') return qnT('对', 'Yes')
  if (code === 'place_left') return place ? qnT('是', 'Yes') : qnT('不是', 'No')
  if (unknown) return qnT('不知道', 'Not known')
  if (gender !== undefined) return gender ? qnT('男', 'Male') : qnT('女', 'Female')
  if (time) {
    const clock = `${two(time.h % 24)}:${two(time.mi)}`
    if (code === 'zi_amb')
      return time.h
        ? qnT(`当天夜里 ${clock}`, `${clock}, late that night`)
        : qnT(`当天凌晨 ${clock}`, `${clock}, at the start of that day`)
    if (!ways.some(way => way.time?.h === 24)) return clock
    // half past midnight is easiest told by its date
    const read = row.read ?? row.rec!
    const { y = 0, m = 0, d = 0 } = { ...read, ...(time.h === 24 && nextDay(read)) }
    const isSure = !!y && !questionsOf(row).some(one => one.ways.some(way => way.day))
    if (isSure && time.h % 24 < 12) return `${dayLabel({ m, d, lunar: row.rec!.cal === 'lunar' })} ${clock}`
    if (time.h === 24) return qnT(`当夜过了零点 ${clock}`, `${clock}, at the end of that day`)
    return time.h === 0 ? qnT(`当天凌晨 ${clock}`, `${clock}, at the start of that day`) : clock
  }
  const { y, m, d, lunar, leap } = day!
  if (code === 'year_amb') {
    // 除夕 of the lunar year 1989 was in 1990
    const born = ways.every(way => way.day?.lunar && way.day.m === 12) && solarOf({ year: y, month: m, day: d, leap })
    // 84年 was 1984, or 1995 for those who count from 1911
    const isOfRepublic = ways.some(way => way.day?.y === y - 11)
    return isOfRepublic
      ? qnT(`民国${y - 1911}年（${y}）`, `Minguo ${y - 1911} (${y})`)
      : qnT(`${born ? born.y : y}年`, String(born ? born.y : y))
  }
  // who writes no lunar dates need not think of calendars
  const isPlain = code !== 'cal_amb' && !ways.some(way => way.day?.lunar)
  const calendar = isPlain ? '' : lunar ? qnT('农历 ', 'Lunar ') : qnT('公历 ', 'Solar ')
  const isOneYear = code !== 'date_which' && ways.every(way => way.day?.y === y)
  const year = isOneYear ? '' : qnT(`${y}年`, `, ${y}`)
  return qnEn()
    ? `${calendar}${dayLabel({ m, d, lunar, leap })}${year}`
    : `${calendar}${year}${dayLabel({ m, d, lunar, leap })}`
}

function dayLabel({ m, d, lunar, leap }: { m: number; d: number; lunar: boolean; leap?: boolean }): string {
  if (!qnEn()) return `${leap ? '闰' : ''}${m}月${d}日`
  const month = lunar
    ? `month ${leap ? 'L' : ''}${m}, day`
    : new Date(2000, m - 1).toLocaleString('en', { month: 'short' })
  return `${month} ${d}`
}

/** Answers for the row at a place, or for everybody who is asked the same. */
export function answerAll(rows: readonly MarkedRow[], { i, code, way }: DOMStringMap): void {
  const row = rows[Number(i)]
  if (row) answer(row, code as IssueCode, Number(way))
  else answerAlike(rows, code!, Number(way))
}

function answerAlike(rows: readonly MarkedRow[], code: string, way: number): void {
  for (const row of rows) {
    const question = commonOf(row, code)
    if (question) answer(row, question.code, sharedWay(question, way))
  }
}

/** Takes a name that the user has typed. */
export function answerName(row: MarkedRow, typed: string): void {
  const question = questionsOf(row).find(({ code }) => code === NAME)
  const name = ppNameTidy(typed)
  if (!question || !name) return
  if (!question.ways.some(way => way.name === name)) question.ways.push({ name })
  answer(
    row,
    NAME,
    question.ways.findIndex(way => way.name === name),
  )
}

const waysOf = (row: MarkedRow | undefined, code: IssueCode) =>
  JSON.stringify(row && questionsOf(row).find(question => question.code === code)?.ways)

/** Gives rows the answers that the same ones have had before, where they are asked the same. */
export function answeredAs(rows: readonly MarkedRow[], before: readonly MarkedRow[]): void {
  rows.forEach((row, i) => {
    if (!row.rec) return
    for (const [code, way] of before[i]?.answers ?? []) {
      if (code === NAME) answerName(row, before[i]?.rec?.name ?? '')
      else if (waysOf(row, code) === waysOf(before[i], code)) answer(row, code, way)
    }
  })
}
