/** Thirty years of two people's luck, as one ruler and as a table. */
import { html, type Markup } from '../../base/html.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import type { HePanPerson } from '../../engine/match/types.ts'
import { badge } from '../../people/words.ts'
import { type Segment, span, YEARS, yearRanges } from './align.ts'
import type { Book, PairFacts } from './book.ts'
import { none, note, reading, rule, tableHtml, tag } from './kit.ts'
import { type Phrase, pillarRels } from './voice.ts'

const tags = (phrases: readonly Phrase[]): Markup =>
  phrases.length ? html`${phrases.map(({ text, holds }) => tag(holds, text))}` : none()

const pillar = (gz: string): Markup => (gz ? html`<b class="serif">${coloured(gz)}</b>` : none())

/**
 * With segments by year the two lucks are set on a common ruler; without them each person's steps
 * are listed by number. The rule and the reading close both forms, the reading being worded from
 * the two day pillars, at index 2.
 */
export function luckSection(book: Book, facts: PairFacts): Markup {
  const { voice } = book
  const { say, sayOf } = voice
  const [a, b] = [facts.a.gz[2]!, facts.b.gz[2]!]
  return html`${facts.luck ? byYear(book, facts, facts.luck) : bySteps(book, facts)}${rule(voice, say('by 大运'))}${reading(voice, sayOf('note luckReading', a, b))}`
}

function byYear({ voice, luckOf }: Book, { a, b }: PairFacts, luck: readonly Segment[]): Markup {
  const { t, say } = voice
  // An empty pillar has two meanings. Before the year of the person's first step, luck has not
  // begun: if it starts in 2030, a segment from 2026 says 未起运. In any later segment it is a plain
  // dash. The first step and its year are looked at only when the pillar is empty, and must exist
  // then.
  const stands = (person: HePanPerson, gz: string, from: number) =>
    !gz && from < luckOf(person)[0]!.y! ? none(t('未起运', '—')) : pillar(gz)
  const rows = luck.map(({ from, to, a: one, b: other, ab, ba, both }) => [
    html`<b>${span(from, to)}</b>`,
    stands(a, one, from),
    stands(b, other, from),
    tags(ab),
    tags(ba),
    tags(both),
  ])
  const heads = [
    t('年份', 'Years'),
    t(`${a.key}运`, `${a.key} luck`),
    t(`${b.key}运`, `${b.key} luck`),
    t(`${a.key}运 × ${b.key}日柱`, `${a.key} luck × ${b.key} day`),
    t(`${b.key}运 × ${a.key}日柱`, `${b.key} luck × ${a.key} day`),
    t('两运之间', 'Between lucks'),
  ]
  // Holding and straining are asked separately, so one segment can stand in both lists. With no
  // year at all the text says so instead of leaving a blank.
  const ranges = (holds: boolean) =>
    yearRanges(luck, segment => (holds ? segment.holds : segment.strains)).join(t('、', ', ')) ||
    t('30 年内没有', 'none in 30 years')
  return html`${ruler(voice.t, a.key, b.key, luck)}${tableHtml('hpr-tbdy', heads, rows)}
<div class="hpr-win"><p>${tag(true, t('相合的年份', 'Combining years'))}${ranges(true)}</p><p>${tag(false, t('相冲刑害的年份', 'Clashing years'))}${ranges(false)}</p></div>${note(say('note bothLists'))}`
}

/** One's luck above, the other's below; between them a green line while they hold and a red one while they strain. */
function ruler(t: (zh: string, en: string) => string, a: string, b: string, luck: readonly Segment[]): Markup {
  // Needs at least one segment, in order of years; every position is measured from this year.
  const first = luck[0]!.from
  const share = (years: number) => Number(((years / YEARS) * 100).toFixed(2))
  // The last year is included, hence the + 1: 2026 to 2035 is ten years, a third of the width,
  // 33.33%. Without it a gap of a year would open after each block.
  const place = (from: number, to: number) => `left:${share(from - first)}%;width:${share(to - from + 1)}%`
  // Neighbouring segments with the same pillar become one block, since a segment may end for a
  // reason that does not touch this person: 2026–2030 and 2031–2035 under one pillar are drawn as
  // 2026–2035. This works only while the segments are in order.
  const lane = (key: string, of: (segment: Segment) => string) => {
    const steps: { gz: string; from: number; to: number }[] = []
    for (const segment of luck) {
      const last = steps[steps.length - 1]
      if (last?.gz === of(segment)) last.to = segment.to
      else steps.push({ gz: of(segment), from: segment.from, to: segment.to })
    }
    // A block of one or two years keeps its place but is left without characters: 2026 to 2027
    // differs by 1 and stays blank, 2026 to 2028 by 2 and is labelled.
    const pillars = steps.map(
      ({ gz, from, to }) => html`<b style="${place(from, to)}">${to - from > 1 && coloured(gz)}</b>`,
    )
    return html`<div class="ln">${badge(key)}${pillars}</div>`
  }
  const line = (word: string, cls: string, passes: (segment: Segment) => boolean) =>
    html`<div class="mk2"><em>${word}</em>${luck.filter(passes).map(({ from, to }) => html`<i class="${cls}" style="${place(from, to)}"></i>`)}</div>`
  // The last mark is the final year and not the one after it, so from 2026 they read 2026, 2036,
  // 2046, 2055. It is set at the right edge, where its share would put it at 96.67%.
  const marks = [0, 10, 20, YEARS - 1].map(
    years => html`<span style="left:${years === YEARS - 1 ? 100 : share(years)}%">${first + years}</span>`,
  )
  const label = t(
    '未来 30 年：两人的大运，与相合、相冲刑害的年份',
    'Next 30 years: both people’s luck, with combining and clashing years',
  )
  return html`<figure class="hpr-30 wx" role="img" aria-label="${label}"><p class="ax">${marks}</p>${lane(a, segment => segment.a)}${line(t('合', '+'), 'h', ({ holds }) => holds)}${line(t('冲', '−'), 'c', ({ strains }) => strains)}${lane(b, segment => segment.b)}</figure>`
}

function bySteps({ voice, luckOf }: Book, { a, b }: PairFacts): Markup {
  const { t, say } = voice
  const table = (owner: HePanPerson, other: HePanPerson) => {
    const day = other.gz[2]!
    // At most the first eight steps, counted from 1, each compared with the day pillar of the
    // other person.
    const rows = luckOf(owner)
      .slice(0, 8)
      .map(({ g }, i) => [String(i + 1), pillar(g), tags(pillarRels(voice, g, day))])
    const heads = [
      t('步', 'Step'),
      t(`${owner.key} 的运`, `${owner.key} luck`),
      t(`与 ${other.key} 日柱「${day}」`, `vs ${other.key} day ${day}`),
    ]
    // Somebody without steps gets no table, rather than one with heads and no rows.
    return rows.length > 0 && tableHtml('hpr-tb3 hpr-tbst', heads, rows)
  }
  return html`${table(a, b)}${table(b, a)}${note(say('note noYears'))}`
}
