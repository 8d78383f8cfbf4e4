/** The chapter about the day master: how strong it stands, the climate of its month, and what follows from both. */
import { html, type Markup } from '../../base/html.ts'
import { animalOf, type ShiShen, wxOf } from '../../engine/elements.ts'
import type { BaojieAnalysis } from '../analyze.ts'
import { type Tie, tieOf } from '../strength.ts'
import type { Climate } from '../years.ts'
import { capital, own, sec, type Told, wxDot } from './parts.ts'
import { marked, type Voice } from './voice.ts'

/** 壹 */
export function secGui(told: Told): Markup {
  // Two independent findings shape the text: dayRooted chooses the paragraph about standing,
  // strength.strong the one about advice. A rooted day master can still be weak, and both
  // languages have words to bridge that.
  const { read, voice } = told
  const { t, listed, branches } = voice
  const { day, strength, tiaohou, roots, dayRooted, rootStrong } = read
  const gan = own(read, day.gan)
  const favoured = listed(strength.favorWx.map(wx => wxDot(voice, wx)))
  const at = branches(roots)
  // For a rooted day master that is not strong, Chinese adds here that roots and strength are
  // separate matters. English does the same at the start of the advice, with “All the same”.
  const standing = dayRooted
    ? t(
        html`日主${gan}在${at}中通根${rootStrong && '有力'}——这一个"你"，在盘中<b>有所归依、立得住</b>。${!strength.strong && '根说的是站不站得稳，力气多少另算。'}`,
        html`${gan} has ${rootStrong && 'strong '}roots below it: ${at}. This “you” <b>has ground to stand on</b>.`,
      )
    : t(
        html`日主${gan}在四支中未见同气之根——这一个"你"<b>较为轻灵、随境而动</b>，借势比扎根更顺手。`,
        html`No branch of the chart has ${gan}’s own element. This “you” <b>travels light</b>, and would rather use the wind than put down roots.`,
      )
  // Only the softer advice uses this: a chart graded 中和 that does not count as strong is called
  // near the middle before it is called soft.
  const middle = strength.level === '中和'
  // The elements come from favorWx, but the ten gods in brackets are fixed text for each side. If
  // the rule behind favorWx changes, these brackets have to change with it.
  const advice = strength.strong
    ? t(
        html`日主气势偏旺，能量已足，<b>顺势外用</b>更舒展:把力气投向${favoured}(食伤/财/官杀)的方向——表达、做事、担责，越用越通。`,
        html`The day master has strength to spare, and does best when it is <b>used outwards</b>: towards ${favoured} (Output, Wealth, Power), which means speaking up, making things and taking charge.`,
      )
    : t(
        html`日主气势${middle && '居中，略'}偏柔，宜<b>蓄养而后发</b>:多亲近${favoured}(印/比劫)的人事——学习、靠山、同伴，给自己续上底气。`,
        html`${dayRooted ? 'All the same, the' : 'The'} day master is ${middle && 'near the middle, and a little '}on the soft side: <b>gather first, then act</b>. Stay near ${favoured} (Resource, Peers), which means learning, people to lean on, and company.`,
      )
  const mini = (title: string, value: string, about: string) =>
    html`<div class="bj-mini"><span class="bj-mini-t">${title}</span><b class="bj-mini-v serif">${value}</b><span class="bj-mini-d">${about}</span></div>`
  // Without a climate finding the chart is shown as mild. The Chinese hint is then empty, while
  // English still has the one from CLIMATE_EN.
  const qi = tiaohou?.qi ?? '平和'
  const agreed = agreement(read, voice)
  // For a month in BETWEEN_SEASONS its remark is appended to the climate hint. The English remarks
  // begin with a full stop because the English hints end without one; other months append two
  // empty strings' worth of nothing.
  return sec(
    voice,
    '壹',
    t('归境域 · 全盘归你一个字', 'You, in one character'),
    t('日柱/日干为核心', 'Everything is read from the day stem'),
    html`<p class="bj-lead">${t(
      html`一张时间局，看似八个字，其实只为${gan}这一个字服务——它就是"你自己"。其余七字，都是你所处的境、所遇的人、所走的路。把这条"全盘如何归向你"的脉络理清，就是这份报告的<b>归境域</b>。`,
      html`A chart looks like eight characters, and all of it is about one: ${gan}, ${voice.master(day)}. That one is you. The others are where you live, whom you meet and which roads you take. This report shows how they all lead back to you.`,
    )}</p>
<p class="bj-note">${oldNames(told)}</p>
<div class="bj-grid2">${mini(
      t('日主旺衰', 'Day master'),
      capital(voice.level(strength.level)),
      monthSays(read, voice),
    )}${mini(
      t('寒暖调候', 'Climate'),
      t<string>(qi, CLIMATE_EN[qi].name),
      t(tiaohou?.hint ?? '', CLIMATE_EN[qi].hint) + t(...(BETWEEN_SEASONS[read.pillars[1]!.zhi] ?? ['', ''])),
    )}</div>
<p class="bj-p">${standing}</p>
<p class="bj-p">${advice}</p>${agreed && html`<p class="bj-note">${agreed}</p>`}`,
  )
}

/** The names that alarm whoever meets them for the first time. */
const ALARMING: readonly (readonly [god: ShiShen, zh: string, en: string])[] = [
  ['七杀', '催你动手的压力', 'the pressure that gets you moving'],
  ['伤官', '忍不住要顶的那句嘴', 'the retort you can’t hold back'],
  ['劫财', '抢着买单的那只手', 'the hand that is first at the bill'],
]

/** Explains the old words that the reading uses, and of the alarming ones those that stand above this chart's pillars. */
function oldNames({ read, voice }: Told): string {
  const { t, god } = voice
  // Filtering the fixed list, not the pillars, names each god once and in a steady order, even if
  // it stands above several pillars. English puts the verb after the first name only.
  const alarming = ALARMING.filter(([name]) => read.pillars.some(({ ganSS }) => ganSS === name))
  const { zao, gender } = read.meta
  return (
    t(
      `「${zao}」就是${gender ? '男' : '女'}子的盘。「十神」是老话给其余几个字起的名字，说的是它们怎么待你。`,
      'The ten gods are old names for the way each of the other characters treats you.',
    ) +
    (alarming.length
      ? t(
          `名字吓人的不用怕：${alarming.map(([name, zh]) => `${name}是${zh}`).join('，')}。`,
          ` Don’t mind the alarming name${alarming.length > 1 ? 's' : ''}: ${alarming.map(([name, , en], i) => `${god(name)}${i ? '' : ' is'} ${en}`).join(', ')}.`,
        )
      : '')
  )
}

/** The lowest two of the five grades of strength have names that need a word before them. */
const GRADES: Partial<Record<Tie, string>> = {
  controls: '月份给的力气分五档，这是最小的一档，老话叫「死」，跟人的寿命没有关系：',
  controlled: '月份给的力气分五档，这是第四档，老话叫「囚」，跟牢房没有关系：',
}

/** What the month does for the day master, and how that goes with its strength. */
export function monthSays({ day, pillars, strength }: BaojieAnalysis, { t }: Voice): string {
  // The second pillar is the month. Its branch serves three times: for the element, for the animal
  // in English and for the mark in the Chinese sentence.
  const branch = pillars[1]!.zhi
  const month = wxOf(branch)
  // A sign without an element has no tie to compare, so a neutral sentence is returned before
  // tieOf is called.
  if (!month) return t('五行流通中和', 'The elements flow evenly')
  // The tie is told from the month's side: feeds means that the month feeds the day master, fed
  // that the day master feeds the month.
  const tie = tieOf(day.wx, month)
  const helps = tie === 'same' || tie === 'feeds'
  const weak = strength.level.endsWith('弱')
  // True if month and overall strength point in opposite directions. In 庚子 癸巳 丙戌 癸丑 the month is
  // Fire like the day master, yet the chart is weak, so the sentence begins with “Although”. After
  // a helpful month the grade 中和 does not count as opposite, since it does not end in 弱.
  const against = helps ? weak : strength.strong
  // Counts on the first strength factor being the one about the month. Only the first occurrence
  // of the branch is replaced, as with 丑, which becomes 「丑」.
  const zh =
    (GRADES[tie] ?? '') +
    strength.factors[0]!.replace(branch, marked([branch])[0]!) +
    (against ? (helps ? '；力气让别的几柱用掉了' : '；力气来自别的几柱') : '')
  const animal = animalOf(branch)
  // These begin in lower case so that they can follow “Although”; standing alone they go through
  // capital.
  const en = {
    same: `born in the ${animal} month, its own season`,
    feeds: `the ${animal} month feeds it`,
    fed: `it feeds the ${animal} month, and spends itself`,
    controls: `the ${animal} month controls it`,
    controlled: `keeping the ${animal} month in check costs it strength`,
  }[tie]
  return t(zh, against ? `Although ${en}` : capital(en))
}

/**
 * secGui shows name and hint; secHealth puts the name in lower case into a sentence that ends with
 * near. The hints have no full stop, as a remark about the season may follow.
 */
export const CLIMATE_EN: Readonly<Record<Climate['qi'], { name: string; hint: string; near: string }>> = {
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

/** Months that tradition counts with a season which they only lead to. */
export const BETWEEN_SEASONS: Readonly<Record<string, readonly [zh: string, en: string]>> = {
  辰: ['辰月在春末，老算法已经当它转暖。', '. Late spring counts as warm'],
  戌: ['戌月在深秋，老算法已经当它转凉。', '. Late autumn counts as cold'],
}

/**
 * Strength and climate are two methods, and each names elements of its own. Where one of them points to what the chart
 * has plenty of, or the two disagree, nobody is left alone with that.
 */
export function agreement({ strength: { favorWx }, dist, tiaohou }: BaojieAnalysis, voice: Voice): string {
  // Builds up to two notes. The second and third exclude each other, since need either is the
  // strongest element or is not; the first can stand with the third. An empty result means that
  // there is nothing to explain.
  const { t, wx } = voice
  const { strongest } = dist
  const need = tiaohou?.need
  const plenty = favorWx.includes(strongest)
  // Added only where the count with hidden stems names another element than the visible characters
  // do, since a reader who counts the signs would otherwise disagree.
  const counted = dist.seen === strongest ? '' : t('（连藏干一起算）', ' (hidden stems included)')
  const notes: string[] = []
  if (plenty)
    notes.push(
      t(
        `其中「${strongest}」你盘里本来就最多${counted}，不用另找，先用手边的。`,
        `You have plenty of ${wx(strongest)} already${counted}: begin with what is at hand.`,
      ),
    )
  // Skipped if the first note has been given, which already says that this element is there in
  // plenty.
  if (need && need === strongest && !plenty)
    notes.push(
      t(
        `寒暖那一栏说喜「${need}」。你盘里「${need}」本来就最多${counted}，不用再添。`,
        `By its month the chart likes ${wx(need)}. That is what it has most of${counted}, so there is no need to look for more.`,
      ),
    )
  // The methods disagree only if the climate's element is absent from the favoured ones; 乙丑 戊寅 丁未
  // 辛丑 gets this note right after the first.
  if (need && need !== strongest && !favorWx.includes(need))
    notes.push(
      t(
        '寒暖看的是月份，这一句看的是力气。两种老算法，答案常常不同，先试手边方便的那样。',
        'Climate goes by the month, this line by strength. They are two old methods, and often disagree: try whichever is nearer to hand.',
      ),
    )
  // Chinese sentences follow each other without a space, English ones need it.
  return notes.join(t('', ' '))
}

/** In words of one line why this report may name another element as the strongest than the chart's own page does. */
export function countedHere({ dist: { seen, strongest } }: BaojieAnalysis, { t, wx }: Voice): string {
  // Compares the same two counts as the bracket in agreement. Callers take the empty string as a
  // sign to print no note.
  return seen === strongest
    ? ''
    : t(
        `排盘页数的是看得见的八个字，最多的是「${seen}」；这里把地支里藏着的天干也算上，最多的是「${strongest}」。`,
        `The chart’s own page counts the eight characters, and finds most ${wx(seen)}. Here the stems hidden in the branches count too, which makes it ${wx(strongest)}.`,
      )
}
