/** The 24 solar terms as knowledge: their months, their first pentad, what to do in them. */
import { html, type Markup } from '../../base/html.ts'
import { BRANCHES } from '../../calendar/ganzhi.ts'
import { PENTADS } from '../../calendar/pentads.ts'
import { QW_JQ_EN } from '../../calendar/terms.ts'
import { qnT } from '../../i18n/lang.ts'
import { CHINESE, inkOf, inTwo } from '../words.ts'
import terms from './year.txt?raw'

/**
 * Name, usual days, the state of the qi and a word of advice, 立春 first; then what nature shows, the qi and the advice in
 * English.
 */
const JIEQI = terms
  .trim()
  .split('\n')
  .map(line => line.split(' | '))

const SEASONS = ['木', '火', '金', '水']

export function jieQiTableHtml(): Markup {
  const rows = JIEQI.map(([name, days, qi = '', advice, sight, qiEn, adviceEn], i) => {
    const [season, month] = [Math.floor(i / 6), Math.floor(i / 2)]
    const first = html`<tr class="${i > 0 && i % 6 === 0 && 'gap'}"><th scope="row" style="color:${inkOf(SEASONS[season]!)}" ${CHINESE}>${name}</th><td class="num">${days}</td><td ${CHINESE}>${BRANCHES[(month + 2) % 12]}</td>`
    return qnT(
      html`${first}<td>${inTwo(PENTADS[i]![0])}</td><td>${inTwo(qi)}</td><td>${advice}</td></tr>`,
      html`${first}<td>${sight}</td><td>${qiEn}</td></tr><tr class="advice"><td colspan="5"><b>${QW_JQ_EN[i]}.</b> ${adviceEn}</td></tr>`,
    )
  })
  const heads = ['节气', '约期', '月令', '物候', '五行气', ...qnT(['顺时'], [])]
  return html`<h2 class="cap">二 十 四 节 气</h2>
<p class="note">每月两个节气，配一个月支与五行之气；名字的颜色是当季的五行。物候取七十二候之首，见《逸周书·时训解》与《月令七十二候集解》。</p>
<div class="pull" tabindex="0"><table class="ruled jieqi"><thead><tr>${heads.map(head => html`<th scope="col">${head}</th>`)}</tr></thead><tbody>${rows}</tbody></table></div>`
}
