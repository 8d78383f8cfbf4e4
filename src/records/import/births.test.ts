/**
 * How well births are read from texts as people write them. `BIRTHS=FILE` reads all texts of a file, also of
 * `fixtures/births.tsv`, and counts them; `SHOW=wrong` tells what went wrong.
 */
import { readFileSync } from 'node:fs'
import { isDeepStrictEqual } from 'node:util'
import { expect, test } from 'vitest'
import { analyze, type ImportRow } from '../../archive/import/analyze.ts'
import type { ImportedRecord } from '../../archive/import/shapes.ts'
import { solarOf } from '../../calendar/lunar.ts'
import { importDeps, loadPlaceTables, loadReader } from './services.ts'

await Promise.all([loadPlaceTables(), loadReader()])

/** All texts take a busy machine minutes: they are read in so many parts. */
const PARTS = 5

/** The texts tell ages and school years as they were then. */
const deps = () => ({ ...importDeps(), now: new Date(2026, 11, 24).getTime() })

/** What is asked of the user, by the part of the birth that it is about; on which side of midnight 子 was is asked by any reader. */
const ASKS: Readonly<Record<string, RegExp>> = {
  name: /^name_amb$/,
  gender: /^gender_default$/,
  date: /^(?:date_amb|date_which|cal_amb|year_amb)$/,
  time: /^(?:time_default|time_unknown|time_amb)$/,
}
const BRANCHES = '子丑寅卯辰巳午未申酉戌亥'

type Verdict = 'right' | 'asks' | 'wrong'

function asks({ issues }: ImportRow, part: string): boolean {
  return issues.some(({ code }) => ASKS[part]?.test(code))
}

function solarDay({ cal, y, m, d, leap }: ImportedRecord): string {
  const day = cal === 'lunar' ? solarOf({ year: y!, month: m!, day: d!, leap: !!leap }) : { y, m, d }
  return day ? [day.y, day.m, day.d].join('-') : ''
}

/** 1990-05-06 or L1990-05x-03 as a solar day. */
function expectedDay(text: string): string {
  const [, lunar, y, m, leap, d] = /^(L?)(\d+)-(\d+)(x?)-(\d+)$/.exec(text) ?? []
  const rec = { cal: lunar ? 'lunar' : 'solar', y: Number(y), m: Number(m), d: Number(d), leap: !!leap }
  return solarDay(rec as ImportedRecord)
}

function sameTime(expected: string, { h = 0, mi = 0 }: ImportedRecord): boolean {
  if (expected === '早子') return h === 0
  if (expected === '夜子') return h === 23
  const branch = BRANCHES.indexOf(expected)
  return branch < 0
    ? expected === [h, mi].map(n => String(n).padStart(2, '0')).join(':')
    : (((h + 1) / 2) | 0) % 12 === branch
}

/** One person: what was read against what a careful reader takes from the text. */
function judge(expected: string, row: ImportRow | undefined): [Verdict, string?] {
  const [name = '', gender = '', date = '', time = ''] = expected.split('|')
  if (!row) return ['wrong', 'lost']
  const { rec } = row
  if (!rec) return [date === '?' ? 'right' : 'asks', row.issues.map(({ code }) => code).join()]
  if (date.startsWith('G')) {
    const pillars = rec.gan?.map((stem, i) => stem + rec.zhi![i]!).join(' ')
    return [pillars === date.slice(1) ? 'right' : 'wrong', 'pillars']
  }
  const parts: [string, boolean, boolean][] = [
    ['gender', !gender, gender === (rec.gender ? 'm' : 'f')],
    ['date', date === '?', date !== '?' && solarDay(rec) === expectedDay(date)],
    ['time', time === '?', sameTime(time, rec)],
    [`name ${rec.name}`, false, name === '*' || name === rec.name],
  ]
  const found = parts.map(([part, open, same]): [Verdict, string] => {
    const asked = asks(row, part.split(' ')[0]!)
    return [open ? (asked ? 'right' : 'wrong') : asked ? 'asks' : same ? 'right' : 'wrong', part]
  })
  return found.find(([verdict]) => verdict === 'wrong') ?? found.find(([verdict]) => verdict === 'asks') ?? ['right']
}

function score(line: string): [Verdict, string] {
  const [text = '', ...people] = line.split('\t')
  const { rows } = analyze(text.replace(/\\n/g, '\n').replace(/\\t/g, '\t'), deps())
  // whoever comes twice is marked as known
  const isFirst = ({ rec }: ImportRow, i: number) => rows.findIndex(row => isDeepStrictEqual(row.rec, rec)) === i
  const real = rows.filter((row, i) => row.rec && isFirst(row, i))
  // whoever tells what was not used lets nothing in silently: neither that row, nor somebody who is missing
  const tellsLeft = (row: ImportRow) => row.issues.some(({ code }) => code === 'left_over')
  const verdictOf = (person: string, row: ImportRow | undefined): [Verdict, string?] =>
    (row ? tellsLeft(row) : real.some(tellsLeft)) ? ['asks', 'left_over'] : judge(person, row)
  // a line that is no person may stand there with its reason
  const free = new Set(real.length >= people.length ? real : rows.filter(({ lv }) => lv !== 'skip'))
  // whoever is read as they should be may stand anywhere
  const exact = people.map(person => {
    const row = Array.from(free).find(one => verdictOf(person, one)[0] === 'right')
    if (row) free.delete(row)
    return row
  })
  const isMore = real.length > people.length
  const others = Array.from(free)
  if (isMore) others.sort((a, b) => Number(tellsLeft(a)) - Number(tellsLeft(b)))
  const verdicts = people.map((person, i) => verdictOf(person, exact[i] ?? others.shift()))
  // that nothing was found is told
  if (!rows.length) verdicts.fill(['asks', 'nothing found'])
  // a person who is nobody may be there only with a question
  if (isMore) verdicts.push([others.every(tellsLeft) ? 'asks' : 'wrong', 'nobody'])
  const worst = (['wrong', 'asks', 'right'] as const).find(verdict => verdicts.some(([v]) => v === verdict))!
  const read = real.map(({ rec, issues }) => {
    const { name, gender, cal, y, m, d, h, mi, leap } = rec!
    return `${name}|${gender ? 'm' : 'f'}|${cal === 'lunar' ? 'L' : ''}${y}-${m}${leap ? 'x' : ''}-${d}|${h}:${mi} ${issues.map(({ code, v }) => (code === 'left_over' ? `${code} "${v}"` : code))}`
  })
  return [worst, `${verdicts.map(([v, why]) => `${v} ${why ?? ''}`).join(', ')}\n  ${line}\n  → ${read.join(' ## ')}`]
}

const { BIRTHS, SHOW } = process.env
const lines = readFileSync(BIRTHS ?? new URL('./fixtures/births.tsv', import.meta.url), 'utf8')
  .split('\n')
  .filter(line => line && !line.startsWith('#'))
const counts = { right: 0, asks: 0, wrong: 0 }
const told: string[] = []

test.each(Array.from({ length: PARTS }, (_, i) => i + 1))('births are read, part %i of the texts', part => {
  for (const line of lines.filter((_, i) => i % PARTS === part - 1)) {
    const [verdict, about] = score(line)
    counts[verdict]++
    if (verdict !== 'right') told.push(about)
  }
})

test('births are read as a careful reader takes them, and what is uncertain is asked', () => {
  const { right, asks, wrong } = counts
  const all = right + asks + wrong
  expect(all).toBe(lines.length)
  if (BIRTHS) {
    const shown = SHOW ? told.filter(text => text.includes(SHOW)) : []
    console.log(`${shown.join('\n')}\n${all} texts: ${right} right, ${asks} ask, ${wrong} wrong`)
    return
  }
  expect(right / all).toBeGreaterThan(0.85)
  expect(wrong / all, told.join('\n')).toBeLessThanOrEqual(0.01)
})

test('a family whose birthdays stand one below the other loses nobody, and one date tells how all are written', () => {
  const lists = [
    '爸爸 1958年3月12日\n妈妈 1960年8月15日\n姐姐 1985年10月2日\n我 1988年7月1日\n奶奶 1935年12月8日',
    'Mum 12 March 1958\nDad 5 August 1956\nEmma 2 October 1985\nTom 3 May 2015\nMe 1 July 1988',
    '小王 1960年8月15日\n小林 05/03/1990\n小周 06/07/1991\n小吴 08/09/1992\n阿康 05/06/1993',
  ]
  // the first date tells how the second one is written
  const [, sophie] = analyze('Mum 15/08/1960\nSophie 4/5/1990\nTom 6 May 1992', deps()).rows
  expect(sophie!.rec).toMatchObject({ m: 5, d: 4 })
  for (const list of lists) {
    const years = analyze(list, deps()).rows.map(({ rec }) => String(rec?.y))
    expect(years).toEqual(list.match(/\d{4}/g))
  }
})
