/** The first chapter: every pair in a row of a table and in a few sentences. */
import { html, type Markup } from '../../base/html.ts'
import { shiShen } from '../../engine/elements.ts'
import { ganRel } from '../../engine/match/lookups.ts'
import type { Complement, HePanRelTag, HePanTrio } from '../../engine/match/types.ts'
import { type Segment, yearRanges } from './align.ts'
import { type Book, type PairFacts, type SummaryClass, summaryClass } from './book.ts'
import { body, none, note, tableHtml, tag } from './kit.ts'
import { dayBranches, relText, type Voice } from './voice.ts'

/** What the two day stems are to each other. */
export const dayStems = (voice: Voice, { a, b }: PairFacts): string[] =>
  ganRel(a.dg, b.dg).map(rel => relText(voice, rel, a.dg, b.dg, a.key, b.key))

/** Whether one character controls the other: in everyday Chinese the word says something worse, and is explained. */
export const isControl = ({ t }: HePanRelTag): boolean => t === 'ke'
/**
 * Looks at the day stems alone; control between branches does not count here.
 */
export const oneControls = ({ a, b }: PairFacts): boolean => ganRel(a.dg, b.dg).some(isControl)

/**
 * Chinese first, then English, since each pair is spread straight into the two arguments of t.
 */
const CLASS: Readonly<Record<SummaryClass, readonly [zh: string, en: string]>> = {
  quiet: ['直接的合冲不多', 'few direct relations'],
  heMore: ['合多于冲', 'more combining than clashing'],
  clashMore: ['冲多于合', 'more clashing than combining'],
  even: ['合冲参半', 'combining and clashing in balance'],
}

/** The years in which two people's luck holds them together, or strains. */
const years = ({ t }: Voice, luck: readonly Segment[], which: 'holds' | 'strains'): string =>
  yearRanges(luck, segment => segment[which]).join(t('、', ', ')) || t('无', 'none')

/** A pair in a few sentences. */
export function pairBrief(voice: Voice, facts: PairFacts): string {
  // The same facts as the pair's row in the table, written out, with the gods and the elements
  // added.
  const { pair, a, b, luck } = facts
  const { en, t, god, wx } = voice
  const join = (items: readonly string[], otherwise: string) => items.join(t('、', ', ')) || otherwise
  // The first argument is the one who looks: for 甲 and 己 the first name is 正财, the second 正官.
  // Swapping the order would turn the sentences below round.
  const [seen, sees] = [shiShen(a.dg, b.dg), shiShen(b.dg, a.dg)].map(name => (name ? god(name) : ''))
  const branches = dayBranches(voice, a, b).map(({ text }) => text)
  const { he, clash } = pair.counts
  const label = t(...CLASS[summaryClass(pair.counts)])
  // When both lack the element nobody gives it, so from and to are read only in the other case.
  const complement = (entry: Complement) =>
    entry.t === 'both'
      ? t(`两人都缺${entry.e}`, `both lack ${wx(entry.e)}`)
      : t(`${entry.to} 缺${entry.e}而 ${entry.from} 有`, `${entry.to} lacks ${wx(entry.e)} which ${entry.from} has`)
  const comp = pair.comp.map(complement)
  // Without luck by years both stay undefined; the sentences that use them are guarded by the same
  // luck.
  const [holding, straining] = luck ? [years(voice, luck, 'holds'), years(voice, luck, 'strains')] : []
  // The two languages are written out whole, as their sentences are built differently. They also
  // differ when there is nothing to say of the elements: English drops the sentence, Chinese
  // states that there is none.
  if (en) {
    return `${a.key} and ${b.key}: day stems ${join(dayStems(voice, facts), '')}; from ${a.key}’s side ${b.key} is ${seen}, from ${b.key}’s side ${a.key} is ${sees}. Day branches (spouse palace): ${join(branches, 'no direct relation')}. Overall ${he} combining and ${clash} clashing, ${label}.${
      comp.length ? ` Elements: ${comp.join('; ')}.` : ''
    }${luck ? ` Next 30 years, combining periods: ${holding}; clashing periods: ${straining}.` : ''}`
  }
  return `${a.key} 与 ${b.key}：日干上，${join(dayStems(voice, facts), '')}；以 ${a.key} 看 ${b.key} 为「${seen}」，以 ${b.key} 看 ${a.key} 为「${sees}」。日支（夫妻宫）${join(branches, `「${a.dz}」「${b.dz}」之间没有合冲刑害破`)}。全盘合类 ${he} 组、冲刑害破 ${clash} 组，${label}。${
    comp.length ? `五行上，${comp.join('；')}。` : '五行上没有一方缺、另一方旺的情况。'
  }${luck ? `未来 30 年里，运与对方日柱或彼此相合的年份：${holding}；相冲刑害的年份：${straining}。` : ''}`
}

/** How many patterns need all three, and of which kinds. */
function trioNote({ say, t }: Voice, { combos, xing, zhenghe, jiechong, tongguan }: HePanTrio): string {
  // The combinations arrive in one list and are parted by category; the other kinds have lists of
  // their own.
  const kinds = [
    [combos.filter(({ cat }) => cat === 'sanhe').length, t('三合', 'trine')],
    [combos.filter(({ cat }) => cat === 'sanhui').length, t('三会', 'directional frame')],
    [xing.length, t('三刑', 'triple punishment')],
    [zhenghe.length, t('争合', 'contested')],
    [jiechong.length, t('解冲', 'buffer')],
    [tongguan.length, t('通关', 'bridge')],
  ] as const
  // The total chooses the text, and kinds with a count of zero are left out of its parts. One 三合
  // and two 争合 give n = 3 and “三合 1、争合 2”.
  const n = kinds.reduce((sum, [count]) => sum + count, 0)
  const parts = kinds.filter(([count]) => count).map(([count, name]) => `${name} ${count}`)
  return (
    t('三人合看：', 'All three: ') +
    (n ? say('note trioSome', { n, parts: parts.join(t('、', ', ')) }) : say('note trioNone'))
  )
}

/**
 * The table comes first, then the pairs in sentences in the same order, with the notes that
 * explain words used in them.
 */
export function overviewChapter({ voice, match, pairs }: Book): Markup {
  const { t, say } = voice
  // Each row has six cells in the order of the heads below. A pair without luck by years says so
  // in the last cell, which is different from having years of which none combine.
  const rows = pairs.map(facts => {
    const { pair, a, b, luck } = facts
    const branches = dayBranches(voice, a, b)
    return [
      html`<b>${a.key} × ${b.key}</b>`,
      dayStems(voice, facts).join(t('；', '; ')),
      branches.length ? html`${branches.map(({ text, holds }) => tag(holds, text))}` : none(),
      html`<span class="hpr-he">${pair.counts.he}</span>`,
      html`<span class="hpr-cl">${pair.counts.clash}</span>`,
      luck ? years(voice, luck, 'holds') : t('无年份', 'n/a'),
    ]
  })
  const heads = [
    t('双方', 'Pair'),
    t('日干', 'Day stems'),
    t('日支（夫妻宫）', 'Day branches'),
    t('合', 'Comb.'),
    t('冲刑害破', 'Clash'),
    t('运来相合的年份', 'Combining years'),
  ]
  // Control is explained only when the day stems of at least one pair show it; otherwise the entry
  // is false and the filter removes it before the texts are joined.
  const words = [pairs.some(oneControls) && say('note controls'), say('note palace'), say('note strains')].filter(
    Boolean,
  )
  // Gathers the gods from both sides of every pair, each once, so that an explanation is not
  // repeated when several pairs share a god.
  const seen = new Set(pairs.flatMap(({ a, b }) => [shiShen(a.dg, b.dg), shiShen(b.dg, a.dg)]))
  // A god whose text is empty drops out in the filter, so only those with something to explain add
  // a sentence.
  const gods = [say('note sides'), ...Array.from(seen, god => say(`heavy ${god}`))].filter(Boolean)
  return html`${tableHtml('hpr-tbov', heads, rows)}${note(words.join(t('', ' ')))}${pairs.map(facts => body(pairBrief(voice, facts)))}${note(gods.join(t('', ' ')))}${match.trio && body(trioNote(voice, match.trio))}${note(say('note counted'))}`
}
