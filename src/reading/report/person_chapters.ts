/** The chapters about the person: who had the same chart, their sides, their gifts, how they are with others. */
import { html, type Markup } from '../../base/html.ts'
import type { ShiShen } from '../../engine/elements.ts'
import { pickTop, SS_GROUP, type SsGroup, ssPresent } from '../strength.ts'
import { chips, dimLine, oldIn, own, sec, type Told } from './parts.ts'

const FAMOUS_SHOWN = 6

/** 印 */
export function secFamous({ input: { famousMatch }, voice }: Told): Markup {
  // Null, undefined and an empty list all leave here, before sec is called, so a chart without a
  // match gets neither the title nor the introduction, which says that somebody was found.
  if (!famousMatch?.length) return html``
  const { t } = voice
  // The first six are kept in the order in which they come; nothing is sorted here, so whoever
  // fills famousMatch decides who is seen.
  const cards = famousMatch.slice(0, FAMOUS_SHOWN).map(({ name, sameTime, bazi, brief, cat }) => {
    // Empty or absent parts drop out before the join, so no separator is left over: “画家” with an
    // empty cat gives just “画家”. With both empty the result is an empty string, and the card below
    // has no third paragraph.
    const about = [brief, cat].filter(Boolean).join(' · ')
    // The tag claims only what matched. Without sameTime the hour is not vouched for, so just
    // three pillars are named.
    const same = sameTime ? t('全盘八字相同', 'All eight characters') : t('年月日三柱相同', 'Year, month and day')
    return html`<div class="bj-fm"><p class="bj-fm-h"><b class="serif">${name}</b><span class="bj-fm-tag">${same}</span></p><p class="bj-fm-bz serif">${bazi}</p>${about && html`<p class="bj-fm-b">${about}</p>`}</div>`
  })
  return sec(
    voice,
    '印',
    t('时局印证 · 与你同此一局的人', 'The same chart'),
    t('史上同盘者(只列真实相同,绝不附会)', 'People of history with your pillars'),
    html`<p class="bj-p">${t(
      html`在我们收录的历史人物里，恰好找到与你<b>同此一局</b>的人——一样的「时局」，各自走出了不同的人生。仅作文化趣味的印证，<b>同盘不等于同命</b>，路终究由人自己走。`,
      html`Among the historical people in our library, somebody has <b>the same pillars</b> as you, and a life all their own. Take it as a curiosity: <b>the same chart is not the same life</b>.`,
    )}</p>${cards}`,
  )
}

/** The strongest of some ten gods in this chart. */
function top({ input, read }: Told, ...gods: ShiShen[]): ShiShen | undefined {
  // Gods are counted against the day stem, over the stems and branches of the input. Undefined
  // means that none of the gods asked for was picked, so a caller needs a text for that case.
  return pickTop(ssPresent(read.day.gan, input.gans, input.zhis), gods)
}

/** 叁 */
export function secPortrait(told: Told): Markup {
  const { words, read, voice, young, small } = told
  const { t } = voice
  const male = read.meta.gender === 1
  const old = oldIn(read.meta.year, read.meta.birthYear)
  // This list and the one for family share out the ten gods, six here and four there, with none in
  // both. Love draws on the same gods as career, so one god may head both of those sides.
  const career = top(told, '正官', '七杀', '正财', '偏财', '伤官', '食神')
  const family = top(told, '正印', '偏印', '比肩', '劫财')
  // A man’s love is read from the two Wealth gods, a woman’s from the two Officer gods. A gender
  // other than 1 takes the second way, here and in the texts below.
  const love = male ? top(told, '正财', '偏财') : top(told, '正官', '七杀')
  const none = male
    ? t(
        '正偏财未明透——感情上你不太被外在条件牵着走，更认"投不投契、舒不舒服"，慢热而长情。',
        'The chart has no Wealth star. In love you don’t go by what somebody has; you go by whether it fits. You warm up slowly, and stay.',
      )
    : t(
        '官杀未明透——感情上你不轻易被安排，更看重彼此的尊重与节奏，宁缺毋将就。',
        'The chart has no Officer star. In love nobody arranges things for you. Respect counts, and so does your own pace.',
      )
  // The text about a missing star is used only if no such god was picked. If there is a god but
  // the wording has no text for it, this gives undefined and the general sentence at the end of
  // the chapter steps in, so the reader is not told that a star is absent when it is there.
  const loved = () => (love ? words.ssDim(love)?.[male ? 'love_m' : 'love_f'] : none)
  // Goes to the young texts of the row directly, because love_m and love_f are written for adults
  // and remain in the row even after the young texts were laid over it. It ends in a text of its
  // own, so a young reader does not reach the general sentence about love.
  const friends = () =>
    (love && words.ssDim(love)?.young?.love) ||
    t(
      '交朋友你不看谁的玩具新，玩得到一起就一直玩。换了地方玩，也记得回去打个招呼。',
      'You don’t choose friends by their new toys; if it is fun, you stay. When you play somewhere else, go back and say hello all the same.',
    )
  // Without a god the middle argument is undefined, and the line goes out with its label and text
  // alone.
  const side = (label: string, god: ShiShen | undefined, text: string) => dimLine(label, god && voice.god(god), text)
  // Small is asked before young, so that a child who counts as both gets the shorter list without
  // school. Each choice is a pair, the end of the title and the phrase for the first paragraph;
  // they change together to stay in step with the sides printed below.
  const [title, yous] = small
    ? t(['家庭 · 朋友', '家里的你、朋友中间的你'], ['Home and friends', 'is at home, goes out and meets friends'])
    : young
      ? t(
          ['学校 · 家庭 · 朋友', '学校里的你、家里的你、朋友中间的你'],
          ['School, home, friends', 'goes to school, comes home and meets friends'],
        )
      : t(
          ['事业 · 家庭 · 爱情', '事业里的你、家里的你、感情里的你'],
          ['Work, family, love', 'works, comes home and falls in love'],
        )
  // For small children the first side is left out altogether, to match the title. Each side tries
  // the wording first and then its own sentence, so the chapter is complete even when wording is
  // null.
  return sec(
    voice,
    '叁',
    t('立体画像 · ', '') + title,
    t('一个有血有肉、可被看见的你', 'You, from more than one side'),
    html`<p class="bj-p">${t(
      `把这八个字立起来看，你是一个立体的人——有${yous}。下面顺着盘中最突出的力量，描你几个侧面。${old ? '讲到上班、考试的地方，认的是从前的你，也算数。' : ''}`,
      `One person ${yous}, and is a little different each time. These sides go by what is strongest in the chart.${old ? ' Where it speaks of offices or exams, your younger self counts too.' : ''}`,
    )}</p>${
      !small &&
      side(
        young ? t('学校 · 功课', 'School') : t('事业 · 工作', 'Work'),
        career,
        words.ssDim(career)?.career ||
          t(
            '你做事自有一套节奏，适合在能发挥所长的位置上稳稳积累，把擅长的事做深做透。',
            'You work at a pace of your own, and do best where you can get thoroughly good at one thing.',
          ),
      )
    }${side(
      t('家庭 · 六亲', 'Family'),
      family,
      words.ssDim(family)?.family ||
        t(
          '你与家人之间自有一份牵系，给得出也接得住，家是你蓄力与归依的地方。',
          'You can give to your family, and take from them too. Home is where you get your strength back.',
        ),
    )}${side(
      young ? t(small ? '朋友' : '朋友 · 同学', 'Friends') : t(`感情 · 婚恋${male ? '（乾造）' : '（坤造）'}`, 'Love'),
      love,
      (young ? friends() : loved()) ||
        t('感情看重真心与分寸,顺其自然处最自在。', 'In love, sincerity and a sense of measure count for you.'),
    )}`,
  )
}

/** What somebody learns by; small children have yet to find out. */
const giftOf = (told: Told) =>
  told.small ? undefined : top(told, '食神', '伤官', '正印', '偏印', '正官', '七杀', '正财', '偏财', '比肩', '劫财')

/** 肆 */
export function secTrait(told: Told): Markup {
  const { words, read, voice } = told
  const { t } = voice
  // Persona may be undefined, and a row may have only some of its texts. Strength, shadow and grow
  // each fall back by themselves, and an empty string falls back as well, so wording and own texts
  // can stand side by side in one chapter.
  const persona = words.riPersona(read.day.gan)
  const plain = t(['真诚', '有定力', '重情义', '肯钻研'], ['Sincere', 'Steady', 'Loyal', 'Curious'])
  // Undefined for small children, which also removes the talent paragraph below: it needs both a
  // god and a wording row for it.
  const gift = giftOf(told)
  const dim = words.ssDim(gift)
  // The extra class is glued to the first one, so it has to bring its own leading space, as “
  // bj-shadow” does.
  const box = (label: string, text: Markup | string, more = '') =>
    html`<div class="bj-trait-box${more}"><b class="bj-trait-lab">${label}</b><p class="bj-p">${text}</p></div>`
  return sec(
    voice,
    '肆',
    t('个人特质 · 天赋', 'Character and gifts'),
    t('把长处放大,顺自己的劲儿走', 'What you do without trying'),
    html`${chips(persona?.keywords?.length ? persona.keywords : plain)}
${box(
  t('你的长处', 'Your strong side'),
  persona?.strength ||
    t(
      html`你这一个${own(read, read.day.gan)}，自有一份别人替代不了的底色——把它认出来、用出来，就是你最省力的活法。`,
      html`Nobody else does ${own(read, read.day.gan)} quite the way you do. Find out what that is, and use it.`,
    ),
)}
${dim && gift && html`<div class="bj-talent"><b>${voice.god(gift)}</b>${t('之力在你身上较显——', ' is strong in you: ')}${dim.study || dim.career}</div>`}
${box(t('另一面（成长课题）', 'The other side of it'), persona?.shadow || t('凡事过犹不及，留意把长处用在对的火候上。', 'Too much of a strength is a weakness. Mind the dose.'), ' bj-shadow')}
<p class="bj-grow serif">${t('「 ', '“')}${persona?.grow || t('认得自己，便走得稳。', 'Know yourself, walk steadily.')}${t(' 」', '”')}</p>`,
  )
}

/** 伍 */
export function secSocial(told: Told): Markup {
  const { voice } = told
  const { t } = voice
  // Gives a list of one line or of none, so that the sides can be spread together and counted
  // afterwards. Without wording both lists are empty, and the plain text below becomes the only
  // line.
  const side = (label: string, god: ShiShen | undefined) => {
    const text = told.words.ssDim(god)?.social
    return text && god ? [dimLine(label, voice.god(god), text)] : []
  }
  const sides = [
    ...side(t('与同辈 · 协作', 'With equals'), top(told, '比肩', '劫财')),
    ...side(t('在社会 · 立身', 'Out in the world'), top(told, '伤官', '食神', '正财', '正官', '七杀')),
  ]
  const plain = t(
    '你与人相处自有分寸，懂得在合适的距离里给彼此空间，是能合作也能独处的人。',
    'You leave people room and keep some for yourself. You can work together, and you can be alone.',
  )
  return sec(
    voice,
    '伍',
    t('社交与生存 · 与人相处', 'With other people'),
    t('怎样与人配合,怎样在世间立身', 'How you get on'),
    html`<p class="bj-p">${t(
      '人怎么和别人相处、怎么在社会里立住，盘里也有线索。这部分看你"向外"的一面。',
      'This is the side of you that others see first.',
    )}</p>${sides.length ? sides : dimLine(t('与人相处', 'With others'), undefined, plain)}`,
  )
}

const WORDS_SHOWN = 10

/** The groups of ten gods in plain words: what it means that one is in charge (当家), and what they are about. */
const GROUP_WORDS: Readonly<Record<SsGroup, { zh: string; chip: string; about: string }>> = {
  比劫: { zh: '肯跟人并肩', chip: 'Shoulder to shoulder', about: 'doing things side by side' },
  食伤: { zh: '会做会说', chip: 'Makes things', about: 'making things and speaking up' },
  财: { zh: '算得清', chip: 'Practical', about: 'what can be counted and put to use' },
  官杀: { zh: '扛得住', chip: 'Takes charge', about: 'rules, and pressure' },
  印: { zh: '肯学', chip: 'Always learning', about: 'learning, and being looked after' },
}

/** 拾 */
export function secWords({ read: { day, strength, tally, dayRooted }, words, voice }: Told): Markup {
  const { t } = voice
  // The order is a ranking, since the list is cut from the end: the words of the persona come
  // first, then the favourable elements, the dominant groups, and last whether the day is rooted.
  const all = [
    ...(words.riPersona(day.gan)?.keywords ?? []),
    ...strength.favorWx.map(wx => t(`借${wx}之力`, `Leans on ${voice.wx(wx)}`)),
    ...tally.dominant.map(group => t(`${group}当家`, GROUP_WORDS[group].chip)),
    dayRooted ? t('立得住', 'Stands firm') : t('随境而灵', 'Travels light'),
  ]
  // Repeats go before the cut, so a word that comes twice does not use up two places. Ten
  // different keywords from the persona fill all the places and push out everything after them.
  const shown = [...new Set(all)].slice(0, WORDS_SHOWN)
  // Explains only those groups whose word survived the cut. In an English reading the shown words
  // are the chips, so nothing matches here, the list is empty and the note is not printed.
  const plain = tally.dominant
    .filter(group => shown.includes(`${group}当家`))
    .map(group => `「${group}当家」就是${GROUP_WORDS[group].zh}`)
  return sec(
    voice,
    '拾',
    t('关键特点 · 把长处放大', 'Words to remember'),
    t('认得自己的几张王牌', 'The cards in your hand'),
    html`<p class="bj-p">${t(
      html`每个人都有长处和短处,我们只把<b>长处放大</b>——在你最顺手的几个点上发力,做事就更有把握、更顺。这几个词,记住它们:`,
      html`Everybody has strong and weak sides. These are <b>the strong ones</b>, in a few words each:`,
    )}</p>${chips(shown, ' bj-kw-big')}${plain.length > 0 && html`<p class="bj-note">${plain.join('，')}。</p>`}`,
  )
}

/** 总 */
export function secSummary(told: Told): Markup {
  const { read, words, voice } = told
  const { t, wx } = voice
  const { day, strength, tally, dayRooted, liunian } = read
  // One clash among the relations of the year’s branch is enough to turn the advice from steady
  // steps to going first.
  const clash = liunian.zhiRels.some(({ type }) => type === '冲')
  // Has to be the same choice as in the chapter on gifts, because the sentence for “alone” refers
  // back to it. Suppose 正印 weighs most by itself while 比劫 is the only dominant group: the two
  // chapters would seem to disagree, so one sentence explains the two ways of counting. Small
  // children have no gift, hence no such sentence.
  const gift = giftOf(told)
  // one god may weigh most, and two others more together
  const alone = gift && tally.dominant.length > 0 && !tally.dominant.includes(SS_GROUP[gift])
  // A function, like its English counterpart, because t receives both of its arguments ready made.
  // This way only the chosen language is put together, by the call at the very end.
  const chinese = () => [
    dayRooted ? '盘中有根、立得住，' : '盘中轻灵、善借势，',
    `气势${strength.level}，`,
    strength.strong ? '能量已足，宜把力气向外用——' : '宜先蓄养、再发力——',
    `多走${strength.favorWx.join('、')}的方向最省力。`,
    `你身上${tally.dominant.join('、') || '五行均衡'}之力较显，这既是你的天赋，也是你与世界打交道的方式。`,
    alone ? `前面说${gift}较显，是一个一个看；这里是两个一组合起来看。` : '',
    `今年${liunian.gz}${liunian.ss}年，`,
    clash ? '是个"动"的年份，主动求变更顺;' : '宜稳中求进;',
    clash && !strength.strong ? '先动小的，攒够了力气再动大的。' : '',
    '把命象里那幅属于你的画面记在心里——认得自己，就走得稳。',
  ]
  const english = () => {
    const groups = tally.dominant.map(group => `${voice.group(group)} (${GROUP_WORDS[group].about})`)
    // There are five groups in all, so with four or five of them dominant a list would single out
    // nothing.
    const most = groups.length > 3 ? 'a little of everything' : voice.listed(groups)
    const theme = words.lnTheme(liunian.ss)?.theme ?? ''
    // The pieces are joined without anything between them, so each carries its own spaces and
    // stops. The piece about the year has no full stop, since a theme may follow: “New work”
    // becomes “: new work”, and the next piece opens with the stop. Without a theme that stop
    // follows directly.
    return [
      `The chart ${dayRooted ? 'has roots' : 'travels light'} and is `,
      strength.strong
        ? `${voice.level(strength.level)}: use that outwards, towards `
        : `${strength.level === '中和' ? 'near the middle' : 'on the soft side'}: gather first and act afterwards, close to `,
      html`${voice.listed(strength.favorWx.map(wx))}. What shows most in you is ${most}. `,
      alone && `Under your gifts it was ${voice.god(gift)}: there each god counts by itself, here they go in pairs. `,
      `This is a ${liunian.gz} year, ${voice.god(liunian.ss)} for you`,
      theme && `: ${theme.charAt(0).toLowerCase()}${theme.slice(1)}`,
      clash
        ? `. It is a year that moves, and going first is easier than being pushed${strength.strong ? '' : ': begin with something small'}. `
        : '. Take it in steady steps. ',
      'The landscape a few pages back is yours to keep.',
    ]
  }
  return sec(
    voice,
    '总',
    t('汇总 · 一段话的你', 'In one paragraph'),
    t('把核心都融在这里', 'All of it, in short'),
    html`<p class="bj-summary serif">${t(
      html`你是${own(read, day.gz)}日生人，一个${voice.master(day)}的"你"。`,
      html`You were born on a ${own(read, day.gz)} day: a ${voice.master(day)} “you”. `,
    )}${t(chinese, english)()}</p>`,
  )
}
