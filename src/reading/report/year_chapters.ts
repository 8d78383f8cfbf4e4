/** The chapters about time: the present year, ten years one by one, the luck pillars. */
import { html, type Markup } from '../../base/html.ts'
import { mod, pillarAt } from '../../calendar/ganzhi.ts'
import { shiShen } from '../../engine/elements.ts'
import { branchTie, type LuckReading, type YearReading } from '../years.ts'
import { chars, dimLine, dot, sec, type Told, youngIn } from './parts.ts'
import type { Voice } from './voice.ts'

/**
 * Taken from the reading itself, so this union follows whatever `liunian` can put into `zhiRels`.
 */
type Tie = YearReading['zhiRels'][number]['type']

/**
 * The order here is the order of the sentences in `yearTies`, and it matches the precedence in
 * `branchTie`. `tenYears` looks up `mark` with a `!`, so each type needs a row, and the compiler
 * won't notice one that is missing. `ending` follows a comma in the English, while `zh` follows
 * the listed branches directly.
 */
const TIES: readonly { type: Tie; zh: string; en: readonly [meets: string, ending: string]; mark: string }[] = [
  {
    type: '冲',
    zh: '相冲——是"动"的一年:位置、节奏、心绪都容易被推着走,主动求变比被动应付更顺。',
    en: [
      'clashes with',
      'which tradition reads as movement: of places, plans and moods. It is easier to go first than to be pushed.',
    ],
    mark: 'clash',
  },
  {
    type: '合',
    zh: '相合——有牵近、有助缘,适合把人和事拉拢成事。',
    en: ['combines with', 'which tradition reads as drawing closer. A good year for bringing people together.'],
    mark: 'combine',
  },
  {
    type: '害',
    zh: '相害——亲近处易有些别扭与消耗,留意人事的远近与分寸。',
    en: ['harms', 'an old word for small misunderstandings close to home. Mind the distance.'],
    mark: 'harm',
  },
]

/** What the year's branch does with those of the chart. */
function yearTies({ t, listed, branches }: Voice, { zhiRels, zhi, zhiWx }: YearReading, strong: boolean): Markup {
  if (!zhiRels.length)
    return html`${t('今年流年与你命局大体相安,是个把节奏交回自己手里的年份。', 'This year leaves your chart in peace, and the pace to you.')}`
  // Goes by type and not by pillar, so two branches with the same tie share one sentence. In a 午
  // year a chart with 子 twice gets a single 冲 sentence that lists both pillars. Each natal branch
  // has one type at most, so none is told of twice.
  return html`${TIES.map(({ type, zh, en: [meets, ending] }) => {
    const met = zhiRels.filter(rel => rel.type === type)
    if (!met.length) return ''
    // whoever is to gather first and is told to go first would be told two things
    const small =
      type === '冲' &&
      !strong &&
      t(
        '你的盘宜先蓄养，那就先动小的：换个座位，改一趟车。',
        'Your chart likes to gather first, so begin with something small: another seat, another bus. ',
      )
    // 未 is “not yet” too: without marks the sentence would say the opposite
    return t(
      html`今年的地支「${zhi}」${type === '冲' && dot(zhiWx)}，与你${listed(met.map(rel => `${rel.label}支「${rel.zhi}」`))}${zh}${small}`,
      html`This year’s ${zhi} ${meets} your ${branches(met)}, ${ending} ${small}`,
    )
  })}`
}

/** Nobody is told of the luck pillar that they are in at the age of two hundred. */
const LONGEST_LIFE = 120

/** The present luck pillar; none before the first one, and none for people of long ago. */
function currentOf({ read: { dayun, meta } }: Told): LuckReading | undefined {
  const { current } = dayun
  // `locateDaYun` answers with the last pillar when all have passed, so without this limit
  // somebody born centuries ago would still be in one. A span of exactly 120 years passes, 121
  // does not. With an unknown year of birth the limit can't apply.
  const longAgo = meta.birthYear !== null && meta.year - meta.birthYear > LONGEST_LIFE
  return current && !('pre' in current) && !longAgo ? current : undefined
}

/** 捌 */
export function secYears(told: Told): Markup {
  const { words, read, voice } = told
  const { t, god } = voice
  const { liunian, meta, dayun, strength } = read
  const row = words.lnTheme(liunian.ss)
  const current = currentOf(told)
  // Three outcomes: the present pillar, the note for those whose first pillar is still to come, or
  // nothing for people of long ago and charts without pillars. The Chinese gives `startAge`, which
  // counts the year of birth as 1, and says so because the table below counts it as 0. The English
  // gives the year where there is one and so avoids the difference.
  const luck = current
    ? html`<p class="bj-p">${t(
        html`你当前正行${chars(current.gz)}大运(${current.ss},约${current.startAge}岁起)——这十年的大环境,是今年的底色。（这里是虚岁，比下面表里的多一岁。）`,
        html`You are in the ${chars(current.gz)} luck pillar (${god(current.ss)}, ${current.startYear ? `since ${current.startYear}` : `from about age ${current.startAge}`}): the climate of ten years, of which this is one.`,
      )}</p>`
    : dayun.current &&
      'pre' in dayun.current &&
      html`<p class="bj-p">${t('你尚未正式起运,早年以本命与家庭荫护为主。', 'Your luck pillars have not begun yet. Until then the chart itself counts, and home.')}</p>`
  // The texts fall back with `||` and not `??`, because `readWording` gives an empty string for a
  // missing text, and that has to be replaced as well.
  return sec(
    voice,
    '捌',
    t(`${meta.year} ${liunian.gz} · 流年 + 近十年`, `${meta.year} ${liunian.gz}, and ten years`),
    t('结合当下,看今年与往后十年逐年的风', 'This year, then year by year'),
    html`<div class="bj-ln-head"><span class="bj-ln-gz serif wx">${chars(liunian.gz)}</span><div><p class="bj-ln-ss">${t('流年十神 · ', 'Ten god of the year · ')}${god(liunian.ss)}</p><p class="bj-ln-theme serif">${row?.theme || yearOf(voice, liunian.ss)}</p></div></div>
<p class="bj-p">${yearTies(voice, liunian, strength.strong)}</p>
${dimLine(
  t('今年可把握', 'One thing for this year'),
  undefined,
  row?.focus ||
    t('把今年的力气投在你擅长、且能积累的事上。', 'Put this year’s effort where you are good, and where it adds up.'),
)}${dimLine(
  t('身体提醒', 'And for the body'),
  undefined,
  row?.body ||
    t(
      `顺着${liunian.gz}年的节奏调养作息,别让自己长期透支。`,
      'Go to bed when you are tired, and don’t make a habit of going without sleep.',
    ),
)}
${luck}
${tenYears(told, current)}`,
  )
}

/** What a year is called that has no theme. */
const yearOf = ({ t, god }: Voice, ss: YearReading['ss']) => t(`${ss}之年`, `A year of ${god(ss)}`)

function tenYears({ words, read: { day, meta }, voice, young }: Told, current: LuckReading | undefined): Markup {
  const { t } = voice
  const { year: now, birthYear } = meta
  // the schedule ends after 24 pillars: those born long ago have outlived it
  const since = current?.startYear
  // With a pillar from 2018 and the present year 2025, 2025 < 2028 holds and the rows run from
  // 2018 to 2027. Without a start year, or when the last pillar is over, they run from the present
  // year on and the heading names no pillar.
  const inLuck = since !== undefined && now < since + 10
  const first = inLuck ? since : now
  // `current!` holds because `inLuck` needs a start year, which only a present pillar can supply.
  const heading =
    inLuck && t(`（${current!.gz}大运 ${first}–${first + 9}）`, ` (${current!.gz} luck pillar, ${first}–${first + 9})`)
  const rows = Array.from({ length: 10 }, (_, i) => {
    const year = first + i
    // The cycle of sixty has 甲子 at 0, and the year 4 was one. For 2024 that makes 2020, which
    // leaves 40: 甲辰.
    const pillar = pillarAt(mod(year - 4, 60))
    const god = shiShen(day.gan, pillar.charAt(0))
    // Only the day branch counts here, as the note above the table says, whereas `yearTies` looks
    // at all the pillars. A year can therefore have a sentence there and no mark here.
    const type = branchTie(day.zhi, pillar.charAt(1))
    const tie = type && t<string>(type, TIES.find(known => known.type === type)!.mark)
    // Plain difference of years, so the year of birth is age 0, one less than the ages in
    // `secLuck`. Years before birth get no age.
    const age =
      birthYear !== null &&
      year >= birthYear &&
      html`<small>${t(`${year - birthYear}岁`, `age ${year - birthYear}`)}</small>`
    const present = year === now
    // Past years take the young wording if the person was young then, even when the reading is for
    // a grown-up. The present and later years take it only in a young reading, and only as long as
    // `youngIn` still holds for that year.
    const youngThen = youngIn(year, birthYear) && (young || year < now)
    return html`<div class="bj-ly${present && ' on'}" role="listitem"${present && html` aria-current="date"`}><span class="bj-ly-y">${year}${age}</span><span class="bj-ly-gz serif wx">${chars(pillar)}</span><span class="bj-ly-ss">${voice.god(god)}${tie && html`<i class="bj-ly-mk">${tie}</i>`}</span><span class="bj-ly-th">${words.lnTheme(god, youngThen)?.theme || yearOf(voice, god)}${present && t('　·今年', ' · this year')}</span></div>`
  })
  return html`<h3 class="bj-subt serif">${t('近十年流年 · 逐年的风', 'Ten years, one by one')}${heading}</h3>
<p class="bj-note">${t(
    html`流年是每一年的"天气"，配着大运一起看。下面逐年列出当年的十神与主题，<b>冲 / 合 / 害</b>标的是这年与你<b>日柱</b>的牵动——可作那一年用力、处事方向的参考。`,
    html`A year is like the weather; the luck pillar is the climate. Each line has the ten god of its year and something to try. <b>Clash, combine and harm</b> tell how the year meets your <b>day pillar</b>.`,
  )}</p>
<div class="bj-ly-tab" role="list">${rows}</div>`
}

const LUCK_SHOWN = 8

/** 玖 */
export function secLuck(told: Told): Markup {
  const { words, read, voice } = told
  const { t } = voice
  // Without any pillars the whole chapter is left out, heading included.
  if (!read.dayun.list.length) return html``
  const current = currentOf(told)
  const shown = read.dayun.list.slice(0, LUCK_SHOWN)
  const cells = shown.map(luck => {
    // Compares objects, not values. This works because `locateDaYun` returns the entry of the list
    // itself, with `_idx` added to it; a copy would leave no cell marked.
    const on = luck === current
    return html`<div class="bj-dy${on && ' on'}" role="listitem"${on && html` aria-current="true"`}><span class="bj-dy-age">${t(`${luck.startAge}岁`, `Age ${luck.startAge}`)}</span>${chars(luck.gz)}<span class="bj-dy-ss">${voice.god(luck.ss)}</span><span class="bj-dy-yr">${luck.startYear}</span></div>`
  })
  const intro =
    words.luckText ||
    t(
      '大运是十年一段的大环境气候,顺逆随你的阴阳而定。它不论吉凶,只问:这十年的风往哪吹,你如何借势扬长。',
      'A luck pillar is the climate of ten years. It is neither good nor bad: it tells which way the wind blows.',
    )
  // The sentence about the shaded cell depends on `shown`, not on `current` alone: somebody in the
  // ninth pillar has a present one, but no cell here is shaded for it.
  return sec(
    voice,
    '玖',
    t('大运 · 长程的风向', 'Luck pillars'),
    t('十年一段,借势而行', 'Ten years at a time'),
    html`<p class="bj-p">${intro}</p><div class="bj-dy-row wx" role="list">${cells}</div><p class="bj-note">${current && shown.includes(current) && html`${t('高亮处为你当前所行大运。', 'The shaded one is where you are now.')} `}${t('起运的岁数是虚岁，出生那年算 1 岁。', 'Ages in this table count the year of birth as 1.')}</p>`,
  )
}
