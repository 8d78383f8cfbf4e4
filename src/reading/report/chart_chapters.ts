/** The chapters that read the chart itself: the day master, the relations, the picture, the body. */
import { html, type Markup } from '../../base/html.ts'
import type { Wx } from '../../engine/elements.ts'
import type { Pair } from '../relations.ts'
import { chars, dot, listed, own, sec, type Told, wxDot } from './parts.ts'
import { mingXiangSvg } from './picture.ts'

/** 壹 */
export function secGui({ read }: Told): Markup {
  const { day, strength, tiaohou, roots, dayRooted, rootStrong } = read
  const gan = own(read, day.gan)
  const favoured = listed(strength.favorWx.map(wxDot))
  const [first, rest] = dayRooted
    ? [
        html`日主${gan}在${listed(roots.map(({ label, zhi }) => `${label}支${zhi}`))}中通根${rootStrong && '有力'}——这一个"你"，在盘中`,
        html`<b>有所归依、立得住</b>。`,
      ]
    : [html`日主${gan}在四支中未见同气之根——这一个"你"`, html`<b>较为轻灵、随境而动</b>，借势比扎根更顺手。`]
  const advice = strength.strong
    ? html`日主气势偏旺，能量已足，<b>顺势外用</b>更舒展:把力气投向${favoured}(食伤/财/官杀)的方向——表达、做事、担责，越用越通。`
    : html`日主气势偏柔，宜<b>蓄养而后发</b>:多亲近${favoured}(印/比劫)的人事——学习、靠山、同伴，给自己续上底气。`
  const mini = (title: string, value: string, about: string) =>
    html`<div class="bj-mini"><span class="bj-mini-t">${title}</span><b class="bj-mini-v serif">${value}</b><span class="bj-mini-d">${about}</span></div>`
  return sec(
    '壹',
    '归境域 · 全盘归你一个字',
    '日柱/日干为核心',
    html`<p class="bj-lead">一张时间局，看似八个字，其实只为${gan}这一个字服务——它就是"你自己"。其余七字，都是你所处的境、所遇的人、所走的路。把这条"全盘如何归向你"的脉络理清，就是这份报告的<b>归境域</b>。</p>
<div class="bj-grid2">${mini('日主旺衰', strength.level, strength.factors[0] ?? '五行流通中和')}${mini('寒暖调候', tiaohou?.qi ?? '平和', tiaohou?.hint ?? '')}</div>
<p class="bj-p">${first}${rest}</p>
<p class="bj-p">${advice}</p>`,
  )
}

/** 贰 */
export function secRel({ read: { ganRels, zhiRels, transparent }, input }: Told): Markup {
  const rel = (label: string, pair: Markup | string, tail: string) =>
    html`<p class="bj-rel"><b>${label}</b>　${pair}${tail}</p>`
  const two = ({ a, b, la, lb }: Pair, how: string) => `${la}${a} ${how} ${lb}${b}`
  const into = (pair: Pair & { hua: Wx }) => html`${two(pair, '合')}，化${wxDot(pair.hua)}`
  const shown = transparent.filter(({ benqi }) => benqi).slice(0, 3)
  const lines = [
    ganRels.he.map(pair => rel('天干合', into(pair), '——情义牵系、彼此成全，亦主一份羁绊。')),
    ganRels.chong.map(pair => rel('天干冲', two(pair, '冲'), '——两股力当面相激，主变动、要决断，用好了是魄力。')),
    zhiRels.liuhe.map(pair => rel('地支六合', into(pair), '——亲近、黏合、成对成事。')),
    zhiRels.sanhe.map(({ members, full, ju }) =>
      rel(
        full ? '三合' : '半合',
        html`${members.join('、')} 会${dot(ju.charAt(0) as Wx)}${ju}`,
        '——一股合力凝聚，主该五行之事顺势成势。',
      ),
    ),
    zhiRels.sanhui.map(({ members, fang }) =>
      rel('三会', `${members.join('、')} 会${fang}`, '——同方之气会齐，势大而专。'),
    ),
    zhiRels.chong.map(pair => rel('地支冲', two(pair, '冲'), '——根基处的动荡与更替，主奔波、转折，也主破而后立。')),
    zhiRels.xing.map(({ members, type }) =>
      rel(type, members.join('、'), '——彼此磨合处易有牵扯，宜以柔化之、把摩擦炼成分寸。'),
    ),
    zhiRels.hai.map(pair => rel('地支害', two(pair, '害'), '——亲近里藏着小别扭，留心远近分寸。')),
    input.showAnhe
      ? zhiRels.anhe.map(pair =>
          rel('暗合', `${two(pair, '暗合')}（${pair.note}）`, '——看不见的牵引与缘分，含蓄而深。'),
        )
      : [],
    shown.length
      ? rel(
          '透根',
          shown.map(({ gan, zhiLabel, fromZhi }) => `${gan}透于${zhiLabel}支${fromZhi}`).join('、'),
          '——心里想的能在现实里扎下根，表里如一、说到做到。',
        )
      : [],
  ].flat()
  const none = html`<p class="bj-rel none">盘面干支各安其位，少见强烈的合冲刑害——<b>清静而自守</b>，节奏由你自己定。</p>`
  return sec(
    '贰',
    '盘面气象 · 合冲刑害',
    '八个字之间的牵引与碰撞',
    html`<p class="bj-p">命局好不好看，先看这八个字彼此怎么"相处"——合是牵手，冲是对撞，刑害是磨合，暗合是缘分。它们决定了能量如何在你身上流动。</p><div class="bj-rels">${lines.length ? lines : none}</div>`,
  )
}

/** 陆 */
export function secMingXiang({ read, words }: Told): Markup {
  const { day, pillars } = read
  const scene = words.rzScene(day.gz)
  const stem = words.ganImg(day.gan)
  const branch = words.zhiImg(day.zhi)
  const plain =
    stem.img || branch.img
      ? `你的日柱${day.gz}，像${stem.img}遇上${branch.img}——${stem.scene || branch.scene}`
      : '把你这八个字铺展开，是一幅独属于你的天地之象。'
  const image = (gan: string, zhi: string) =>
    words.ganImg(gan).img + (words.zhiImg(zhi).img && ` · ${words.zhiImg(zhi).img}`)
  return sec(
    '陆',
    '命象画面 · 把八个字画成一幅图',
    '你这一卦天地的样子',
    html`<div class="bj-mx-img">${mingXiangSvg(read)}</div>
<div class="bj-mx-scene"><p class="bj-p serif">${scene?.scene || plain}</p>${scene?.mood && html`<span class="bj-mood">${scene.mood}</span>`}</div>
<div class="bj-elem-grid wx">${pillars.map(
      ({ gan, zhi }) =>
        html`<div class="bj-elem"><span class="bj-elem-gz">${chars(gan + zhi)}</span><span class="bj-elem-img">${image(gan, zhi)}</span></div>`,
    )}</div>
<p class="bj-note">※ 命象图由你命局的五行气象自动生成,是一幅"看得见的你"。</p>`,
  )
}

/** 柒 */
export function secHealth({ read: { dist, tiaohou }, words }: Told): Markup {
  const card = (wx: Wx, label: string, side: 'strong' | 'weak', none: string) => {
    const row = words.wxHealth(wx)
    return html`<div class="bj-health"><p class="bj-health-h"><b>${dot(wx)}${label} · ${wx}</b><span class="bj-health-organ">${row?.organ}</span></p><p class="bj-dim-p">${row ? row[side] : wx + none}</p>${row?.care && html`<p class="bj-care">调和:${row.care}</p>`}</div>`
  }
  const { strongest, weakest, missing } = dist
  return sec(
    '柒',
    '身体 · 养生提醒',
    '五行配脏腑,顺势调和(非诊断)',
    html`<p class="bj-p">传统以五行配脏腑——这一段只作<b>养生提醒</b>，不是诊断,身体不适请就医。看你盘中五行的偏盛偏弱,顺势调和。</p>${card(strongest, '最旺', 'strong', '之气偏旺,留意相应作息与情绪的平衡。')}${card(weakest, missing.includes(weakest) ? '缺' : '最弱', 'weak', '之气偏弱,可在生活里有意补养。')}${
      tiaohou?.need &&
      html`<p class="bj-p">就寒暖而言,你${tiaohou.qi},宜亲近${wxDot(tiaohou.need)}之气来调候——${tiaohou.hint}</p>`
    }`,
  )
}
