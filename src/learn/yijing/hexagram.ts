/** One hexagram: its figure, the texts of the book, what they say today, and a folk verse. Loaded with its texts. */
import { html, type Markup } from '../../base/html.ts'
import { QN_WX_EN } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { CHINESE, inChinese } from '../words.ts'
import { classical } from './classical.ts'
import { figure } from './figures.ts'
import meanings from './meanings.txt?raw'
import { naJia, palaceOf } from './palaces.ts'
import { type Hexagram, linesOf, readingOf, type Trigram, YI_BA, YI_BASE, yiFullName } from './trigrams.ts'
import verses from './verses.txt?raw'
import zhouyi from './zhouyi.txt?raw'

/**
 * The texts of one hexagram. Its index in the list is the hexagram's number less one.
 */
interface HexagramTexts {
  /** Judgment, great image, and the six lines from the bottom up. */
  readonly tuan: string
  readonly xiang: string
  /**
   * In the same order as linesOf(), so that one index gives both a line and its text.
   */
  readonly yao: readonly string[]
  /** For the case that all lines move: 乾 and 坤 alone have it. */
  readonly yong: string | undefined
  /** What it says, in Chinese and English. */
  readonly yi: readonly [string, string]
  /** The folk verse. */
  readonly shi: readonly string[]
}

/**
 * Splits a text into rows of fields and drops the first field: `a | b | c` becomes b and c. Rows
 * are matched by position, not by that first field.
 */
const rowsOf = (text: string) =>
  text
    .trim()
    .split('\n')
    .map(line => line.split(' | ').slice(1))

/** The texts in the order of the book. */
export function hexagramTexts(): HexagramTexts[] {
  // The three texts are joined by row number, so they need the same rows in the same order. A row
  // too few in the meanings throws while this module loads; one too few in the verses shows up
  // when that hexagram is opened.
  const [ours, folk] = [rowsOf(meanings), rowsOf(verses)]
  // After the judgment and the image come six lines; a seventh, where there is one, becomes
  // `yong`, which is undefined otherwise.
  return rowsOf(zhouyi).map(([tuan = '', image, ...lines], i) => {
    const [chinese = '', english = ''] = ours[i]!
    return {
      tuan,
      xiang: `象曰：${image}`,
      yao: lines.slice(0, 6),
      yong: lines[6],
      yi: [chinese, english],
      shi: folk[i]!,
    }
  })
}

/**
 * Parsed once, when the module is loaded, and then shared by all dialogs.
 */
const YI_DATA = hexagramTexts()

/**
 * Takes the number in the book, counted from 1. Zero, NaN or a number past the end finds no
 * hexagram, and no dialog opens.
 */
export function yiHexDetail(number: number): void {
  const hexagram = YI_BASE[number - 1]
  if (!hexagram) return
  void appDialog({
    type: 'info',
    message: html`<div class="hex">${head(hexagram)}${texts(hexagram, YI_DATA[number - 1]!)}</div>`,
    wide: true,
    compact: true,
  })
}

function head(hexagram: Hexagram): Markup {
  const { number, name, lower, upper, pinyin, en } = hexagram
  // The inner `en` is the trigram's list, of which the first word is its image; the outer one is
  // the hexagram's English name, used in the title below.
  const trigram = (part: string, of: Trigram) => {
    const { b, nat, en } = YI_BA.get(of)!
    return html`<p>${part} ${figure(b)}${inChinese(of)}${qnT(`（${nat}）`, ` ${readingOf(of)} (${en[0]})`)}</p>`
  }
  // The element in the tags is that of the palace, not of the upper or lower trigram. With 乾 below
  // and 坤 above, the palace is 坤, the element 土 and the stems 内甲外癸.
  const palace = palaceOf(hexagram)
  const { wx } = YI_BA.get(palace)!
  const tags = qnT<readonly (Markup | string)[]>(
    [`第 ${number} 卦`, `${palace}宫`, `五行 ${wx}`, `纳甲 ${naJia(hexagram)}`],
    [
      `No. ${number}`,
      html`Palace\u00a0${inChinese(palace)}`,
      QN_WX_EN[wx],
      html`Najia\u00a0${inChinese(naJia(hexagram))}`,
    ],
  )
  const fullName = qnT(`${yiFullName(hexagram)}卦 · 第 ${number} 卦`, `${en} · Hexagram ${number}`)
  return html`<div class="hex-head">${figure(linesOf(hexagram))}<div><h2><b ${CHINESE}>${name}卦</b> <small>${pinyin}</small></h2><p class="link">${fullName}</p>${trigram(qnT('上卦', 'Upper'), upper)}${trigram(qnT('下卦', 'Lower'), lower)}</div></div>
<p class="tags">${tags.map(tag => html`<span class="tag">${tag}</span>`)}</p>`
}

function texts(hexagram: Hexagram, { tuan, xiang, yao, yong, yi, shi }: HexagramTexts): Markup {
  const lines = linesOf(hexagram)
  // Each text is paired with its line before the order is turned, since both count from the
  // bottom. reverse() works on the new array from map(), so the shared YI_DATA keeps its order.
  const fromTop = yao.map((text, i) => html`<li>${figure([lines[i]!])}<span>${classical(text)}</span></li>`).reverse()
  const meaning = html`<h3>象意</h3><p class="prose">${qnT(yi[0], yi[1])}</p>`
  // English readers get it before the Chinese lines
  return html`${qnEn() && meaning}<h3>卦辞</h3><p class="book">${classical(tuan)}</p>
<h3>大象</h3><p class="book">${classical(xiang)}</p>
<h3>爻辞（上 → 下）</h3><ul class="yaos">${yong && html`<li class="link"><i></i><span>${classical(yong)}</span></li>`}${fromTop}</ul>
${!qnEn() && meaning}
<h3>卦象诗</h3><div class="upright" ${CHINESE}>${shi.map(line => html`<p>${line}</p>`)}</div><p class="note under">民间通书《卦象》传统断诗 · 趣味参考</p>
<p class="note">经文据《周易》通行本，即《十三经注疏》与朱熹《周易本义》所传，内容供文化学习参考。</p>`
}
