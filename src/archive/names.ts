/** The rules for names: which count as the same, how a taken one is made free, and how unnamed charts are called. */
import { html, type Markup } from '../base/html.ts'
import { cut, ppNameKey, ppNameTidy, two } from '../base/text.ts'
import type { ChartInput } from '../engine/chart_input.ts'
import { qnEn, qnT, qwL3 } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'

/** UTF-16 units that a name may have. */
export const NAME_MAX = 50

const OTHER = '（另一版本）'

/**
 * The name of a chart's other version, where two devices have changed the same. That of another version has the mark already,
 * perhaps with the number that it was given beside others. A long name is cut, and never its mark.
 */
export function otherVersionName(name?: string): string {
  const [own = ''] = (name ?? '').split(OTHER)
  return cut(own || '案主', NAME_MAX - OTHER.length) + OTHER
}

/** What a person without a name is called. */
export function ppNoName(): string {
  return qnT('案主', 'Case')
}

/** What stands before the number of an automatic name. */
export function ppCasePrefix(): string {
  return qnT('案主 #', 'Case #')
}

/** The number of an automatic name, else 0. */
export function ppCaseNo(name: unknown): number {
  const key = ppNameKey(name)
  const number = /^(?:案主|case)\s*#\s*(\d{1,6})(?!\d)/.exec(key) ?? /^案例\s*(\d{1,6})$/.exec(key)
  return number ? Number(number[1]) : 0
}

/** Whether the whole name is an automatic one. */
export function ppIsCaseName(name: unknown): boolean {
  return /^(?:案主|case)\s*#\s*\d{1,6}$/.test(ppNameKey(name))
}

/** The highest number among the automatic names of a list. */
export function ppCaseMax(records: readonly { name?: unknown }[]): number {
  return records.reduce((max, record) => Math.max(max, ppCaseNo(record.name)), 0)
}

/** The automatic name of a chart of the present moment, such as 即时盘 03-07 09:05. */
export function ppInstantName(input: ChartInput): string {
  return `${qwL3('即时盘', 'Now')} ${two(input.m)}-${two(input.d)} ${two(input.h)}:${two(input.mi)}`
}

export function ppIsInstantName(name: unknown): boolean {
  return /^(?:即时盘|即時盤|now) \d\d-\d\d \d\d:\d\d$/.test(ppNameKey(name))
}

/**
 * A name like the wanted one whose key is not taken. An empty or automatic name gives the next automatic one from
 * `nextCase`; any other is counted up. `counted` remembers how far, for who names thousands and frees none meanwhile.
 */
export function freeName(
  wanted: unknown,
  taken: (key: string) => boolean,
  nextCase: () => string,
  counted = new Map<string, number>(),
): string {
  const name = ppNameTidy(wanted)
  if (name && !taken(ppNameKey(name))) return name
  if (!name || ppIsCaseName(name)) {
    let drawn = nextCase()
    for (let i = 1; i < 9999 && taken(ppNameKey(drawn)); i++) drawn = nextCase()
    return drawn
  }
  const { base, gap, next } = countedName(name)
  const counter = ppNameKey(base) + gap
  let candidate = ''
  for (let n = Math.max(next, counted.get(counter) ?? 0); n < 99_999; n++) {
    const end = gap + n
    candidate = cut(base, NAME_MAX - end.length) + end
    counted.set(counter, n + 1)
    if (!taken(ppNameKey(candidate))) break
  }
  return candidate
}

/** How a name is counted up: 张三 2 and 张三2 go on with 3, all others begin with 2; dates and times are no counters. */
function countedName(name: string): { base: string; gap: string; next: number } {
  const [, base = '', gap = '', digits = ''] = /^(.*?)(\s*)(\d+)$/.exec(name) ?? []
  const counts = base !== '' && /^[1-9]\d?$/.test(digits) && (gap !== '' || !/[-./:：－．／]$/.test(base))
  return counts ? { base, gap: gap && ' ', next: Number(digits) + 1 } : { base: name, gap: ' ', next: 2 }
}

export interface Rename {
  id: string
  from: string
  to: string
}

/** What the user is told about records that were given new names; the first two are spelled out. */
export function ppTidyMsg(renames: readonly Rename[]): Markup {
  const n = renames.length
  const en = qnEn()
  const list = renames.slice(0, 2).map(({ from, to }, i) => {
    const [before, after] = [from && qnRaw(from), qnRaw(to)]
    return en
      ? html`${i > 0 && ', '}${before ? html`"${before}"` : '(unnamed)'} → "${after}"`
      : html`${i > 0 && '、'}${before ? html`「${before}」` : '未命名'}→「${after}」`
  })
  if (n > 2) {
    return en
      ? html`Tidied unnamed or duplicate records: ${list}, and ${n - 2} more`
      : html`已整理未命名或重名的记录：${list}等 ${n} 条`
  }
  return en
    ? html`Tidied ${n} unnamed or duplicate record${n > 1 && 's'}: ${list}`
    : html`已整理 ${n} 条未命名或重名的记录：${list}`
}

/** What the user is told when a chart had to be saved under another name. */
export function ppDupSavedMsg(name: string): Markup {
  const kept = qnRaw(name)
  return qnT(html`已有同名记录，已存为「${kept}」`, html`A record with this name exists — saved as "${kept}"`)
}
