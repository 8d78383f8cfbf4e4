/** What a chat adds to its messages: who wrote them, and when. */
import { FIRST_NOTES, isBirth } from './birth.ts'
import { wordsIn } from './called.ts'
import { datesIn } from './dates.ts'
import { type Line, lineOf, nameOf, whoIn } from './lines.ts'
import type { ImportDeps } from './shapes.ts'
import type { Fold } from './texts.ts'
import { marksIn } from './who.ts'

/** What a mail says of itself above its text. */
const MAIL_HEAD =
  /^[>\s]*(?:from|sent|to|cc|bcc|subject|date|reply-to|发件人|发送时间|收件人|抄送|主题|日期|时间)\s?[:：]/i
const OF_MAIL = /^[>\s]*(?:from|subject|发件人|收件人|主题)\s?[:：]/i
const WROTE =
  /^[>\s]*(?:on|在) ?[^\n]{6,120}(?:wrote|写道)\s?[:：]\s*$|^-{3,}.*(?:original|forwarded|原始|转发).*-{3,}$/i

/** A mail without its head, which tells who has written and when. */
export function withoutMailHead(text: string): string {
  if (!text.split('\n', 60).some(line => OF_MAIL.test(line) || WROTE.test(line))) return text
  const left: string[] = []
  let head: string[] = []
  const end = () => {
    const isHead = head.length > 1 && head.length < 9 && head.some(line => OF_MAIL.test(line))
    if (!isHead) for (const line of head) left.push(line)
    head = []
  }
  for (const line of text.split('\n')) {
    if (MAIL_HEAD.test(line)) {
      head.push(line)
      continue
    }
    end()
    if (!WROTE.test(line)) left.push(line)
  }
  end()
  return left.join('\n')
}

const DAY =
  '(?:\\d{4}[-/.年]\\d{1,2}[-/.月]\\d{1,2}日?|\\d{1,2}[-/.]\\d{1,2}[-/.]\\d{2,4}|\\d{1,2}[-/月]\\d{1,2}日?|[昨今]天|(?:星期|周)[一二三四五六日天])'
/** When a message was sent. */
const STAMP = `\\[?(?:(${DAY}),?\\s*)?(?:[上下]午|凌晨|早上|晚上)?\\s?\\d{1,2}:\\d\\d(?::(\\d\\d))?(?:\\s?[ap]m)?\\]?`
/** A line of its own that tells who writes and when, or only who. */
const HEAD = new RegExp(`^([^\\d\\s:\\[][^:\\[\\n]{0,24}?)?[\\s,—-]*${STAMP}\\s*([^\\d\\s:][^:\\n]{0,20})?:?$`, 'i')
const MOMENT = new RegExp(STAMP, 'i')
const WRITER = /^[^\s:\d]{1,20}:$/
/** The same at the beginning of a message. */
const BEFORE_MESSAGE = new RegExp(
  `^([^\\d\\s:\\[]{1,20}\\s)?${STAMP}(?::|\\s*-)?\\s+(?=\\S)|^([^\\d\\s:\\[]{1,20})\\s${STAMP}:`,
  'i',
)

const isDated = ({ dates }: Line) => dates.length > 0

/** Whether a line may only say who wrote, or when. A list of children looks alike: 弟弟 2014年2月18日 17:30. */
export const isHead = (line: Line): boolean =>
  hasFormOfHead(line) && (WRITER.test(line.plain) || !marksIn(line.plain).marks.some(({ kind }) => kind !== 'pronoun'))

function hasFormOfHead({ plain, dates }: Line): boolean {
  // 女生:, 都是农历的:
  if (WRITER.test(plain)) return !/^[男女].?:|历|lunar|solar/i.test(plain)
  const match = HEAD.exec(plain)
  // 20:05 alone is an answer, and with a word on either side it is a birth and its place
  if (!match || !(match[1] || match[2] || match[4]) || (match[1]?.trim() && match[4]?.trim())) return false
  // 大宝是1月份生的，2016年1月9日 17:00
  if (/生|是|历/.test(`${match[1] ?? ''}${match[4] ?? ''}`)) return false
  return dates.length < 2 && !dates.some(({ days }) => days[0]!.y < FIRST_NOTES)
}

/** The lines of a chat that only say who wrote, and when. */
export function headsOf(lines: readonly Line[], deps: ImportDeps, fold: Fold): Set<Line> {
  const alike = lines.filter(hasFormOfHead)
  const names = alike.map(({ plain }) => headName(plain))
  // 妈妈 is born once, and writes more often
  const writes = (line: Line) => {
    const name = names[alike.indexOf(line)]
    return !!name && !!momentForm(line) && names.indexOf(name) !== names.lastIndexOf(name)
  }
  const isSure = (line: Line, i: number) =>
    isHead(line) &&
    (chatsBelow(lines, i) || tellsBelow(lines, i, deps, fold) || (writes(line) && !alike.includes(lines[i + 1]!)))
  const sure = lines.filter(isSure)
  // 爸爸 1988.12.3 寅时, 宝宝 2020.2.2 20:02, and a question below: whoever comes last in a list begins no chat
  const [first, ...more] = sure.filter(isDated)
  if (first && !more.length && lines.slice(0, lines.indexOf(first)).some(isDated)) sure.splice(sure.indexOf(first), 1)
  // all moments of a chat are written alike; births in it are not
  const forms = new Set(sure.map(momentForm))
  return new Set(alike.filter(line => forms.has(momentForm(line)) && (isHead(line) || writes(line))))
}

/** The text of a chat with nothing but names above its messages, for whoever might take a moment for a birth. */
export function withoutMoments(text: string, deps: ImportDeps, fold: Fold): string {
  const lines = text.split('\n').map(line => lineOf(line, fold))
  const heads = headsOf(lines, deps, fold)
  const told = (line: Line) => (heads.has(line) && momentForm(line) ? `${headName(line.plain)}:` : line.text)
  return heads.size ? lines.map(told).join('\n') : text
}

/** How a line writes its moment: 2024/3/5 14:22:31 is 0/0/0 0:0:0. */
function momentForm({ plain }: Line): string {
  return (MOMENT.exec(plain)?.[0] ?? '').replace(/\d+/g, '0').trim()
}

/** Whether the message below a line has a birth without a name of its own. */
function tellsBelow(lines: readonly Line[], at: number, deps: ImportDeps, fold: Fold): boolean {
  for (let i = at + 1; i < lines.length && i < at + 6; i++) {
    const { plain, dates, text } = lines[i]!
    if (!plain || isHead(lines[i]!)) return false
    if (dates.length) return !lines[at]!.dates.length || !nameOf(text, deps, fold)
  }
  return false
}

/** Whether the line below is chatter: words that say nothing of anybody. */
function chatsBelow(lines: readonly Line[], at: number): boolean {
  const { plain, dates } = lines[at + 1] ?? { plain: '', dates: [] }
  return lines[at]!.dates.length > 0 && plain.length > 6 && !dates.length && !marksIn(plain).marks.length
}

export function headName(plain: string): string {
  const match = HEAD.exec(plain)
  const name = (match ? (match[1] ?? match[4] ?? '') : plain.replace(/:$/, '')).replace(/\(.*/, '').trim()
  return wordsIn(name).length ? name : ''
}

/** 女儿 2016年11月10日7:28 北京 儿子 2018.11.5: a list of children, each with a date like that of a message. */
function isListed(rest: string, deps: ImportDeps): boolean {
  if (/^\s*(?:我|本人|老师|[您你]好|i\b|my\b)/i.test(rest) || !datesIn(rest).dates.length) return false
  return whoIn(rest, deps).marks.some(
    ({ kind, text }) => kind === 'role' || kind === 'name' || (kind === 'pronoun' && !/^(?:本人|自己)$/.test(text)),
  )
}

/** A message without the moment at which it was sent. */
export function withoutStamp(line: Line, deps: ImportDeps, fold: Fold): Line {
  const match = BEFORE_MESSAGE.exec(line.plain)
  if (!match) return line
  // 女命 1984.12.02 19:25 is nobody's message
  if (line.dates.some(({ from, days: [day] }) => from < match[0].length && day!.y < FIRST_NOTES)) return line
  const rest = line.plain.slice(match[0].length)
  // 弟弟 2014年2月18 17:30 姐姐 1986.12.14
  const isFamily = () => marksIn(match[1]!).marks.some(({ kind }) => kind !== 'pronoun')
  if (match[1] && match[2] && !match[0].includes('[') && (isFamily() || isListed(rest, deps))) return line
  const dates = datesIn(rest).dates.filter(date => isBirth(date, rest))
  const writer = /^[^\s:\d]{1,20}:\s*/.exec(rest)?.[0]
  // [2025-01-03 09:12:44] 李主管: 您好
  const isChatter = () => !marksIn(rest.slice(writer!.length)).marks.some(({ kind }) => kind !== 'pronoun')
  if (!dates.length && writer && (match[0].includes('[') || isChatter()))
    return lineOf(line.text.slice(match[0].length), fold)
  // the only date of a line is that of a birth
  if (!dates.length || (dates.length > 1 && !/[[:]\s*$|- $/.test(match[0]) && !match[0].includes('['))) return line
  const name = match[1] ?? match[4] ?? ''
  return lineOf(`${name} ${line.text.slice(match[0].length)}`.trim(), fold)
}
