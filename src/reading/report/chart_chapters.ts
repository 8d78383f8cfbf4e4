/** The chapters that read the chart itself: the relations, the picture, the body. */
import { html, type Markup } from '../../base/html.ts'
import type { Wx } from '../../engine/elements.ts'
import type { Pair, Shown } from '../relations.ts'
import { reportHash } from './cover.ts'
import { BETWEEN_SEASONS, CLIMATE_EN, countedHere } from './day_master.ts'
import { capital, chars, dot, sec, type Told, wxDot } from './parts.ts'
import { mingXiangSvg } from './picture.ts'
import { marked } from './voice.ts'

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

/**
 * The Chinese half, at index 0, is also a key of SMALL, so rewording it here carries over to the
 * lookup. The two halves are spread into t, which fixes their order: Chinese first, English
 * second.
 */
const CHAFES = [
  '——彼此磨合处易有牵扯，宜以柔化之、把摩擦炼成分寸。',
  'An old word for things that chafe. Go gently.',
] as const
/** What makes the alarming ones among these sentences small. Each chart has one of them. */
const SMALL: Readonly<Record<string, readonly string[]>> = {
  [RELATIONS.chong[0][1]]: [
    '这是旧说；放到今天，挪一张书桌也算动过了。',
    '旧说里的「动」不挑大小，换个座位也算。',
    '老话说的「动」，改一趟车、搬一盆花，都算数。',
  ],
  [CHAFES[0]]: [
    '「刑」字吓人，老话说的是新鞋磨脚，走慢些。',
    '这里的「刑」是磨合的意思，跟刑罚无关。',
    '老话里的「刑」，像两块石头装在一只口袋里，走路会响。',
  ],
}

/**
 * Keyed by the type that the analysis gives a punishment. A type without an entry is printed in
 * English as it stands, in Chinese, instead of leaving the label blank.
 */
const XING_EN: Readonly<Record<string, string>> = {
  无恩之刑: 'Punishment (ungrateful)',
  恃势之刑: 'Punishment (bullying)',
  无礼之刑: 'Punishment (rude)',
  自刑: 'Self-punishment',
}

/** A stem that stands in several pillars is listed as often. */
function shownInChinese(shown: readonly Shown[]): string {
  // signs[i] belongs to shown[i]: the next line pairs them by index, so nothing may be filtered or
  // sorted in between.
  const signs = marked(shown.map(({ fromZhi }) => fromZhi))
  const all = shown.map(({ gan, zhiLabel }, i) => `${gan}透于${zhiLabel}支${signs[i]}`)
  // Finds the first entry whose finished text has stood earlier in the list. For the texts A, B, A
  // the last has indexOf 0 at index 2, so twice is 2; without a repeat it is -1.
  const twice = all.findIndex((text, i) => all.indexOf(text) < i)
  // One remark is enough, because secRel passes at most three entries and among three only one
  // text can repeat. The repeats themselves stay in the list, and the remark accounts for them.
  return all.join('、') + (twice < 0 ? '' : `（「${shown[twice]!.gan}」不止一根柱子上有，各算一次）`)
}

/** 贰 */
export function secRel({ read: { ganRels, zhiRels, transparent, meta }, input, voice }: Told): Markup {
  // Works in two steps: each relation first becomes a label, a pair and a tail in the language of
  // the voice, then these are laid out. English gathers the lines of one label, Chinese keeps a
  // paragraph for each relation.
  const { t, listed, pillar } = voice
  // The label is what English groups by, and the tail is what Chinese compares to avoid saying a
  // thing twice.
  const line = (label: string, pair: Markup | string, tail: string) => ({ label, pair, tail })
  // For kinds whose label and tail both come from RELATIONS. Punishments go to line directly,
  // since their label depends on their type.
  const rel = (kind: keyof typeof RELATIONS, pair: Markup | string) => {
    const [zh, en] = RELATIONS[kind]
    const [label, tail] = t<readonly [string, string]>(zh, en)
    return line(label, pair, tail)
  }
  // Gives a plain string, not markup, so that the hidden combinations can append their note with
  // +. The word in how appears in Chinese only; in English the label has to name the relation.
  const two = ({ a, b, la, lb }: Pair, how: string) => {
    const [first, second] = marked([a, b])
    return t(`${la}${first} ${how} ${lb}${second}`, `${capital(pillar(la))} ${a} and ${pillar(lb)} ${b}`)
  }
  const all = (members: readonly string[]) => t(marked(members).join('、'), members.join(', '))
  // For pairs that carry hua, the element they turn into. Only the two kinds of combination use
  // it; clashes and harms pass two as it is.
  const into = (pair: Pair & { hua: Wx }) => html`${two(pair, '合')}${t('，化', ', into ')}${wxDot(voice, pair.hua)}`
  // The cut to three comes before repeats are removed, so English, which drops repeats, may name
  // fewer than three.
  const shown = transparent.filter(({ benqi }) => benqi).slice(0, 3)
  // Returns plain text because the caller puts the results in a Set: equal strings collapse there,
  // while equal objects would not.
  const shownInEnglish = ({ gan, zhiLabel, fromZhi }: Shown) => `${gan} in the ${pillar(zhiLabel)} branch ${fromZhi}`
  // Each kind yields an array, empty if the chart has none of it, and flat joins them. The order
  // here is the order on the page, and English groups follow the first appearance of their label.
  const lines = [
    ganRels.he.map(pair => rel('ganHe', into(pair))),
    ganRels.chong.map(pair => rel('ganChong', two(pair, '冲'))),
    zhiRels.liuhe.map(pair => rel('liuhe', into(pair))),
    zhiRels.sanhe.map(({ members, full, ju }) => {
      // Takes the element from the first character of ju. The cast is not checked at run time, so
      // ju has to begin with the character of an element.
      const wx = ju.charAt(0) as Wx
      return rel(
        full ? 'sanhe' : 'half',
        t(html`${all(members)} 会${dot(wx)}${ju}`, html`${all(members)} for ${wxDot(voice, wx)}`),
      )
    }),
    zhiRels.sanhui.map(({ members, fang }) =>
      rel('sanhui', t(`${all(members)} 会${fang}`, `${all(members)} for ${voice.wx(fang)}`)),
    ),
    zhiRels.chong.map(pair => rel('chong', two(pair, '冲'))),
    zhiRels.xing.map(({ members, type }) => line(t(type, XING_EN[type] ?? type), all(members), t(...CHAFES))),
    zhiRels.hai.map(pair => rel('hai', two(pair, '害'))),
    input.showAnhe ? zhiRels.anhe.map(pair => rel('anhe', two(pair, '暗合') + t(`（${pair.note}）`, ''))) : [],
    shown.length
      ? rel('shown', t<Markup | string>(shownInChinese(shown), listed([...new Set(shown.map(shownInEnglish))])))
      : [],
  ].flat()
  // A chart without relations gives an empty array in both languages, and the return below then
  // shows the sentence for none.
  const relations = voice.en
    ? // several of a kind share their line, and what is said of them
      [...new Set(lines.map(({ label }) => label))].map(label => {
        // Never empty, since the label was taken from these same lines; that is why same[0] can be
        // read below. Two types of punishment have different labels and so get a paragraph each,
        // both with the same tail.
        const same = lines.filter(other => other.label === label)
        const pairs = same.map(({ pair }, i) => html`${i > 0 && ' · '}${pair}`)
        return html`<p class="bj-rel"><b>${label}</b> ${pairs}. ${same[0]!.tail}</p>`
      })
    : lines.map(({ label, pair, tail }, i) => {
        // what is said of a kind is said once
        const said = lines.findIndex(other => other.tail === tail) < i
        // Undefined for every tail except those of the branch clash and the punishment. The lookup
        // uses the Chinese wording, which is what tail holds in this branch.
        const small = SMALL[tail]
        // A full and a half trine share their Chinese tail, so after a full one the half one ends
        // in a plain full stop. The softening sentence comes with the first mention only. Hashing
        // baziStr gives a chart the same sentence each time: a hash of 65 with three sentences
        // gives 65 % 3 = 2, the third. Where small is undefined, the optional index skips the
        // whole bracket, so small.length is not read.
        return html`<p class="bj-rel"><b>${label}</b>　${pair}${said ? '。' : tail}${!said && small?.[reportHash(meta.baziStr) % small.length]}</p>`
      })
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
  // The text under the picture has three levels: the scene written for the day pillar, else a
  // sentence built from the images of its stem and branch, else a general one that fits any chart.
  const { t } = voice
  const { day, pillars } = read
  // May be undefined, hence the optional reads below. The mood is shown only if the scene brings
  // one; the fallback text has none.
  const scene = words.rzScene(day.gz)
  const stem = words.ganImg(day.gan)
  const branch = words.zhiImg(day.zhi)
  // One image out of the two is enough to choose the built sentence. The Chinese one also ends in
  // a scene, the stem's before the branch's; the English one stops after the images.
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
  // The brackets matter: + binds tighter than &&, so without them the stem's image would be lost
  // and only the branch part returned. A branch without an image adds neither text nor separator.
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
export function secHealth({ read, words, voice }: Told): Markup {
  // Draws two cards, for the strongest and the weakest element, and adds a climate line only when
  // that does not contradict the first card.
  const { t } = voice
  const { dist, tiaohou } = read
  // Empty when both ways of counting agree, and then no note is printed.
  const counted = countedHere(read, voice)
  // side picks the field of the wording row, and none is the end of a sentence that begins with
  // the element's name. It is used only if the element has no row.
  const card = (wx: Wx, label: string, side: 'strong' | 'weak', none: string) => {
    const row = words.wxHealth(wx)
    // The strong card prefers advice written for excess and falls back to the general advice if
    // that is absent or empty. The weak card goes straight to the general one. Without a row care
    // is undefined and its paragraph is left out.
    const care = (side === 'strong' && row?.strong_care) || row?.care
    return html`<div class="bj-health"><p class="bj-health-h"><b>${dot(wx)}${label} · ${voice.wx(wx)}</b><span class="bj-health-organ">${row?.organ}</span></p><p class="bj-dim-p">${row ? row[side] : voice.wx(wx) + none}</p>${care && html`<p class="bj-care">${t('调和:', 'To balance it: ')}${care}</p>`}</div>`
  }
  // An element listed in missing is labelled as missing, not merely as weakest. The climate line
  // needs a tiaohou with a need: if strongest is 水 and need is 水 too, nothing is added.
  const { strongest, weakest, missing } = dist
  // nobody is told to look for more of what they have most
  const need =
    tiaohou?.need &&
    tiaohou.need !== strongest &&
    t(
      html`就寒暖而言,你${tiaohou.qi},宜亲近${wxDot(voice, tiaohou.need)}之气来调候——${tiaohou.hint}${BETWEEN_SEASONS[read.pillars[1]!.zhi]?.[0]}`,
      html`As for the climate of your month, it is ${CLIMATE_EN[tiaohou.qi].name.toLowerCase()}, and ${wxDot(voice, tiaohou.need)} makes up for that: ${CLIMATE_EN[tiaohou.qi].near}.`,
    )
  // The disclaimer stands in the first paragraph, ahead of both cards, so it is read before any
  // advice about the body.
  return sec(
    voice,
    '柒',
    t('身体 · 养生提醒', 'Body and habits'),
    t('五行配脏腑,顺势调和(非诊断)', 'Elements and organs. No diagnosis'),
    html`<p class="bj-p">${t(
      html`传统以五行配脏腑——这一段只作<b>养生提醒</b>，不是诊断,身体不适请就医。看你盘中五行的偏盛偏弱,顺势调和。`,
      html`Tradition pairs the elements with the organs. Take this as <b>a reminder about habits</b>. It is no diagnosis: if you feel unwell, see a doctor. It goes by what your chart has most and least of.`,
    )}</p>${counted && html`<p class="bj-note">${counted}</p>`}${card(strongest, t('最旺', 'Strongest'), 'strong', t('之气偏旺,留意相应作息与情绪的平衡。', ' is strong. Keep an eye on sleep and moods.'))}${card(
      weakest,
      missing.includes(weakest) ? t('缺', 'Missing') : t('最弱', 'Weakest'),
      'weak',
      t('之气偏弱,可在生活里有意补养。', ' is weak. A little more of it in daily life does no harm.'),
    )}${need && html`<p class="bj-p">${need}</p>`}`,
  )
}
