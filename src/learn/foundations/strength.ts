/** How strong each element is in the months of a year. */
import { html, type Markup } from '../../base/html.ts'
import { QN_WX, WX_KE, WX_SHENG, type Wx } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'
import { CHINESE, wxChar } from '../words.ts'

/**
 * Each label goes with the element in season, which is all that `wangShuai` needs to fill the row.
 */
const MONTHS: readonly (readonly [string, Wx])[] = [
  ['春·寅卯月', '木'],
  ['夏·巳午月', '火'],
  ['秋·申酉月', '金'],
  ['冬·亥子月', '水'],
  ['四季·辰戌丑未', '土'],
]

/** The elements from the strongest to the weakest while one is in season. */
function wangShuai(season: Wx): readonly Wx[] {
  // Reads a table backwards, to the element that feeds or controls the one in season. The
  // assertion holds as long as each element is the target of some other in both tables.
  const from = (table: Readonly<Record<Wx, Wx>>) => QN_WX.find(wx => table[wx] === season)!
  // For 木 this gives 木, 火, 水, 金, 土: itself, what it feeds, what feeds it, what controls it, what
  // it controls.
  return [season, WX_SHENG[season], from(WX_SHENG), from(WX_KE), WX_KE[season]]
}

export function bzWangShuaiHtml(): Markup {
  const rows = MONTHS.map(
    ([month, season]) =>
      html`<tr><th scope="row">${month}</th>${wangShuai(season).map(wx => html`<td>${wxChar(wx)}</td>`)}</tr>`,
  )
  // Must keep the order of `wangShuai`, since the grades also head the columns and cells meet them
  // by position alone.
  const rule = [
    [qnT('当令者', 'in season'), '旺'],
    [qnT('我生者', 'what it feeds'), '相'],
    [qnT('生我者', 'what feeds it'), '休'],
    [qnT('克我者', 'what controls it'), '囚'],
    [qnT('我克者', 'what it controls'), '死'],
  ]
  return html`<h2 class="cap">五 行 旺 衰</h2>
<p class="prose">五行的强弱看月令，就是出生的那个月。当令的一行最旺；它所生的次之，再次是生它的、克它的，被它克的最弱。日主（代表自己的天干）是强是弱、用神（命局最需要的一行）取哪个，都从这里看起。</p>
<p class="rule5">${rule.map(([who, grade]) => html`<span>${who} <b ${CHINESE}>${grade}</b></span> `)}</p>
<table class="ruled might"><thead><tr><th scope="col">月令（当令）</th>${rule.map(([, grade]) => html`<th scope="col" ${CHINESE}>${grade}</th>`)}</tr></thead><tbody>${rows}</tbody></table>
<p class="note">相如辅佐，休如退养，囚如受困，死如受制。五个字只量力气大小，不断吉凶。</p>`
}
