/** Lines without labels: mostly one person each, but in a chat what belongs together is often sent in pieces. */
import { findDate } from './dates.ts'
import { lineFields } from './free_line.ts'
import { parsePillars } from './pillars.ts'
import type { ImportDeps } from './record.ts'
import type { Fold } from './texts.ts'

const DAY = '(?:\\d{4}[-/.年]\\d{1,2}[-/.月]\\d{1,2}日?|\\d{1,2}[-/.]\\d{1,2}[-/.]\\d{2,4})'
const CLOCK = '(?:[上下]午\\s*)?\\d{1,2}:\\d\\d'
/** When a message was sent: to the second, which nobody knows of a birth, or with its writer behind a dash. */
const SENT = new RegExp(
  `\\[?${DAY},?\\s+${CLOCK}(?::(?!00)\\d\\d(?:\\s*[ap]m)?\\]?|(?:\\s*[ap]m)?\\s+-(?=\\s[^:]+:\\s))`,
  'i',
)
/** Such a moment at a full minute, which counts only among others. */
const FULL = new RegExp(`\\[?${DAY},?\\s+${CLOCK}:00(?:\\s*[ap]m)?\\]?`, 'i')
/** Nothing but who writes: 张三： */
const WRITER = /^[^\s:：]{1,20}[:：]$/

/** The texts of a list, one for each person. */
export function personLines(text: string, deps: ImportDeps, fold: Fold): string[] {
  const tells = (line: string) => !!findDate(line, fold) || !!parsePillars(fold(line))
  // 张三 男 1990-5-6；李四 女 1991-5-6
  const peopleOf = (line: string) => {
    const parts = line.split(/[;；]/)
    const each = parts.length > 1 && parts.every(part => tells(part) && lineFields(part, deps, fold).name)
    return each ? parts : [line]
  }
  const groups: { head: string; writer: string; lines: string[] }[] = []
  const begin = (head = '', writer = '') => groups.push({ head, writer, lines: [] })
  begin()
  const isSent = SENT.test(text)
  for (const line of text
    .replace(/\r/g, '')
    .split('\n')
    .map(part => part.trim())) {
    const { head, lines } = groups[groups.length - 1]!
    if (line.startsWith('#')) continue
    if (!line) {
      if (!head || lines.length) begin()
      continue
    }
    let rest = line.replace(SENT, ' ').trim()
    if (rest === line && isSent && FULL.test(line)) {
      const alone = line.replace(FULL, ' ').trim()
      if (alone === lineFields(line, deps, fold).name) rest = alone
    }
    if (rest !== line && tells(rest)) lines.push(rest)
    else if (rest !== line || WRITER.test(line)) begin(line, rest.replace(/[:：]$/, ''))
    else lines.push(...peopleOf(line))
  }
  const isChat = groups.some(({ head, lines }) => head && lines.some(tells))
  return groups.flatMap(({ head, writer, lines }) => {
    const first = lines.findIndex(tells)
    if (first >= 0 && !lineFields(lines[first], deps, fold).name) {
      // a date that stands alone belongs to the words around it
      if (!lines.slice(first + 1).some(tells)) return [[writer, ...lines].join(' ').trim()]
      if (writer) return lines.map((line, i) => (i === first ? `${writer} ${line}` : line))
    }
    return head && !isChat ? [head, ...lines] : lines
  })
}
