/** Luck and years in a guide. */
import { html, type Markup } from '../../base/html.ts'
import { yearPillar } from '../../calendar/ganzhi.ts'
import { ppXiaoYunGz } from '../../chart/result/levels/pre_luck.ts'
import { qwdGz, qwdTag, qwdTb } from '../../documents/kit.ts'
import { shiShen } from '../../engine/elements.ts'
import { ganRel, zhiRel } from '../../engine/match/lookups.ts'
import { ZHI_BEN } from '../../engine/readings.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import type { Book } from './book.ts'
import { luckStart } from './facts.ts'
import { QWD_POS, qwdSsN } from './words.ts'

/**
 * Used for two ages: the starting age of a luck step, and the age by Chinese count in
 * yearsSection.
 */
const OLDEST = 100

/** The ten gods of a pillar: of its stem, and of the main stem in its branch. */
function godsOf(day: string, pillar: string): [string, string] {
  // A pillar is two characters, stem then branch. A branch has no ten god of its own here, so its
  // main stem is compared with the day stem instead.
  const below = ZHI_BEN[pillar.charAt(1) as keyof typeof ZHI_BEN]
  return [qwdSsN(shiShen(day, pillar.charAt(0))), qwdSsN(shiShen(day, below))]
}

/**
 * Gives '' when no luck step starts by the age limit, so that no empty table or heading appears.
 */
export function luckSection({ data, year, heading }: Book): Markup | '' {
  const { dayGan, pre, ex } = data
  const steps = data.daYun.filter(step => step.getStartAge() <= OLDEST).slice(0, 9)
  if (!steps.length) return ''
  const holds = steps.map(step => year >= step.getStartYear() && year <= step.getEndYear())
  // Both ends of a step count as inside, so two neighbouring steps may claim the same year. The
  // later one wins, as in luckOf, and -1 means that none holds it.
  const now = holds.lastIndexOf(true)
  // The period before the first step is shaded only if no step is, so at most one column is
  // marked.
  const before = pre && now < 0 && year >= pre.startYear && year <= pre.endYear
  // The column for the early years exists only when pre does. Every row goes through this helper,
  // which keeps the number of cells and the shaded column the same in all of them.
  const row = (label: string, first: Markup | string, cell: (step: (typeof steps)[number]) => Markup | string) =>
    html`<tr><th scope="row">${label}</th>${pre && html`<td${before && html` class="on"`}>${first}</td>`}${steps.map(
      (step, i) => html`<td${i === now && html` class="on"`}>${cell(step)}</td>`,
    )}</tr>`
  const pillar = (gz: string) =>
    html`<span class="g">${qwdGz(gz.charAt(0))}</span><span class="g">${qwdGz(gz.charAt(1))}</span>`
  // Without yunR the direction is '', and the filter in the heading then drops it together with
  // its separator.
  const way = ex.yunR ? (ex.yunR.forward ? qnT('顺行', 'forward') : qnT('逆行', 'reverse')) : ''
  // The note on shading appears only if a column is really shaded; a year outside the listed steps
  // and the early years has none.
  const shaded =
    now >= 0 || before
      ? qnT(
          `底色标出今年（${year}，以立春换年）所在的一步。`,
          `The shaded step contains this year (${year}, from Lichun). `,
        )
      : ''
  return html`<div class="qwd-keep">${heading(qnT('大运', 'Luck pillars'), [way, luckStart(data)].filter(Boolean).join(' · '))}<table class="qwd-rib"><tbody>${[
    row(qnT('起运岁', 'Age'), pre ? `${qnT('小运 ', 'Minor ')}${pre.startAge}–${pre.endAge}` : '', step =>
      String(step.getStartAge()),
    ),
    row(qnT('干支', 'Pillar'), qnT('逐年', 'yearly'), step => pillar(step.getGanZhi())),
    row(qnT('十神', 'Ten Gods'), '', step => {
      const [above, below] = godsOf(dayGan, step.getGanZhi())
      return html`${above}<br>${below}`
    }),
    row(qnT('起年', 'From'), pre ? String(pre.startYear) : '', step => String(step.getStartYear())),
  ]}</tbody></table><p class="qwd-note">${qnT(
    `每步十年；十神上为天干、下为地支本气。${shaded}只列到 100 岁。`,
    `Ten years per step; Ten Gods: stem above, branch main stem below. ${shaded}Listed up to age 100.`,
  )}</p></div>`
}

/**
 * Keyed by the kinds that zhiRel and ganRel return. A kind that is absent here gets no tag, so a
 * new relation stays invisible until it is added.
 */
const MEETS: Readonly<Record<string, readonly [zh: string, en: string]>> = {
  liuhe: ['合', 'combines'],
  banhe: ['半合', 'half-combines'],
  chong: ['冲', 'clashes'],
  xing: ['刑', 'punishes'],
  zixing: ['自刑', 'self-punishes'],
  hai: ['害', 'harms'],
  po: ['破', 'breaks'],
  anhe: ['暗合', 'hidden-combines'],
  he: ['合', 'combines'],
}

/** What a year's pillar is to those of the chart, pillar by pillar: its branch first, then its stem. */
function meetings({ data, n }: Book, gz: string): Markup[] {
  // Destructuring a string yields its characters, which TypeScript does not type as a pair, hence
  // the cast. It relies on gz being exactly two characters.
  const [stem, branch] = gz as unknown as [string, string]
  return Array.from({ length: n }, (_, i) => {
    const [zh, en] = QWD_POS[i]!
    // Builds the wording from the relation, the pillar, the part and the natal character: chong
    // with the year branch 子 reads 冲年支子, or 'clashes year branch 子'. Any word containing 合 takes
    // the style 'he', all others 'cl'.
    const tag = (kind: string, part: readonly [string, string], char: string) => {
      const word = MEETS[kind]
      if (!word) return null
      const text = qnT(`${word[0]}${zh}${part[0]}${char}`, `${word[1]} ${en.toLowerCase()} ${part[1]} ${char}`)
      return qwdTag(text, word[0].includes('合') ? 'he' : 'cl')
    }
    const [above, below] = [data.gans[i]!, data.zhis[i]!]
    // ganRel may name other relations too; just combinations and clashes of stems are let through,
    // in line with the note under the table.
    return [
      ...zhiRel(branch, below).map(({ t }) => tag(t, ['支', 'branch'], below)),
      ...ganRel(stem, above)
        .filter(({ t }) => t === 'he' || t === 'chong')
        .map(({ t }) => tag(t, ['干', 'stem'], above)),
    ].filter((found): found is Markup => found !== null)
  }).flat()
}

export function yearsSection(book: Book): Markup | '' {
  const { data, state, year, heading } = book
  // Other types of chart have no birth year to count ages from.
  if (state.type !== 'solar') return ''
  const born = state.bjSolar.y
  const title = heading(
    qnT('近十年流年', 'Annual pillars, next ten years'),
    qnT(
      '以立春换年；关系只列合冲刑害破',
      'years start at Lichun; only combinations, clashes, punishments, harms and breaks are listed',
    ),
  )
  // Age by Chinese count starts at 1 in the birth year. Someone born in 1925 is 100 in 2024 and
  // still gets the table; in 2025 the count is 101 and the note takes its place.
  if (year - born + 1 > OLDEST) {
    const note = qnT(
      '这张时间局的出生年距今已超过百年，不再列近十年流年。',
      'This chart was born more than a hundred years ago, so the next ten annual pillars are not listed.',
    )
    return html`${title}<p class="qwd-note">${note}</p>`
  }
  // A birth year later than the current year moves the start forward, so the age column never
  // falls below 1. No row is then marked as this year.
  const from = Math.max(year, born)
  // The six cells of a row must keep the order of the headings below.
  const rows = Array.from({ length: 10 }, (_, i) => {
    const y = from + i
    const gz = yearPillar(y)
    const tags = meetings(book, gz)
    const gods = godsOf(data.dayGan, gz)
    return [
      html`<b class="b">${y}</b>${y === year && html`<br><span class="qwd-sub qwd-red">${qnT('今年', 'this year')}</span>`}`,
      String(y - born + 1),
      html`<span class="qwd-gz">${qwdGz(gz)}</span>`,
      luckOf(book, y),
      qnEn() ? html`${gods[0]} /<br>${gods[1]}` : gods.join(' / '),
      tags.length ? html`${tags}` : html`<span class="qwd-sub">—</span>`,
    ]
  })
  const heads = [
    qnT('年份', 'Year'),
    qnT('虚岁', 'Age'),
    qnT('流年', 'Pillar'),
    qnT('大运', 'Luck'),
    qnT('十神（干 / 支）', 'Ten Gods (stem / branch)'),
    qnT('与原局', 'With the natal chart'),
  ]
  // Five widths for six columns: the last one, with the relations, is given none.
  const widths = qnT(['66px', '46px', '58px', '54px', '136px'], ['58px', '36px', '48px', '46px', '134px'])
  return html`<div class="qwd-keep">${title}${qwdTb(heads, rows, 'k h qwd-years', widths)}<p class="qwd-note">${qnT(
    '关系按干支关系的通行表：地支六合、半合、暗合、冲、刑、害、破，天干五合与四冲。只表示这一年的干支与原局某一柱相见，不作吉凶结论。',
    'Relations use the standard tables (branch harmonies, half and hidden combinations, clashes, punishments, harms, breaks; stem combinations and clashes). They only show which natal pillar the year meets, not good or bad fortune.',
  )}</p></div>`
}

/**
 * Searches all luck steps, not just the nine that luckSection lists. Where two steps meet in one
 * year, pop takes the later.
 */
function luckOf({ data: { daYun, pre } }: Book, year: number): Markup | string {
  const step = daYun.filter(luck => year >= luck.getStartYear() && year <= luck.getEndYear()).pop()
  if (step) return qwdGz(step.getGanZhi())
  if (!pre || year < pre.startYear || year > pre.endYear) return '—'
  // Minor luck is counted from 1: if pre starts in 1990, the year 1993 asks for the 4th. When no
  // pillar comes back, the label stands alone.
  const minor = ppXiaoYunGz(pre, year - pre.startYear + 1)
  return minor ? html`${qnT('小运', 'Minor')}<br>${qwdGz(minor)}` : qnT('小运', 'minor')
}
