/** All stems and branches at a glance, and the stems that are hidden in the branches. */
import { html, type Markup } from '../../base/html.ts'
import { BRANCHES, HIDDEN_STEMS, STEMS } from '../../calendar/ganzhi.ts'
import { GAN_WX, QN_WX_EN, ZHI_WX } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { between, onCircle, place } from '../drawing.ts'
import { gzColorStr, readingOf, shortWord, termWord, wxWord } from '../words.ts'
import { GAN_FANG, GAN_JI, polarity, ZHI_INFO } from './facts.ts'

/**
 * Callers pass as many names as their rows have cells, the row head included: five for stems, six
 * for branches, four for hidden stems.
 */
const heads = (names: readonly string[]) =>
  html`<thead><tr>${names.map(name => html`<th scope="col">${termWord(name)}</th>`)}</tr></thead>`

/** A stem or branch at the head of its row, on English pages with its reading. */
const rowHead = (char: string) =>
  html`<th scope="row">${gzColorStr(char)}${qnEn() && html`<small>${readingOf(char)}</small>`}</th>`

export function tianGanTableHtml(): Markup {
  const rows = STEMS.map(
    stem =>
      html`<tr>${rowHead(stem)}<td>${wxWord(GAN_WX[stem])}</td><td>${shortWord(polarity(stem))}</td><td>${shortWord(GAN_FANG[stem])}</td><td>${GAN_JI[GAN_WX[stem]]}</td></tr>`,
  )
  return html`<h2 class="cap">十 天 干 · 一 览</h2>
<p class="note">十干各配阴阳、五行与方位，字色即五行。</p>
<table class="ruled gz-t gan">${heads(['天干', '五行', '阴阳', '方位', '气性'])}<tbody>${rows}</tbody></table>`
}

export function diZhiTableHtml(): Markup {
  const rows = BRANCHES.map(branch => {
    const { sx, fang, shi } = ZHI_INFO.get(branch)!
    return html`<tr>${rowHead(branch)}<td>${wxWord(ZHI_WX[branch])}</td><td>${shortWord(polarity(branch))}</td><td>${shortWord(sx)}</td><td>${shortWord(fang)}</td><td class="num">${shi}</td></tr>`
  })
  return html`<h2 class="cap">十 二 地 支 · 一 览</h2>
<p class="note">五行、阴阳、生肖、方位与时辰；所藏天干见下方藏干表。</p>
<table class="ruled gz-t">${heads(['地支', '五行', '阴阳', '生肖', '方位', '时辰'])}<tbody>${rows}</tbody></table>`
}

/**
 * Both the side of the viewBox and the measure handed to place, so that the characters in HTML and
 * the lines in SVG share their coordinates. RINGS does not grow with it: the outermost, 164,
 * leaves 11 between its characters' centres and the edge.
 */
const SIZE = 350
const CENTRE = SIZE / 2
/** How far branches and their hidden stems lie from the centre. */
const RINGS = [66, 104, 136, 164] as const

export function cangGanWheelSvg(): Markup {
  // Branches stand 30 degrees apart. 子, the first, is at 180, the bottom, as the note on the page
  // says; 午, with i = 6, comes to 360, the top. Ring 0 holds the branch, rings 1 to 3 its hidden
  // stems.
  const spot = (ring: number, i: number) => onCircle(CENTRE, RINGS[ring]!, 180 + 30 * i)
  // One stretch for each hidden stem, from the ring before it to its own: k = 0 goes from 66 to
  // 104, k = 2 from 136 to 164. A fourth stem would find no ring, so three are the limit.
  const rays = BRANCHES.map((branch, i) =>
    HIDDEN_STEMS[branch].map((_, k) => between(spot(k, i), spot(k + 1, i), k ? 11 : 14, k ? 9 : 12)),
  )
  const words = BRANCHES.map((branch, i) => {
    // Class and ring both follow from the place in the list, so HIDDEN_STEMS has to name the main
    // stem first.
    const hidden = HIDDEN_STEMS[branch].map(
      (stem, k) => html`<span class="q${k}" ${place(spot(k + 1, i), SIZE)}>${gzColorStr(stem)}</span>`,
    )
    return html`<b ${place(spot(0, i), SIZE)}>${gzColorStr(branch)}</b>${hidden}`
  })
  return html`<h2 class="cap">十 二 地 支 · 藏 干 图</h2>
<p class="note">内圈是地支，北在下。紧挨着的是本气，越往外依次是中气、余气；字色即五行。</p>
<div class="fig rays"><svg viewBox="0 0 ${SIZE} ${SIZE}" role="img" aria-label="十二地支藏干图"><circle class="hair" cx="${CENTRE}" cy="${CENTRE}" r="42"/><circle class="hair" cx="${CENTRE}" cy="${CENTRE}" r="85"/><path class="hair" d="${rays.flat().join('')}"/></svg>${words}<i ${place([CENTRE, CENTRE], SIZE)}>${qnT(html`地支<br>藏干`, html`Hidden<br>stems`)}</i></div>`
}

export function dzCangTableHtml(): Markup {
  const rows = BRANCHES.map(branch => {
    // Always three cells, whatever the branch hides, so that the columns stay under their heads; a
    // place without a stem reads as undefined and becomes a dash.
    const cells = [0, 1, 2].map(k => {
      const stem = HIDDEN_STEMS[branch][k]
      return stem
        ? html`<td>${gzColorStr(stem)}<small>${qnT(GAN_WX[stem], QN_WX_EN[GAN_WX[stem]])}</small></td>`
        : html`<td class="soft">—</td>`
    })
    return html`<tr><th scope="row">${gzColorStr(branch)}<small>${shortWord(ZHI_INFO.get(branch)!.sx)}</small></th>${cells}</tr>`
  })
  return html`<h2 class="cap">十 二 地 支 · 藏 干</h2>
<p class="note">本气最强，中气次之，余气最弱。天干在这里找到同类，便是通根。字色即所藏之干的五行。</p>
<table class="ruled gz-t cang">${heads(['地支', '本气 · 主', '中气', '余气'])}<tbody>${rows}</tbody></table>`
}
