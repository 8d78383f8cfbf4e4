/**
 * The in-depth report on a match: one article of markup, for the screen and for paper. It states facts, then the rule behind
 * each, then how tradition reads it; it gives no score and no verdict.
 */
import { html, type Markup } from '../../base/html.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import { QN_WX, WX_VAR } from '../../engine/elements.ts'
import type { HePanResult } from '../../engine/match/types.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { type Book, bookOf } from './book.ts'
import type { HePanReportContext } from './context.ts'
import { body, list, personLabel, tableHtml } from './kit.ts'
import { meeting } from './meeting.ts'
import { overviewChapter } from './overview.ts'
import { pairChapter } from './pair.ts'
import { personSection } from './person.ts'
import { trioChapter } from './trio.ts'
import { CATS, catName, hiddenTable, stemLabel, type Voice } from './voice.ts'

export type { HePanReportContext } from './context.ts'

/** The version of the rules, printed on the cover. */
const RULES = 2

/**
 * A chapter as data. The list is built first and each content is called afterwards, once the
 * chapter's place in the list, and so its number, is known.
 */
interface Chapter {
  /**
   * Used twice: as the id of the chapter's section and as the data-go of its button in the
   * contents. The two must stay equal, and no two chapters may share one.
   */
  id: string
  /** In the contents, and over the chapter where that differs. */
  title: Markup | string
  /**
   * Left out where the title will do for both: the loop over the chapters takes the title as its
   * default.
   */
  heading?: Markup | string
  /** Its number is part of those of its sections. */
  content(number: number): Markup
}

/**
 * The book is gathered once and shared by every chapter. Labels, contents and chapters are all
 * mapped from the same array, so position alone keeps them in step; a chapter added in the middle
 * renumbers those after it.
 */
export function build(match: HePanResult, context: HePanReportContext): Markup {
  const book = bookOf(match, context)
  const { voice } = book
  const chapters = chaptersOf(book)
  // The numerals reach ten, and charAt gives an empty string beyond that. Four fixed chapters,
  // three pairs and the trio make eight.
  const labels = chapters.map((_, i) => voice.t(`第${'一二三四五六七八九十'.charAt(i)}章`, `Chapter ${i + 1}`))
  const contents = chapters.map(({ id, title }, i) => {
    // In Chinese the entry carries the whole label, as 第一章; in English just the number, as 1.
    const entry = html`<span>${voice.t(labels[i]!, String(i + 1))}</span><b>${title}</b>`
    return context.print
      ? html`<p class="hpr-tocr">${entry}</p>`
      : html`<button data-tap="hpReportGo" data-go="${id}">${entry}</button>`
  })
  // Each content gets i + 1, the same number that its label shows, so that sections such as 2.1
  // agree with the heading above them.
  return html`<article class="hpr">${cover(book)}${meeting(book)}
<section class="hpr-read"><h2 class="hpr-rt serif">${voice.t('阅读说明', 'How to read')}</h2><p>${voice.say('note guide')}</p></section>
<nav class="hpr-toc" aria-label="${voice.t('目录', 'Contents')}"><h2 class="hpr-rt serif">${voice.t('目 录', 'Contents')}</h2>${contents}</nav>
${chapters.map(
  ({ id, title, heading = title, content }, i) =>
    html`<section class="hpr-ch" id="${id}"><h2 class="hpr-cht serif"><span class="hpr-chn">${labels[i]}</span>${heading}</h2>${content(i + 1)}</section>`,
)}</article>`
}

function chaptersOf(book: Book): Chapter[] {
  const { voice, match, pairs } = book
  const { t, say } = voice
  const { trio } = match
  return [
    { id: 'hpr-ov', title: t('总览', 'Overview'), content: () => overviewChapter(book) },
    {
      id: 'hpr-people',
      title: t('各人底色', 'Each person'),
      // People are numbered inside the chapter: as the second chapter it gives 2.1, 2.2 and so on,
      // in the order of the match.
      content: n => html`${match.people.map((person, i) => personSection(voice, person, `${n}.${i + 1}`))}`,
    },
    ...pairs.map(
      (facts): Chapter => ({
        id: `hpr-${facts.a.key}${facts.b.key}`,
        title: html`${personLabel(facts.a)} × ${personLabel(facts.b)}`,
        heading: html`${personLabel(facts.a)} <span class="hpr-x2">×</span> ${personLabel(facts.b)}`,
        content: n => pairChapter(book, facts, n),
      }),
    ),
    ...(trio
      ? [
          {
            id: 'hpr-trio',
            title: t('三人格局', 'All three'),
            heading: t('三人格局', 'All three together'),
            // The trio is a const taken out of the match, so the check above still holds inside
            // this function, which runs later.
            content: () => trioChapter(book, trio),
          },
        ]
      : []),
    {
      id: 'hpr-rules',
      title: t('规则附录', 'Rules'),
      heading: t('规则附录', 'Appendix: rules used'),
      content: () => rulesAppendix(voice),
    },
    { id: 'hpr-note', title: t('声明', 'Notice'), content: () => body(say('note notice')) },
  ]
}

function cover({ voice, match, context }: Book): Markup {
  const { t } = voice
  const { mast, date } = context
  // The first n pillars are printed and the rest become a dash: with n = 3 the fourth place, the
  // hour, shows —. Four places are drawn either way, so the rows line up.
  const pillars = (gz: readonly string[], n: number) =>
    html`${[0, 1, 2, 3].map(i => html`${i > 0 && ' '}<span class="hpr-nw serif">${i < n && gz[i] ? coloured(gz[i]) : '—'}</span>`)}`
  // The cells follow the order of the heads below; a column must be added to both.
  const rows = match.people.map(({ key, name, gender, gz, n, dg }) => [
    html`<b>${key}</b>`,
    qnRaw(name),
    gender ? t('乾', 'M') : t('坤', 'F'),
    pillars(gz, n),
    stemLabel(voice, dg),
  ])
  const heads = [t('位', ''), t('姓名', 'Name'), t('乾坤', 'Sex'), t('四柱', 'Pillars'), t('日主', 'Day master')]
  const strip = QN_WX.map(e => html`<i style="background:${WX_VAR[e]}"></i>`)
  const title = html`<div class="hpr-strip wx">${strip}</div><div class="hpr-title"><span class="hpr-seal serif" lang="zh-Hans" aria-hidden="true">青梧道</span><div><h1 class="hpr-t serif">${t('合盘深度报告', 'In-depth Comparison Report')}</h1><p class="hpr-brand">${t('青梧道 · 时间局合盘', 'QingWu Dao · Time Chart Match')}</p></div></div><div class="hpr-rule"></div>`
  // The date goes unprinted when a mast stands in for the title, and when it is empty.
  const made = mast || !date ? '' : t(`生成于 ${date} · `, `Generated ${date} · `)
  return html`<header class="hpr-cover">${mast ?? title}${tableHtml('hpr-tbp', heads, rows)}<p class="hpr-meta">${made}${t(`通用场景 · 规则版本 ${RULES}`, `General scene · rules v${RULES}`)}</p></header>`
}

/**
 * Each key is looked up twice, as the name and as the text of an appendix entry, so a new one
 * needs both.
 */
const APPENDIX = ['十神', '旺相休囚死', '藏干', '柱位', '时辰未知']

function rulesAppendix(voice: Voice): Markup {
  const { t, say } = voice
  const item = (name: string, text: string) => html`<b>${name}</b>${t('：', ': ')}${text}`
  const cang = hiddenTable(voice)
  return list([
    ...CATS.map(cat => item(catName(voice, cat), say(`rule ${cat}`))),
    ...APPENDIX.map(key => item(say(`appendix-name ${key}`), say(`appendix ${key}`, { cang }))),
  ])
}
