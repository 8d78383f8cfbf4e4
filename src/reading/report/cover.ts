/** The first and the last page of a reading. */
import { html, type Markup } from '../../base/html.ts'
import type { BaojieAnalysis } from '../analyze.ts'
import { EYE, pillarMini, type Told } from './parts.ts'

/** Thread along the spine, with a stitch at each of these heights. */
const STITCHES = ['16%', '39%', '62%', '85%']

export function secCover({ meta, pillars, day }: BaojieAnalysis, jieqi = ''): Markup {
  return html`<div class="bj-cover">
<div class="bj-brand">${EYE}<span class="serif">青梧道 · 五行</span><span class="bj-brand-sub">漫溯工坊 · 出品</span></div>
<h1 class="bj-title serif" aria-label="深度解读">深 度 解 读</h1>
<p class="bj-title-sub">以日柱为镜 · 照见你这一个字</p>
<p class="bj-cover-name serif"><span class="qw-raw">${meta.name}</span>　<span class="bj-zao">${meta.zao}</span></p>
<div class="bj-bazi wx">${pillars.map(pillarMini)}</div>
<p class="bj-day-badge serif wx">日主　<b>${day.gz}</b>　${day.yy + day.wx}</p>
${jieqi && html`<span class="bj-jq" data-jq="${jieqi}" aria-hidden="true"></span>`}
<svg class="bj-sew" aria-hidden="true" focusable="false"><path class="sp" pathLength="1" d="M0 0V2000"/>${STITCHES.map(
    (y, i) => html`<line style="--i:${i}" pathLength="1" x1="0" x2="100%" y1="${y}" y2="${y}"/>`,
  )}</svg>
<p class="bj-disc">本报告是对你八字「时局」的文化阐释与自我认知参考,<b>不构成任何决策依据</b>。文中所述为倾向而非定论,深入处可面对面交流厘清。<br><span class="bj-minor">平台所有产品拒绝向未成年人提供服务，仅供娱乐和参考</span></p>
</div>`
}

export const noHour = html`<p class="bj-p bj-hu">时辰未知：本篇只按年、月、日三柱解读，时柱一列为「—」；凡需时柱的内容（时柱十神、命宫等）不作判断，补上时辰后可重新生成。</p>`

/** Picks the sentences of the last page: the same person always gets the same ones. */
export function reportHash(text: string): number {
  let hash = 0
  for (let i = 0; i < text.length; i++) hash = (Math.imul(31, hash) + text.charCodeAt(i)) >>> 0
  return hash
}

const OWN_END = '认得自己这一个字，便有了走远路的底气。愿你把长处用足，把日子过成自己的样子。——漫溯工坊,与你同行。'

export function secClose({ read: { meta, day }, words }: Told, sign: string): Markup {
  const given = words.encByWx(day.wx)?.lines ?? []
  const lines = given.length ? given : [OWN_END]
  const line = lines[reportHash(meta.name + day.gz) % lines.length]
  const closing = words.closings[reportHash(day.gz) % words.closings.length] || '路在脚下，光在心里。'
  return html`<section class="bj-sec bj-close-sec"><p class="bj-enc serif">${line}</p>
<p class="bj-close-line serif">「 ${closing} 」</p>
<div class="bj-sign">${EYE}<div><p class="bj-sign-ip serif">${sign || '漫溯工坊 · 青梧道'}</p><p class="bj-sign-slo">借五行,识本心 · 文化学习 · 自我认知</p></div></div>
<p class="bj-final-disc">本报告依据传统五行/八字"时局"做文化阐释与自我认知参考,<b>不构成任何医疗、投资或其他决策建议</b>。所述为倾向而非定论,与实际或有出入,深入处建议面对面交流厘清。</p></section>`
}
