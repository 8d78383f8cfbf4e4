/** The chapters that read the chart itself: the day master, the relations, the picture, the body. */
import { html, type Markup } from '../../base/html.ts'
import { WX_KE, WX_SHENG, type Wx, wxOf } from '../../engine/elements.ts'
import type { Pair } from '../relations.ts'
import type { Climate } from '../years.ts'
import { capital, chars, dot, own, sec, type Told, wxDot } from './parts.ts'
import { mingXiangSvg } from './picture.ts'

/** 壹 */
export function secGui({ read, voice }: Told): Markup {
  const { t, listed, branch } = voice
  const { day, strength, tiaohou, roots, dayRooted, rootStrong } = read
  const gan = own(read, day.gan)
  const favoured = listed(strength.favorWx.map(wx => wxDot(voice, wx)))
  const at = listed(roots.map(({ label, zhi }) => branch(label, zhi)))
  const standing = dayRooted
    ? t(
        html`日主${gan}在${at}中通根${rootStrong && '有力'}——这一个"你"，在盘中<b>有所归依、立得住</b>。`,
        html`${gan} has ${rootStrong && 'strong '}roots below it: ${at}. This “you” <b>has ground to stand on</b>.`,
      )
    : t(
        html`日主${gan}在四支中未见同气之根——这一个"你"<b>较为轻灵、随境而动</b>，借势比扎根更顺手。`,
        html`No branch of the chart has ${gan}’s own element. This “you” <b>travels light</b>, and would rather use the wind than put down roots.`,
      )
  const middle = strength.level === '中和'
  const advice = strength.strong
    ? t(
        html`日主气势偏旺，能量已足，<b>顺势外用</b>更舒展:把力气投向${favoured}(食伤/财/官杀)的方向——表达、做事、担责，越用越通。`,
        html`The day master has ${middle ? 'what it needs' : 'strength to spare'}, and does best when it is <b>used outwards</b>: towards ${favoured} (Output, Wealth, Power), which means speaking up, making things and taking charge.`,
      )
    : t(
        html`日主气势偏柔，宜<b>蓄养而后发</b>:多亲近${favoured}(印/比劫)的人事——学习、靠山、同伴，给自己续上底气。`,
        html`The day master is ${middle && 'near the middle, and a little '}on the soft side: <b>gather first, then act</b>. Stay near ${favoured} (Resource, Peers), which means learning, people to lean on, and company.`,
      )
  const mini = (title: string, value: string, about: string) =>
    html`<div class="bj-mini"><span class="bj-mini-t">${title}</span><b class="bj-mini-v serif">${value}</b><span class="bj-mini-d">${about}</span></div>`
  const month = read.pillars[1]!.zhi
  return sec(
    voice,
    '壹',
    t('归境域 · 全盘归你一个字', 'You, in one character'),
    t('日柱/日干为核心', 'Everything is read from the day stem'),
    html`<p class="bj-lead">${t(
      html`一张时间局，看似八个字，其实只为${gan}这一个字服务——它就是"你自己"。其余七字，都是你所处的境、所遇的人、所走的路。把这条"全盘如何归向你"的脉络理清，就是这份报告的<b>归境域</b>。`,
      html`A chart looks like eight characters, and all of it is about one: ${gan}, ${voice.master(day)}. That one is you. The others are where you live, whom you meet and which roads you take. This report shows how they all lead back to you.`,
    )}</p>
<p class="bj-note">${t(
      `封面上的小字：「${read.meta.zao}」是${read.meta.gender ? '男' : '女'}子的盘；每根柱子顶上那两个字叫「十神」，说的是那个字怎么待你。有几个名字听着吓人：七杀是催你动手的压力，伤官是忍不住要顶的那句嘴，劫财是抢着买单的那只手。`,
      'The small words on the cover are the ten gods, old names for the way each of the others treats you. Some sound alarming. Seven Killings is the pressure that gets you moving, Hurting Officer the retort you can’t hold back, Rob Wealth the hand that is first at the bill.',
    )}</p>
<div class="bj-grid2">${mini(
      t('日主旺衰', 'Day master'),
      capital(voice.level(strength.level)),
      t(strength.factors[0] ?? '五行流通中和', monthInEnglish(day.wx, month)),
    )}${mini(
      t('寒暖调候', 'Climate'),
      t<string>(tiaohou?.qi ?? '平和', CLIMATE_EN[tiaohou?.qi ?? '平和'].name),
      t(tiaohou?.hint ?? '', CLIMATE_EN[tiaohou?.qi ?? '平和'].hint),
    )}</div>
<p class="bj-p">${standing}</p>
<p class="bj-p">${advice}</p>`,
  )
}

/** What the month does for the day master. */
function monthInEnglish(day: Wx, branch: string): string {
  const month = wxOf(branch)
  if (!month) return 'The elements flow evenly'
  if (month === day) return `Born in a ${branch} month, its own season`
  if (WX_SHENG[month] === day) return `The ${branch} month feeds it`
  if (WX_SHENG[day] === month) return `It feeds the ${branch} month, and spends itself`
  return WX_KE[month] === day ? `The ${branch} month presses on it` : `It has to work on the ${branch} month`
}

const CLIMATE_EN: Readonly<Record<Climate['qi'], { name: string; hint: string; near: string }>> = {
  偏寒: {
    name: 'Cold',
    hint: 'Born in a cold month: the chart likes a little warmth (Fire)',
    near: 'sunlight, company, moving about',
  },
  偏燥: {
    name: 'Dry',
    hint: 'Born in a warm month: the chart likes a little moisture (Water)',
    near: 'quiet, rest, an empty evening',
  },
  平和: { name: 'Mild', hint: 'Born in a month that is neither cold nor dry', near: '' },
}

/** The kinds of relations: what they are called, and what tradition says of them. */
const RELATIONS = {
  ganHe: [
    ['天干合', '——情义牵系、彼此成全，亦主一份羁绊。'],
    ['Stems combine', 'A tie that helps both, and holds both.'],
  ],
  ganChong: [
    ['天干冲', '——两股力当面相激，主变动、要决断，用好了是魄力。'],
    ['Stems clash', 'Two forces face to face: something has to be decided. Used well, that is nerve.'],
  ],
  liuhe: [
    ['地支六合', '——亲近、黏合、成对成事。'],
    ['Six Harmonies', 'Close, and good at doing things in pairs.'],
  ],
  sanhe: [
    ['三合', '——一股合力凝聚，主该五行之事顺势成势。'],
    ['Trine', 'Three branches that pull the same way.'],
  ],
  half: [
    ['半合', '——一股合力凝聚，主该五行之事顺势成势。'],
    ['Half combination', 'Two branches of a trine, which pull the same way.'],
  ],
  sanhui: [
    ['三会', '——同方之气会齐，势大而专。'],
    ['Directional frame', 'One quarter of the sky is complete: a great deal of one thing.'],
  ],
  chong: [
    ['地支冲', '——根基处的动荡与更替，主奔波、转折，也主破而后立。'],
    ['Branches clash', 'By tradition, movement: changes of place and plan, and a fresh start after them.'],
  ],
  hai: [
    ['地支害', '——亲近里藏着小别扭，留心远近分寸。'],
    ['Harm', 'An old word for small misunderstandings between people who are close.'],
  ],
  anhe: [
    ['暗合', '——看不见的牵引与缘分，含蓄而深。'],
    ['Hidden combination', 'A quiet pull that nobody sees.'],
  ],
  shown: [
    ['透根', '——心里想的能在现实里扎下根，表里如一、说到做到。'],
    ['Roots that show', 'The same above and below: you say it, and then you do it.'],
  ],
} as const

const CHAFES = [
  '——彼此磨合处易有牵扯，宜以柔化之、把摩擦炼成分寸。',
  'An old word for things that chafe. Go gently.',
] as const
const XING_EN: Readonly<Record<string, string>> = {
  无恩之刑: 'Punishment (ungrateful)',
  恃势之刑: 'Punishment (bullying)',
  无礼之刑: 'Punishment (rude)',
  自刑: 'Self-punishment',
}

/** 贰 */
export function secRel({ read: { ganRels, zhiRels, transparent }, input, voice }: Told): Markup {
  const { t, listed, branch, pillar } = voice
  const line = (label: string, pair: Markup | string, tail: string) => ({ label, pair, tail })
  const rel = (kind: keyof typeof RELATIONS, pair: Markup | string) => {
    const [zh, en] = RELATIONS[kind]
    const [label, tail] = t<readonly [string, string]>(zh, en)
    return line(label, pair, tail)
  }
  const two = ({ a, b, la, lb }: Pair, how: string) =>
    t(`${la}${a} ${how} ${lb}${b}`, `${capital(pillar(la))} ${a} and ${pillar(lb)} ${b}`)
  const into = (pair: Pair & { hua: Wx }) => html`${two(pair, '合')}${t('，化', ', into ')}${wxDot(voice, pair.hua)}`
  const shown = transparent.filter(({ benqi }) => benqi).slice(0, 3)
  const lines = [
    ganRels.he.map(pair => rel('ganHe', into(pair))),
    ganRels.chong.map(pair => rel('ganChong', two(pair, '冲'))),
    zhiRels.liuhe.map(pair => rel('liuhe', into(pair))),
    zhiRels.sanhe.map(({ members, full, ju }) => {
      const wx = ju.charAt(0) as Wx
      return rel(
        full ? 'sanhe' : 'half',
        t(html`${members.join('、')} 会${dot(wx)}${ju}`, html`${members.join(', ')} for ${wxDot(voice, wx)}`),
      )
    }),
    zhiRels.sanhui.map(({ members, fang }) =>
      rel('sanhui', t(`${members.join('、')} 会${fang}`, `${members.join(', ')} for ${voice.wx(fang)}`)),
    ),
    zhiRels.chong.map(pair => rel('chong', two(pair, '冲'))),
    zhiRels.xing.map(({ members, type }) =>
      line(t(type, XING_EN[type] ?? type), members.join(t('、', ', ')), t(...CHAFES)),
    ),
    zhiRels.hai.map(pair => rel('hai', two(pair, '害'))),
    input.showAnhe ? zhiRels.anhe.map(pair => rel('anhe', two(pair, '暗合') + t(`（${pair.note}）`, ''))) : [],
    shown.length
      ? rel(
          'shown',
          t(
            listed(shown.map(({ gan, zhiLabel, fromZhi }) => `${gan}透于${zhiLabel}支${fromZhi}`)),
            // a stem that stands in two pillars is told once
            listed([
              ...new Set(shown.map(({ gan, zhiLabel, fromZhi }) => `${gan} in the ${branch(zhiLabel, fromZhi)}`)),
            ]),
          ),
        )
      : [],
  ].flat()
  const relations = voice.en
    ? // several of a kind share their line, and what is said of them
      [...new Set(lines.map(({ label }) => label))].map(label => {
        const same = lines.filter(other => other.label === label)
        const pairs = same.map(({ pair }, i) => html`${i > 0 && ' · '}${pair}`)
        return html`<p class="bj-rel"><b>${label}</b> ${pairs}. ${same[0]!.tail}</p>`
      })
    : lines.map(({ label, pair, tail }) => html`<p class="bj-rel"><b>${label}</b>　${pair}${tail}</p>`)
  const none = html`<p class="bj-rel none">${t(
    html`盘面干支各安其位，少见强烈的合冲刑害——<b>清静而自守</b>，节奏由你自己定。`,
    html`The characters keep to their places, with hardly a tie or a clash: <b>quiet and self-contained</b>. You set the pace.`,
  )}</p>`
  return sec(
    voice,
    '贰',
    t('盘面气象 · 合冲刑害', 'How the characters get on'),
    t('八个字之间的牵引与碰撞', 'What draws them together and what rubs'),
    html`<p class="bj-p">${t(
      '命局好不好看，先看这八个字彼此怎么"相处"——合是牵手，冲是对撞，刑害是磨合，暗合是缘分。它们决定了能量如何在你身上流动。',
      'Before anything else a chart is read by how its characters get on. Some hold hands, some collide, and some need a while to get used to each other.',
    )}</p><div class="bj-rels">${relations.length ? relations : none}</div>`,
  )
}

/** 陆 */
export function secMingXiang({ read, words, voice }: Told): Markup {
  const { t } = voice
  const { day, pillars } = read
  const scene = words.rzScene(day.gz)
  const stem = words.ganImg(day.gan)
  const branch = words.zhiImg(day.zhi)
  const plain =
    stem.img || branch.img
      ? t(
          `你的日柱${day.gz}，像${stem.img}遇上${branch.img}——${stem.scene || branch.scene}`,
          `Your day pillar ${day.gz}: ${stem.img} meets ${branch.img}.`,
        )
      : t(
          '把你这八个字铺展开，是一幅独属于你的天地之象。',
          'Spread out, your characters make a landscape of their own.',
        )
  const image = (gan: string, zhi: string) =>
    words.ganImg(gan).img + (words.zhiImg(zhi).img && ` · ${words.zhiImg(zhi).img}`)
  return sec(
    voice,
    '陆',
    t('命象画面 · 把八个字画成一幅图', 'The chart as a picture'),
    t('你这一卦天地的样子', 'Your characters as a landscape'),
    html`<div class="bj-mx-img">${mingXiangSvg(read, voice)}</div>
<div class="bj-mx-scene"><p class="bj-p serif">${scene?.scene || plain}</p>${scene?.mood && html`<span class="bj-mood">${scene.mood}</span>`}</div>
<div class="bj-elem-grid wx">${pillars.map(
      ({ gan, zhi }) =>
        html`<div class="bj-elem"><span class="bj-elem-gz">${chars(gan + zhi)}</span><span class="bj-elem-img">${image(gan, zhi)}</span></div>`,
    )}</div>
<p class="bj-note">${t(
      '※ 命象图由你命局的五行气象自动生成,是一幅"看得见的你"。',
      'The picture grows with the elements of your chart: the more wood, the taller the pine.',
    )}</p>`,
  )
}

/** 柒 */
export function secHealth({ read: { dist, tiaohou }, words, voice }: Told): Markup {
  const { t } = voice
  const card = (wx: Wx, label: string, side: 'strong' | 'weak', none: string) => {
    const row = words.wxHealth(wx)
    return html`<div class="bj-health"><p class="bj-health-h"><b>${dot(wx)}${label} · ${voice.wx(wx)}</b><span class="bj-health-organ">${row?.organ}</span></p><p class="bj-dim-p">${row ? row[side] : voice.wx(wx) + none}</p>${row?.care && html`<p class="bj-care">${t('调和:', 'To balance it: ')}${row.care}</p>`}</div>`
  }
  const { strongest, weakest, missing } = dist
  // nobody is told to look for more of what they have most
  const need =
    tiaohou?.need &&
    tiaohou.need !== strongest &&
    t(
      html`就寒暖而言,你${tiaohou.qi},宜亲近${wxDot(voice, tiaohou.need)}之气来调候——${tiaohou.hint}`,
      html`As for the climate of your month, it is ${CLIMATE_EN[tiaohou.qi].name.toLowerCase()}, and ${wxDot(voice, tiaohou.need)} makes up for that: ${CLIMATE_EN[tiaohou.qi].near}.`,
    )
  return sec(
    voice,
    '柒',
    t('身体 · 养生提醒', 'Body and habits'),
    t('五行配脏腑,顺势调和(非诊断)', 'Elements and organs. No diagnosis'),
    html`<p class="bj-p">${t(
      html`传统以五行配脏腑——这一段只作<b>养生提醒</b>，不是诊断,身体不适请就医。看你盘中五行的偏盛偏弱,顺势调和。`,
      html`Tradition pairs the elements with the organs. Take this as <b>a reminder about habits</b>. It is no diagnosis: if you feel unwell, see a doctor. It goes by what your chart has most and least of.`,
    )}</p>${card(strongest, t('最旺', 'Strongest'), 'strong', t('之气偏旺,留意相应作息与情绪的平衡。', ' is strong. Keep an eye on sleep and moods.'))}${card(
      weakest,
      missing.includes(weakest) ? t('缺', 'Missing') : t('最弱', 'Weakest'),
      'weak',
      t('之气偏弱,可在生活里有意补养。', ' is weak. A little more of it in daily life does no harm.'),
    )}${need && html`<p class="bj-p">${need}</p>`}`,
  )
}
