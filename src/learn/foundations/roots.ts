/** Stems and the branches that they have their roots in. */
import { html, type Markup } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { gzColorStr, inChinese } from '../words.ts'

/**
 * Only the first point changes with the language; the heading, the other points and the note stand
 * here in Chinese alone.
 */
export function bzTongGenHtml(): Markup {
  // Used twice in the Chinese wording and not in the English one. Both wordings are built before
  // `qnT` picks between them, so each must be able to render on pages of either language.
  const wood = html`<b>${gzColorStr('木')}</b>`
  const depth = qnT(
    html`地支里藏着一到三个天干，依次叫本气、中气、余气；根在本气最深，在余气最浅。${wood}见寅、${wood}见卯，都是本气之根；甲见辰，本气是土，只靠所藏的乙，根就浅了。根多而深，日主就强。`,
    html`A branch holds one to three stems: its main, middle and residual qi. A root in the first is deepest, in the last shallow. Wood over ${inChinese('寅')} or ${inChinese('卯')} is rooted in the main qi; ${inChinese('甲')} over ${inChinese('辰')}, whose main qi is earth, has only the hidden ${inChinese('乙')}: a shallow root. Many deep roots make a strong Day Master.`,
  )
  return html`<h2 class="cap">通 根 · 透 干</h2>
<p class="prose">天干是苗，地支是根。天干在地支的藏干里找到同类，叫「通根」；找不到，便是浮在面上。</p>
<dl class="points"><dt>根分深浅</dt><dd>${depth}</dd>
<dt>透干</dt><dd>地支所藏之干又出现在天干上，叫「透」。月令所藏的透出来，最有力。</dd>
<dt>体用相依</dt><dd>根在下，苗在上。有根而不透，力藏而未发；透而无根，声势虽大却不长久。</dd></dl>
<p class="note">各支藏干可对照「六十甲子」与排盘的「藏干」栏查看。</p>`
}
