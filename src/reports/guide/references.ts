/** The end of a guide: old texts that speak of this chart, and the terms it has used. */
import { html, type Markup } from '../../base/html.ts'
import { characters, qwdColophon } from '../../documents/kit.ts'
import { wxOf } from '../../engine/elements.ts'
import { inScript, qnEn, qnT } from '../../i18n/lang.ts'
import type { Book } from './book.ts'
import { greatPlan, qwdKb, qwdWxN, stemVerse, termName } from './words.ts'

/** A verse of short clauses stands upright, a clause a column; everything else lies. */
function verse(title: string, text: string, gloss: string): Markup {
  // A closing 。 makes the split yield an empty last piece; filter(Boolean) drops it, or the verse
  // would get an empty column.
  const clauses = text.split(/[，。]/).filter(Boolean)
  // A single long clause lays the whole verse flat: 五行者 has 3 characters, but 本乎天地之间而不穷者也 has 11,
  // over the limit of 8. In English nothing stands upright.
  const upright = !qnEn() && clauses.every(clause => clause.length <= 8)
  const columns = clauses.map(clause => html`<i>${characters(inScript(clause))}</i>`)
  return html`<div class="qwd-verse">${upright && html`<div class="q">${columns}</div>`}<div class="e"${!upright && html` style="padding-left:0"`}><p class="t">${title}</p>${!upright && html`<p class="qe">${text}</p>`}<p class="m">${gloss}</p></div></div>`
}

export function classicsSection({ data, heading }: Book): Markup {
  const { dayGan, ex } = data
  const [day, most] = [qwdWxN(wxOf(dayGan)!), qwdWxN(ex.dom)]
  // Null when there is no verse for this stem; the filter below then drops that entry instead of
  // printing an empty one.
  const own = stemVerse(dayGan)
  const verses = [
    verse(
      qnT(`《尚书·洪范》· 论${most}（本盘最旺）`, `Book of Documents · Great Plan — on ${most} (strongest here)`),
      ...greatPlan(ex.dom),
    ),
    own &&
      verse(
        qnT(
          `《滴天髓·论十干》· 论${dayGan}${day}（日主）`,
          `Ditian Sui · the ten stems — on ${dayGan} ${day} (day master)`,
        ),
        ...own,
      ),
    verse(
      qnT('《穷通宝鉴·调候》', 'Qiongtong Baojian · climate'),
      qnT(
        '五行者，本乎天地之间而不穷者也，故谓之行。',
        'The five elements have their root between heaven and earth and never run out; that is why they are called xing, what goes on.',
      ),
      qnT(
        '调候即调和命局之寒暖燥湿；本盘「调候用神」见上文。',
        'Adjusting evens out cold, warmth, dryness and damp in a chart; see the climate stems above.',
      ),
    ),
  ].filter((found): found is Markup => !!found)
  const title = heading(
    qnT('经典参考', 'Classical references'),
    qnT('摘自公有领域古籍，按本盘自动选取', 'public-domain classics, chosen for this chart'),
  )
  // The heading shares a block with the first verse. That one is always there, because the Great
  // Plan entry is built without a condition.
  return html`<div class="qwd-keep">${title}${verses[0]}</div>${verses.slice(1)}`
}

/** The last entries stay with the colophon, which never stands alone on a page. */
export function glossaryAndEnd({ data, state, n, heading }: Book): Markup {
  const { ex, gender } = data
  // yearsSection makes the same test on the type, so the words for luck and annual pillars are
  // explained only where a birth date exists.
  const dated = state.type === 'solar' ? ['胎元', '命宫', '身宫', '调候用神', '大运', '流年'] : []
  const terms = [
    '主星',
    '藏干',
    '星运',
    '自坐',
    '空亡',
    '纳音',
    '神煞',
    ...dated,
    gender ? '元男' : '元女',
    ...ex.xingYun.slice(0, n),
    ...ex.ziZuo.slice(0, n),
    ...ex.nayin.slice(0, n),
  ]
  // Pillars can share a stage or a nayin, so the Set keeps each term once, in order of first use.
  // A term for which qwdKb has no text in the page's language is left out.
  const entries = Array.from(new Set(terms))
    .filter(qwdKb)
    .map(term => html`<div><b>${termName(term)}</b>${qwdKb(term)}</div>`)
  const { length } = entries
  // The number of entries before the closing block, always even: an odd total leaves one entry for
  // the end, an even total two. Both 15 and 16 entries give 14; no entries give 0.
  const held = length - (length % 2 ? 1 : Math.min(2, length))
  const list = (some: readonly Markup[]) => some.length > 0 && html`<div class="qwd-dl">${some}</div>`
  const first = entries.slice(0, Math.min(2, held))
  // With 16 entries, the first two stand with the heading, the next twelve follow freely, and the
  // last two share a block with the colophon.
  return html`${
    length > 0 &&
    html`<div class="qwd-keep">${heading(qnT('术语小释', 'Glossary'), qnT('只收本说明书里出现的', 'terms used in this guide'))}${list(first)}</div>${list(entries.slice(first.length, held))}`
  }<div class="qwd-keep">${list(entries.slice(held))}${qwdColophon()}</div>`
}
