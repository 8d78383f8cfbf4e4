/** The first and the last page of a reading. */
import { html, type Markup } from '../../base/html.ts'
import { animalOf } from '../../engine/elements.ts'
import type { BaojieAnalysis } from '../analyze.ts'
import { EYE, pillarMini, type Told } from './parts.ts'
import { marked, type Voice } from './voice.ts'

/** Thread along the spine, with a stitch at each of these heights. */
const STITCHES = ['16%', '39%', '62%', '85%']

/**
 * Takes the analysis and the voice, not the whole Told, so it can be drawn without wordings. An
 * empty jieqi, which is the default, leaves its marker out.
 */
export function secCover({ meta, pillars, day }: BaojieAnalysis, voice: Voice, jieqi = ''): Markup {
  const { t } = voice
  // The large title is Chinese in both languages, and its aria-label gives it in the language of
  // the voice. Each stitch carries its index, 0 to 3, in --i for the stylesheet, and
  // pathLength="1" lets dashes be set as fractions of a line whatever its real length.
  return html`<div class="bj-cover">
<div class="bj-brand">${EYE}<span class="serif">${t('青梧道 · 五行', 'QingWu Dao')}</span><span class="bj-brand-sub">${t('漫溯工坊 · 出品', 'by ManSu Studio')}</span></div>
<h1 class="bj-title serif" lang="zh-Hans" aria-label="${t('深度解读', 'Deep reading')}">深 度 解 读</h1>
<p class="bj-title-sub">${t('以日柱为镜 · 照见你这一个字', 'A deep reading')}</p>
<p class="bj-cover-name serif"><span class="qw-raw">${meta.name}</span>　<span class="bj-zao">${t<string>(meta.zao, meta.gender ? 'Male' : 'Female')}</span></p>
<div class="bj-bazi wx">${pillars.map(pillar => pillarMini(voice, pillar))}</div>
<p class="bj-day-badge serif wx">${t('日主', 'Day master')}　<b>${day.gz}</b>　${voice.master(day)}</p>
${jieqi && html`<span class="bj-jq" data-jq="${jieqi}" aria-hidden="true"></span>`}
<svg class="bj-sew" aria-hidden="true" focusable="false"><path class="sp" pathLength="1" d="M0 0V2000"/>${STITCHES.map(
    (y, i) => html`<line style="--i:${i}" pathLength="1" x1="0" x2="100%" y1="${y}" y2="${y}"/>`,
  )}</svg>
<p class="bj-disc">${t(
    html`本报告是对你八字「时局」的文化阐释与自我认知参考,<b>不构成任何决策依据</b>。文中所述为倾向而非定论,深入处可面对面交流厘清。`,
    html`This report explains the tradition behind your chart, for reflection. <b>It is no basis for any decision.</b> It speaks of tendencies and settles nothing.`,
  )}<br><span class="bj-minor">${t('平台所有产品拒绝向未成年人提供服务，仅供娱乐和参考', 'Our products are not offered to minors; for entertainment and reference only.')}</span></p>
</div>`
}

/** The first thing that is read: habits that follow from day stem and strongest element, from the month and the hour. */
export function opening({ read: { day, dist, pillars }, words, voice, young, small }: Told): Markup {
  // The key is the stem alone for a small child, else the stem followed by the strongest element:
  // 甲 with 水 looks up 甲水.
  const habit = words.habit(small ? day.gan : day.gan + dist.strongest)
  // Everything else hangs on this habit: without it the month, the hour and the note for grown-ups
  // are dropped too.
  if (!habit) return html``
  // Pillars stand in the order year, month, day, hour. The fourth entry has to exist even if the
  // hour is unknown; its missing flag tells.
  const [month, hour] = [pillars[1]!, pillars[3]!]
  // With the hour missing only one sign is passed in, so atHour is undefined and the Chinese
  // sentence stops after the month.
  const [inMonth, atHour] = marked(hour.missing ? [month.zhi] : [month.zhi, hour.zhi])
  const alike = hour.zhi === month.zhi
  // English names an animal once if month and hour share it: 午 twice gives “the month and the hour
  // of the Horse”, 巳 and 午 give “the month of the Snake and the hour of the Horse”.
  const born = voice.t(
    `你生在${inMonth}月${atHour ? `${atHour}时` : ''}：`,
    `You were born in the month ${alike ? 'and the hour ' : ''}of the ${animalOf(month.zhi)}${alike || hour.missing ? '' : ` and the hour of the ${animalOf(hour.zhi)}`}. `,
  )
  // A habit that is not found is filtered out, so one of the two can stand alone. If both are
  // absent this is an empty string, and the birth sentence goes with it.
  const more =
    !small && [words.habit(`${month.zhi}月`), words.habit(`${hour.zhi}时`)].filter(Boolean).join(voice.t('', ' '))
  // the cover says that nothing here is offered to minors
  const reader =
    young &&
    voice.t(
      '这份解读写给家里的大人，「你」说的是盘里的孩子。',
      'This is written for the grown-ups at home; “you” is the young person of the chart. ',
    ) +
      (small
        ? voice.t(
            '现在还小，下面多半是大一点才做的事，过几年再翻开看。',
            'Much of it is about older children: look again in a few years.',
          )
        : voice.t('挑一段念给孩子听，看像不像。', 'Read them a page, and ask whether it fits.'))
  return html`<div class="bj-open"><p class="serif">${habit}</p>${more && html`<p>${born}${more}</p>`}${reader && html`<p>${reader}</p>`}</div>`
}

/**
 * Does not check the chart itself: whoever calls it has to know that the hour is missing.
 */
export const noHour = ({ t }: Voice) =>
  html`<p class="bj-p bj-hu">${t(
    '时辰未知：本篇只按年、月、日三柱解读，时柱一列为「—」；凡需时柱的内容（时柱十神、命宫等）不作判断，补上时辰后可重新生成。',
    'Birth hour unknown: this reading goes by year, month and day. The hour column shows “—”, and whatever needs the hour is left out. Once you know it, have the chart read again.',
  )}</p>`

/** Picks the sentences of the last page: the same person always gets the same ones. */
export function reportHash(text: string): number {
  // Multiplies by 31 and adds the next UTF-16 unit: “AB” gives 65, then 31 * 65 + 66 = 2081. An
  // empty text gives 0, which picks the first sentence.
  let hash = 0
  // The unsigned shift keeps the value between 0 and 2^32 - 1. A negative one would leave a
  // negative remainder, and the lists would be read at an index they do not have. Changing this
  // arithmetic changes which sentences people get.
  for (let i = 0; i < text.length; i++) hash = (Math.imul(31, hash) + text.charCodeAt(i)) >>> 0
  return hash
}

/**
 * Spread into t, so the Chinese sentence has to come first.
 */
const OWN_END = [
  '认得自己这一个字，便有了走远路的底气。愿你把长处用足，把日子过成自己的样子。——漫溯工坊,与你同行。',
  'Whoever knows this one character of theirs can set out on a long road.',
] as const

export function secClose({ read: { meta, day }, words, voice }: Told, sign: string): Markup {
  const { t } = voice
  // The fallback keeps lines from being empty; a remainder by 0 is NaN and would find no line.
  const given = words.encByWx(day.wx)?.lines ?? []
  const lines = given.length ? given : [t<string>(...OWN_END)]
  // The name is part of the hash, so two people with the same day pillar can get different lines.
  // The closing below goes by the day pillar alone.
  const line = lines[reportHash(meta.name + day.gz) % lines.length]
  // With no closings at all the index is NaN and the lookup undefined, so the fixed sentence steps
  // in, as it does for an empty one.
  const closing =
    words.closings[reportHash(day.gz) % words.closings.length] ||
    t('路在脚下，光在心里。', 'The road is under your feet.')
  // An empty sign is replaced by the house signature.
  return html`<section class="bj-sec bj-close-sec"><p class="bj-enc serif">${line}</p>
<p class="bj-close-line serif">${t('「 ', '“')}${closing}${t(' 」', '”')}</p>
<div class="bj-sign">${EYE}<div><p class="bj-sign-ip serif">${sign || t('漫溯工坊 · 青梧道', 'ManSu Studio · QingWu Dao')}</p><p class="bj-sign-slo">${t('借五行,识本心 · 文化学习 · 自我认知', 'Know your heart through Wu Xing')}</p></div></div>
<p class="bj-final-disc">${t(
    html`本报告依据传统五行/八字"时局"做文化阐释与自我认知参考,<b>不构成任何医疗、投资或其他决策建议</b>。所述为倾向而非定论,与实际或有出入,深入处建议面对面交流厘清。`,
    html`This report follows the traditional reading of a birth chart, for reflection. <b>It is no medical, financial or other advice.</b> It speaks of tendencies, and you may find that some of it does not fit.`,
  )}</p></section>`
}
