/** The chapters about the person: who had the same chart, their sides, their gifts, how they are with others. */
import { html, type Markup } from '../../base/html.ts'
import type { ShiShen } from '../../engine/elements.ts'
import { pickTop, ssPresent } from '../strength.ts'
import { chips, dimLine, own, sec, type Told } from './parts.ts'

const FAMOUS_SHOWN = 6

/** 印 */
export function secFamous({ input: { famousMatch } }: Told): Markup {
  if (!famousMatch?.length) return html``
  const cards = famousMatch.slice(0, FAMOUS_SHOWN).map(({ name, sameTime, bazi, brief, cat }) => {
    const about = [brief, cat].filter(Boolean).join(' · ')
    return html`<div class="bj-fm"><p class="bj-fm-h"><b class="serif">${name}</b><span class="bj-fm-tag">${sameTime ? '全盘八字相同' : '年月日三柱相同'}</span></p><p class="bj-fm-bz serif">${bazi}</p>${about && html`<p class="bj-fm-b">${about}</p>`}</div>`
  })
  return sec(
    '印',
    '时局印证 · 与你同此一局的人',
    '史上同盘者(只列真实相同,绝不附会)',
    html`<p class="bj-p">在我们收录的历史人物里，恰好找到与你<b>同此一局</b>的人——一样的「时局」，各自走出了不同的人生。仅作文化趣味的印证，<b>同盘不等于同命</b>，路终究由人自己走。</p>${cards}`,
  )
}

/** The strongest of some ten gods in this chart. */
function top({ input, read }: Told, ...gods: ShiShen[]): ShiShen | undefined {
  return pickTop(ssPresent(read.day.gan, input.gans, input.zhis), gods)
}

/** 叁 */
export function secPortrait(told: Told): Markup {
  const { words, read } = told
  const male = read.meta.gender === 1
  const career = top(told, '正官', '七杀', '正财', '偏财', '伤官', '食神')
  const family = top(told, '正印', '偏印', '比肩', '劫财')
  const love = male ? top(told, '正财', '偏财') : top(told, '正官', '七杀')
  const none = male
    ? '正偏财未明透——感情上你不太被外在条件牵着走，更认"投不投契、舒不舒服"，慢热而长情。'
    : '官杀未明透——感情上你不轻易被安排，更看重彼此的尊重与节奏，宁缺毋将就。'
  const loveText = love ? words.ssDim(love)?.[male ? 'love_m' : 'love_f'] : none
  return sec(
    '叁',
    '立体画像 · 事业 · 家庭 · 爱情',
    '一个有血有肉、可被看见的你',
    html`<p class="bj-p">把这八个字立起来看，你是一个立体的人——有事业里的你、家里的你、感情里的你。下面顺着盘中最突出的力量，描你几个侧面。</p>${dimLine(
      '事业 · 工作',
      career,
      words.ssDim(career)?.career || '你做事自有一套节奏，适合在能发挥所长的位置上稳稳积累，把擅长的事做深做透。',
    )}${dimLine(
      '家庭 · 六亲',
      family,
      words.ssDim(family)?.family || '你与家人之间自有一份牵系，给得出也接得住，家是你蓄力与归依的地方。',
    )}${dimLine(
      `感情 · 婚恋${male ? '（乾造）' : '（坤造）'}`,
      love,
      loveText || '感情看重真心与分寸,顺其自然处最自在。',
    )}`,
  )
}

/** 肆 */
export function secTrait(told: Told): Markup {
  const { words, read } = told
  const persona = words.riPersona(read.day.gan)
  const keywords = persona?.keywords?.length ? persona.keywords : ['真诚', '有定力', '重情义', '肯钻研']
  const gift = top(told, '食神', '伤官', '正印', '偏印', '正官', '七杀', '正财', '偏财', '比肩', '劫财')
  const dim = words.ssDim(gift)
  const box = (label: string, text: Markup | string, more = '') =>
    html`<div class="bj-trait-box${more}"><b class="bj-trait-lab">${label}</b><p class="bj-p">${text}</p></div>`
  return sec(
    '肆',
    '个人特质 · 天赋',
    '把长处放大,顺自己的劲儿走',
    html`${chips(keywords)}
${box(
  '你的长处',
  persona?.strength ||
    html`你这一个${own(read, read.day.gan)}，自有一份别人替代不了的底色——把它认出来、用出来，就是你最省力的活法。`,
)}
${dim && html`<div class="bj-talent"><b>${gift}</b>之力在你身上较显——${dim.study || dim.career}</div>`}
${box('另一面（成长课题）', persona?.shadow || '凡事过犹不及，留意把长处用在对的火候上。', ' bj-shadow')}
<p class="bj-grow serif">「 ${persona?.grow || '认得自己，便走得稳。'} 」</p>`,
  )
}

/** 伍 */
export function secSocial(told: Told): Markup {
  const side = (label: string, god: ShiShen | undefined) => {
    const text = told.words.ssDim(god)?.social
    return text ? [dimLine(label, god, text)] : []
  }
  const sides = [
    ...side('与同辈 · 协作', top(told, '比肩', '劫财')),
    ...side('在社会 · 立身', top(told, '伤官', '食神', '正财', '正官', '七杀')),
  ]
  const plain = '你与人相处自有分寸，懂得在合适的距离里给彼此空间，是能合作也能独处的人。'
  return sec(
    '伍',
    '社交与生存 · 与人相处',
    '怎样与人配合,怎样在世间立身',
    html`<p class="bj-p">人怎么和别人相处、怎么在社会里立住，盘里也有线索。这部分看你"向外"的一面。</p>${sides.length ? sides : dimLine('与人相处', undefined, plain)}`,
  )
}

const WORDS_SHOWN = 10

/** 拾 */
export function secWords({ read: { day, strength, tally, dayRooted }, words }: Told): Markup {
  const all = [
    ...(words.riPersona(day.gan)?.keywords ?? []),
    ...strength.favorWx.map(wx => `借${wx}之力`),
    ...tally.dominant.map(group => `${group}当家`),
    dayRooted ? '立得住' : '随境而灵',
  ]
  return sec(
    '拾',
    '关键特点 · 把长处放大',
    '认得自己的几张王牌',
    html`<p class="bj-p">每个人都有长处和短处,我们只把<b>长处放大</b>——在你最顺手的几个点上发力,做事就更有把握、更顺。这几个词,记住它们:</p>${chips([...new Set(all)].slice(0, WORDS_SHOWN), ' bj-kw-big')}`,
  )
}

/** 总 */
export function secSummary({ read }: Told): Markup {
  const { day, strength, tally, dayRooted, liunian } = read
  const clash = liunian.zhiRels.some(({ type }) => type === '冲')
  const text = [
    dayRooted ? '盘中有根、立得住，' : '盘中轻灵、善借势，',
    `气势${strength.level}，`,
    strength.strong ? '能量已足，宜把力气向外用——' : '宜先蓄养、再发力——',
    `多走${strength.favorWx.join('、')}的方向最省力。`,
    `你身上${tally.dominant.join('、') || '五行均衡'}之力较显，这既是你的天赋，也是你与世界打交道的方式。`,
    `今年${liunian.gz}${liunian.ss}年，`,
    clash ? '是个"动"的年份，主动求变更顺;' : '宜稳中求进;',
    '把命象里那幅属于你的画面记在心里——认得自己，就走得稳。',
  ]
  return sec(
    '总',
    '汇总 · 一段话的你',
    '把核心都融在这里',
    html`<p class="bj-summary serif">你是${own(read, day.gz)}日生人，一个${day.yy + day.wx}的"你"。${text}</p>`,
  )
}
