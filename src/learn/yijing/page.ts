/** The Yijing page: from the taiji to the 64 hexagrams. */
import '../pages.css'
import './yijing.css'
import { actions } from '../../base/actions.ts'
import { html } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { QN_WX_EN } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'
import { withPart } from '../../shell/part.ts'
import { appToast } from '../../shell/toast.ts'
import type { Part } from '../parts.ts'
import { inChinese, shortWord } from '../words.ts'
import { yiLookupTable, yiYuanSvg } from './all_hexagrams.ts'
import { figure } from './figures.ts'
import { baGuaLeiXiangHtml, yiHoutianSvg, yiTaijiSvg, yiXiantianSvg } from './trigram_drawings.ts'
import { readingOf, type Trigram, YI_BA } from './trigrams.ts'

/**
 * Shared by the last part, which starts the loading early, and by the tap on a hexagram. A failure
 * of the early load is passed over silently, because nobody has asked for a text yet.
 */
const hexagram = loadOnce(() => import('./hexagram.ts'))

/**
 * Each part is a function, so importing the page does not yet build its drawings and tables.
 */
export const PARTS: readonly Part[] = [
  () => html`<h2 class="cap">太 极 生 八 卦</h2>
${yiTaijiSvg()}
<p class="prose">太极生两仪（<b class="yang-t">${shortWord('阳')}</b>·<b>${shortWord('阴')}</b>），两仪生四象（老阳·少阴·少阳·老阴），四象生八卦。</p>
<p class="prose">「一阴一阳之谓道」——《易·系辞》；加一画而倍生，伏羲先天之序由此而出。</p>`,
  () => html`<h2 class="cap">伏 羲 先 天 八 卦</h2>
${yiXiantianSvg()}
<p class="prose">太极生两仪，两仪生四象，四象生八卦——点八卦看属性。</p>
<p class="prose">天地定位（乾坤）· 水火不相射（坎离）· 山泽通气（艮兑）· 雷风相薄（震巽）</p>`,
  () => html`<h2 class="cap">文 王 后 天 八 卦</h2>
${yiHoutianSvg()}
<p class="prose">后天八卦言运行之用，方位合洛书九宫。</p>
<p class="prose">离南坎北 · 震东兑西 · 巽东南坤西南 · 艮东北乾西北</p>`,
  baGuaLeiXiangHtml,
  () => html`<h2 class="cap">伏 羲 六 十 四 卦 方 圆 图</h2>
<p class="note">外圆内方：圆图主天、乾上坤下阳息左阴消右；方图主地、左下乾起右上坤止。点任一卦看详情</p>
${yiYuanSvg()}`,
  () => {
    // the texts follow the page, so that they are there when one is tapped
    hexagram().catch(() => {})
    return html`${yiLookupTable()}
<p class="note foot">《周易》为群经之首，六十四卦经文据通行本，内容供文化学习参考。</p>`
  },
]

/** A trigram in short; another word is passed over. */
function yiTrigInfo(name: Trigram): void {
  // The name comes from a data attribute and is merely cast to Trigram, so the lookup is the real
  // check: an unknown or absent value ends here without a toast.
  const info = YI_BA.get(name)
  if (!info) return
  const { b, nat, wx, xt, en } = info
  const number = qnT(`先天数 ${xt}`, `Early Heaven ${xt}`)
  // The reading is added on English pages alone. On Chinese pages 震 gives 震 · 雷 · 木 and 先天数 4.
  appToast(
    html`<span class="trigram">${figure(b)} ${inChinese(name)}${qnT('', ` ${readingOf(name)}`)} · ${qnT(`${nat} · ${wx}`, `${en[0]} · ${QN_WX_EN[wx]}`)}　${number}</span>`,
  )
}

// Registered when this module is imported, which covers the buttons of the rings, the circle, the
// square and the table. `data-n` is text and becomes a number here; if it is absent, the result is
// NaN, for which yiHexDetail() opens nothing.
actions('tap', {
  yiTrigInfo: el => yiTrigInfo(el.dataset.trigram as Trigram),
  yiHexDetail: el => withPart(hexagram, ({ yiHexDetail }) => yiHexDetail(Number(el.dataset.n))),
})
