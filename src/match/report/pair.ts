/** A chapter on two people: their day masters, their day and year branches, and everything else between their pillars. */
import { html, type Markup } from '../../base/html.ts'
import { type Branch, HIDDEN_STEMS, nayin } from '../../calendar/ganzhi.ts'
import { GAN_YY, type ShiShen, shiShen, WX_KE, WX_SHENG, type Wx } from '../../engine/elements.ts'
import { zhiRel } from '../../engine/match/lookups.ts'
import { holds } from '../../engine/match/pair.ts'
import type { GroupRelation, HePanPerson, PairCat, TwoRelation } from '../../engine/match/types.ts'
import { pairFigure } from '../result/figure.ts'
import type { Book, PairFacts } from './book.ts'
import { elementsSection } from './elements.ts'
import { fact, list, note, reading, rule, section, source, sub, tableHtml, tag } from './kit.ts'
import { luckSection } from './luck.ts'
import { dayStems, isControl, oneControls, pairBrief } from './overview.ts'
import { starsSection } from './stars.ts'
import { pairSummary } from './summary.ts'
import { anheStems, catName, isTold, posOf, read, relText, shortCat, ssWhy, stemSaid, type Voice } from './voice.ts'

/**
 * Builds the chapter as an ordered list of titled parts, then numbers them by position: in chapter
 * 3 the spouse palaces become 3.2. The figure and the brief stand in front without a number.
 * Adding or moving an entry therefore renumbers what follows.
 */
export function pairChapter(book: Book, facts: PairFacts, chapter: number): Markup {
  const { voice, match, figure } = book
  const { t } = voice
  const { a, b } = facts
  // the word is explained where it is read first
  const [stems, days] = [oneControls(facts), zhiRel(a.dz, b.dz).some(isControl)]
  // The order here is tied to the flags above. The note on control goes into the brief if the day
  // stems need it, else to the day branches, else to the year branches. Putting the year part
  // before the day part would explain the word after its first use.
  const sections: [title: string, content: Markup][] = [
    [t('日主相见', 'Day masters'), dayMasterSection(voice, facts)],
    [t('夫妻宫相见（日支）', 'Spouse palaces (day branches)'), branchLayerSection(voice, facts, 2, !stems)],
    [
      t('生肖与年命（年支）', 'Zodiac (year branches)'),
      html`${branchLayerSection(voice, facts, 0, !stems && !days)}${yearNotes(voice, facts)}`,
    ],
    [t('其余各柱的关系', 'Relations between the other pillars'), otherPillarsSection(voice, facts)],
    [t('五行互补', 'Elements'), elementsSection(voice, facts)],
    [t('神煞互见', 'Stars between you'), starsSection(book, facts)],
    [t('大运对照（未来 30 年）', 'Luck pillars (next 30 years)'), luckSection(book, facts)],
    [t('本对小结', 'Summary for this pair'), pairSummary(book, facts)],
  ]
  // Title and content are joined before wrapping, so that the summary, which has to stay the last
  // entry, sits with its heading inside one hpr-keep block.
  const shown = sections.map(([title, content], i) => {
    const whole = html`${section(`${chapter}.${i + 1}`, title)}${content}`
    return i === sections.length - 1 ? html`<div class="hpr-keep">${whole}</div>` : whole
  })
  return html`<figure class="hp-fig">${pairFigure(match, facts.pair, figure)}</figure><div class="hpr-brief"><p class="hpr-pi">${pairBrief(voice, facts)}</p>${stems && note(voice.say('note controls'))}</div>${shown}`
}

function dayMasterSection(voice: Voice, facts: PairFacts): Markup {
  const { pair, a, b } = facts
  const { t, say } = voice
  // Two stems can be related in more than one way, so the phrases are joined into one sentence.
  const relations = dayStems(voice, facts).join(t('；', '; '))
  const [one, other] = [stemSaid(voice, a.dg), stemSaid(voice, b.dg)]
  const stems = t(
    `${a.key} 日干${one}，${b.key} 日干${other}：${relations}。`,
    `${a.key}’s day stem ${one}, ${b.key}’s ${other}: ${relations}.`,
  )
  // The second view receives the ten god of the first. When both are the same, as with two 甲 who
  // are 比肩 to one another, its meaning is told once. The note on yang and yin is added for a
  // combination alone, and the note on spouse stars appears once even if both directions have one.
  return html`${fact(stems)}${pair.day.gan && reading(voice, say(`day ${pair.day.gan}`))}${seen(voice, a, b)}${seen(voice, b, a, pair.day.aSeesB)}${
    pair.day.gan === 'he' && note(yinAndYang(voice, a, b))
  }${(spouseStar(voice, a, b) || spouseStar(voice, b, a)) && note(say('note spouses'))}${rule(voice, say('by 十神'))}`
}

/** What one person is to the other. `told`: the ten god whose meaning stands above already. */
function seen(voice: Voice, viewer: HePanPerson, viewed: HePanPerson, told?: ShiShen): Markup {
  const { en, say, god } = voice
  const { ss, why } = ssWhy(voice, viewer.dg, viewed.dg)
  const [v, w] = [viewer.key, viewed.key]
  const view = ss === told ? '' : say(`view ${ss}`)
  const star = spouseStar(voice, viewer, viewed)
  return fact(
    en
      ? html`From ${v}’s side: ${w}’s day stem ${viewed.dg} is ${v}’s <b>${god(ss)}</b> (${why}). ${view}${star}`
      : html`以 ${v} 看 ${w}：${w} 的日干「${viewed.dg}」是 ${v} 的<b>「${ss}」</b>（${why}）。${view}${star}`,
  )
}

/** Tradition sees a man's wife in his wealth, a woman's husband in her officer; nothing where the sexes or gods are others. */
function spouseStar({ t }: Voice, viewer: HePanPerson, viewed: HePanPerson): string {
  // The ten god is taken from the viewer's side, so swapping the arguments gives a different
  // answer. 正财 and 正官 begin with 正 and count as direct; 偏财 and 七杀 do not.
  const ss = shiShen(viewer.dg, viewed.dg)
  const direct = ss.startsWith('正')
  const [v, w] = [viewer.key, viewed.key]
  // A truthy gender is a man, 0 a woman. A man of 甲 meeting a woman of 己 sees 正财, his direct wife
  // star; seen from her side he is 正官 and reaches the branch below. Two people of the same sex
  // match neither branch.
  if (viewer.gender && !viewed.gender && (ss === '正财' || ss === '偏财')) {
    return t(
      `男命以财星为妻星：${w} 的日干正是 ${v} 的${direct ? '正' : '偏'}妻星。`,
      ` A man’s Wealth star is his spouse star: ${w}’s day stem is ${v}’s ${direct ? 'direct' : 'indirect'} spouse star.`,
    )
  }
  if (!viewer.gender && viewed.gender && (ss === '正官' || ss === '七杀')) {
    return t(
      `女命以官杀为夫星：${w} 的日干正是 ${v} 的${direct ? '正夫星' : '偏夫星（七杀）'}。`,
      ` A woman’s Officer stars are her husband stars: ${w}’s day stem is ${v}’s ${direct ? 'direct' : 'indirect (Seven Killings)'} husband star.`,
    )
  }
  return ''
}

/**
 * Expects two stems that combine. Such a pair has one yang and one yin stem, so looking at the
 * first person's stem is enough to place both: for 甲 with 己, the one with 甲 is yang.
 */
function yinAndYang({ t, say }: Voice, a: HePanPerson, b: HePanPerson): string {
  const [yang, yin] = GAN_YY[a.dg] ? [a, b] : [b, a]
  // Empty for two people of the same sex, which leaves the general sentence alone below.
  const sexes = yang.gender === yin.gender ? '' : yang.gender ? 'note manYang' : 'note womanYang'
  return say('note yinYang') + (sexes && t('', ' ') + say(sexes))
}

/** Two branches at the same pillar, with every rule and reading that belongs to them. */
function branchLayerSection(voice: Voice, { a, b }: PairFacts, pos: 0 | 2, explains: boolean): Markup {
  const { t, say } = voice
  // Positions 0 and 2 exist in a chart of three pillars too, so an unknown hour does not matter
  // here.
  const [x, y] = [a.z[pos]!, b.z[pos]!]
  const at = posOf(voice, pos)
  // each layer has scenes of its own; those of `cat` are for the other pillars
  const scenes = pos === 2 ? 'day-branch' : 'year-branch'
  const branch = ({ key, z }: HePanPerson) => t(`${key} 的${at}支「${z[pos]}」`, `${key}’s ${at} branch ${z[pos]}`)
  // One pair of branches can carry several relations. The sentence names them all, while rule and
  // reading follow just for the kinds that isTold lets through. The calm note depends on those
  // kinds, not on the full list.
  const tags = zhiRel(x, y)
  const kinds = tags.filter(isTold).map(tag => tag.t)
  const phrases = tags.map(rel => relText(voice, rel, x, y, a.key, b.key)).join(t('；', '; '))
  return html`${fact(`${branch(a)} × ${branch(b)}${t('：', ': ')}${phrases}${t('。', '.')}`)}${explains && tags.some(isControl) && note(say('note controls'))}${kinds.map(
    kind =>
      html`${rule(voice, `${catName(voice, kind)}${t('：', ': ')}${say(`rule ${kind}`)}`)}${reading(voice, say(`${scenes} ${kind}`))}`,
  )}${!kinds.length && note(say('note calm'))}${thorn(voice, x, y, kinds)}`
}

/**
 * The set phrase for a bond with this kind of friction in it. Kinds that bond have no entry; a
 * kind that holds rejects needs one, because bondThornNote reads the table without a check.
 * Related kinds share a phrase on purpose, see the Set there.
 */
const STRAIN: Readonly<Partial<Record<PairCat, readonly [zh: string, en: string]>>> = {
  xing: ['「合中有刑」', 'punish'],
  zixing: ['「合中有刑」', 'punish'],
  hai: ['「合中有害」', 'harm'],
  po: ['「合中有破」', 'break'],
  chong: ['「合中有冲」', 'clash'],
  ganchong: ['「合中有冲」', 'clash'],
}

/** Two characters that combine and rub at once; nothing for others. */
function bondThornNote(voice: Voice, x: string, y: string, kinds: readonly PairCat[]): string {
  const { t } = voice
  // For 寅 with 亥 the kinds liuhe and po split into one bond and one thorn, which gives 「合中有破」.
  // With either side empty there is nothing mixed to tell and the text stays empty.
  const [bonds, thorns] = [kinds.filter(holds), kinds.filter(kind => !holds(kind))]
  if (!bonds.length || !thorns.length) return ''
  const names = (cats: readonly PairCat[]) => cats.map(cat => shortCat(voice, cat)).join('、')
  // The index picks the language, 0 for Chinese and 1 for English. The Set drops repeats, so xing
  // and zixing together yield one phrase.
  const words = (i: 0 | 1) => Array.from(new Set(thorns.map(cat => STRAIN[cat]![i])))
  return t(
    `「${x}」「${y}」既${names(bonds)}又${names(thorns)}：传统称${words(0).join('')}，亲近之中带摩擦，两面都要看到。`,
    `${x} and ${y} both combine and ${words(1).join(', ')}: traditionally “a bond with a thorn”; closeness and friction come together.`,
  )
}

/**
 * Passes the empty text on as it is, so that no empty note is drawn.
 */
const thorn = (voice: Voice, x: string, y: string, kinds: readonly PairCat[]) => {
  const text = bondThornNote(voice, x, y, kinds)
  return text && note(text)
}

function yearNotes({ en, say }: Voice, { a, b }: PairFacts): Markup {
  const [na, nb] = [nayin(a.gz[0]!), nayin(b.gz[0]!)]
  // The last character of a nayin name is its element: 甲子 is 海中金, hence 金.
  const [x, y] = [na.slice(-1) as Wx, nb.slice(-1) as Wx]
  // Kept as a function so that it runs after both names are known to exist. Five elements leave
  // five cases, and the last return needs no test: for 金 with 火 neither is equal, neither feeds
  // the other and 金 does not control 火, so the answer is 火克金.
  const flow = () => {
    if (x === y) return '比和'
    if (WX_SHENG[x] === y) return `${x}生${y}`
    if (WX_SHENG[y] === x) return `${y}生${x}`
    return WX_KE[x] === y ? `${x}克${y}` : `${y}克${x}`
  }
  // Told in Chinese alone; an English report goes straight to the zodiac note. The same happens
  // when either nayin name is empty.
  const told =
    !en && na && nb && `年命纳音：${a.key} ${na}，${b.key} ${nb}（纳音五行${x}与${y}：${flow()}）。${say('note nayin')}`
  return html`${told && note(told)}${note(say('note zodiac'))}`
}

// ---- All other pillars ----

const ORDER = ['ganhe', 'liuhe', 'banhe', 'anhe', 'ganchong', 'chong', 'xing', 'zixing', 'hai', 'po'] as const

/** A relation without the places that other sections tell: day with day, and year branch with year branch. */
function elsewhere(relation: TwoRelation): TwoRelation[] {
  // Stem relations are recognised by the prefix of their kind, so a new stem kind has to begin
  // with gan as well.
  const stems = relation.cat.startsWith('gan')
  // Each place is a pair of pillar positions, the first person's before the second's. [2, 2] goes
  // for stems and branches alike, [0, 0] for branches only, since the year section does not speak
  // of stems. From [2, 2] and [0, 2] the second remains.
  const ps = relation.ps.filter(([i, j]) => i !== j || !(i === 2 || (i === 0 && !stems)))
  // Returns a list for flatMap, in which a relation without places vanishes. The copy keeps the
  // analysis itself unchanged for the other sections that read it.
  return ps.length ? [{ ...relation, ps }] : []
}

function labelOf(voice: Voice, { cat, label, a, b, hua, wx: element }: TwoRelation): string {
  const { en, wx } = voice
  const e = hua || element
  const both = `${a.ch}-${b.ch} (${read(a.ch + b.ch)})`
  // These two kinds get their wording from the characters and not from the label.
  if (cat === 'xing') return en ? `${both} punishment` : `「${a.ch}${b.ch}」相刑`
  if (cat === 'anhe') return en ? `${both} hidden` : `「${a.ch}${b.ch}」暗合`
  if (en) return `${both} ${catName(voice, cat).toLowerCase()}${e ? ` (${wx(e)})` : ''}`
  // Quotes the first two characters and moves a closing 化 with its element into brackets: 甲己合化土
  // would become 「甲己」合（化土）. It relies on labels that begin with exactly the two characters.
  return label.replace(/^../, '「$&」').replace(/化(.)$/, '（化$1）')
}

function otherPillarsSection(voice: Voice, { pair, a, b }: PairFacts): Markup {
  const { t, say } = voice
  const kept = [...pair.gan, ...pair.zhi].flatMap(elsewhere)
  // Sorts by kind in the order of ORDER. A kind absent from that list would drop out of the table
  // and the meanings, although moreNotes would still receive it through kept.
  const told = ORDER.flatMap(cat => kept.filter(relation => relation.cat === cat))
  if (!told.length && !pair.combos.length) return fact(say('note noOther'))

  const palace = (pos: number) => t(PALACE[pos]![0], PALACE[pos]![1])
  // One row for each place. A relation found at three places gives one row with tag and label,
  // followed by two that say "same", so the rows of a relation must stay together.
  const rows = told.flatMap(relation =>
    relation.ps.map(([i, j], n) => {
      const kind = relation.cat.startsWith('gan') ? '干' : '支'
      const at = ({ key }: HePanPerson, pos: number) =>
        t(`${key}${posOf(voice, pos)}${kind}`, `${key} ${posOf(voice, pos)}`)
      return [
        n
          ? html`<span class="hpr-dim">${t('同上', 'same')}</span>`
          : html`${tag(holds(relation.cat), shortCat(voice, relation.cat))}<b>${labelOf(voice, relation)}</b>`,
        `${at(a, i)} × ${at(b, j)}`,
        `${palace(i)} × ${palace(j)}`,
      ]
    }),
  )
  // Groups of three branches belong to no single pair of pillars, so they show the branches each
  // person brings, and stand after the pairs.
  const groups = pair.combos.map(group => [
    html`${tag(true, catName(voice, group.cat))}<b>${groupLabel(voice, group)}</b>`,
    `${a.key} ${group.a.zs.join('')} + ${b.key} ${group.b.zs.join('')}`,
    t('两人凑成', 'formed together'),
  ])
  // A Set keeps the order of insertion, so the meanings follow the order of the table.
  const cats = Array.from(new Set<PairCat>([...told, ...pair.combos].map(({ cat }) => cat)))
  const meanings = cats.map(cat => {
    // The first relation of a kind supplies the scene for the whole kind. The search cannot fail,
    // because the kinds were collected from the same two lists.
    const first = [...told, ...pair.combos].find(relation => relation.cat === cat)!
    // the label in front repeats the name
    const meaning = sceneOf(voice, first).replace(/^[^:：]+[:：]\s*/, '')
    return html`<b>${catName(voice, cat)}</b>${t('：', ': ')}${meaning}${source(t('依据：', 'Rule: ') + say(`rule ${cat}`))}`
  })
  // Takes kept, in which the places told by other sections are already missing, so a pair that
  // meets on the day branches alone is not discussed again.
  const more = moreNotes(voice, kept, pair.combos, a, b)
  return html`${tableHtml('hpr-tb3', [t('关系', 'Relation'), t('柱位', 'Pillars'), t('宫位', 'Palaces')], [...rows, ...groups])}
${sub(t('各类关系的传统取象与依据', 'What each relation traditionally means, and the rule'))}${list(meanings)}${
  more.length > 0 && html`${sub(t('补充说明', 'Notes'))}${list(more)}`
}`
}

/** The scene of a relation: there are several, each for some of the characters between which it can be. */
function sceneOf({ say }: Voice, relation: TwoRelation | GroupRelation): string {
  // Only relations between two characters have places, which tells them from groups. A group is
  // looked up by the three branches at the start of its label.
  if (!('ps' in relation)) return say(`cat ${relation.cat} ${relation.label.slice(0, 3)}`)
  const { cat, a, b } = relation
  // A text is filed under one order of the two characters while the people may bring them in the
  // other, so both are tried. This needs say to return something falsy for an unknown key.
  return say(`cat ${cat} ${a.ch}${b.ch}`) || say(`cat ${cat} ${b.ch}${a.ch}`)
}

/**
 * Indexed by pillar position from year to hour, Chinese before English, in the same order as the
 * positions in ps.
 */
const PALACE = [
  ['家世外缘', 'family & outer circle'],
  ['成长与事业', 'upbringing & career'],
  ['自身与伴侣', 'self & partner'],
  ['子女与晚景', 'children & later years'],
] as const

/**
 * The first three characters of the label are the branches. Chinese keeps the rest of the label
 * behind them, English replaces it with the element.
 */
const groupLabel = ({ t, wx }: Voice, { label, wx: e }: GroupRelation) =>
  t(label.replace(/^.../, '「$&」'), `${label.slice(0, 3)} ${wx(e)}`)

function moreNotes(
  voice: Voice,
  kept: readonly TwoRelation[],
  groups: readonly GroupRelation[],
  a: HePanPerson,
  b: HePanPerson,
): string[] {
  const { t, say } = voice
  // One note for a hidden combination however many places it has, as it depends on the two
  // characters alone.
  const hidden = kept
    .filter(({ cat }) => cat === 'anhe')
    .map(relation => {
      const [x, y] = [relation.a.ch as Branch, relation.b.ch as Branch]
      const pairs = anheStems(x, y).join(t('、', ', '))
      const stems = (branch: Branch) => HIDDEN_STEMS[branch].join('')
      return t(
        `「${x}${y}」暗合：「${x}」藏「${stems(x)}」，「${y}」藏「${stems(y)}」，其中「${pairs}」相合。`,
        `${x}-${y} hidden combination: hidden stems ${pairs} combine.`,
      )
    })
  const gathered = groups.map(group => {
    const [za, zb] = [group.a.zs.join(''), group.b.zs.join('')]
    const branches = group.label.slice(0, 3)
    // Meant for the case in which somebody holds the complete group; otherwise the result is not
    // used. If both do, the first person is named as the holder. The test counts characters, so zs
    // has to list a branch once. With 申子辰 against 子, the second person joins with 子.
    const [whole, theirs] = za.length === 3 ? [a.key, zb] : [b.key, za]
    const who =
      za.length === 3 || zb.length === 3
        ? t(
            `${whole} 自身已有完整的${branches}，另一方的「${theirs}」加入其中。`,
            `${whole} already holds all of ${branches}; the other joins with ${theirs}. `,
          )
        : t(
            `${a.key} 出「${za}」，${b.key} 出「${zb}」，凑齐${group.label}。`,
            `${a.key} brings ${za}, ${b.key} brings ${zb}. `,
          )
    // The English sentences above end in a space because this note follows them directly.
    return who + say('note nominal')
  })
  // Collects the kinds of relation by pair of characters, as kept has one entry per kind and a
  // bond and a thorn may come from different entries.
  const met = new Map<string, Set<PairCat>>()
  for (const { cat, a: one, b: other } of kept) {
    // Sorting makes 寅 with 亥 and 亥 with 寅 one key, whoever brings which. The note names the
    // characters in this sorted order.
    const chars = [one.ch, other.ch].sort().join('')
    met.set(chars, (met.get(chars) ?? new Set<PairCat>()).add(cat))
  }
  // Most kinds of meeting are not mixed; those come back as empty text and are filtered out below.
  const thorns = Array.from(met, ([chars, cats]) =>
    bondThornNote(voice, chars.charAt(0), chars.charAt(1), Array.from(cats)),
  )
  return [...hidden, ...gathered, ...thorns.filter(Boolean)]
}
