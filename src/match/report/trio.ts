/** The chapter on what only all three have together. */
import { html, type Markup } from '../../base/html.ts'
import { QN_WX } from '../../engine/elements.ts'
import type { HePanRef, HePanTrio, Part } from '../../engine/match/types.ts'
import { trioFigure } from '../result/figure.ts'
import type { Values } from '../texts/texts.ts'
import type { Book } from './book.ts'
import { countsLine } from './elements.ts'
import { fact, minor, note, reading, rule } from './kit.ts'
import { catName, posOf, type Voice } from './voice.ts'

/**
 * Groups, punishments and bridges get a block for each entry, while contested stems and buffered
 * clashes are gathered into one block per kind with a single reading. Their length checks here
 * also guarantee the first entry that contested and buffered take without looking.
 */
export function trioChapter({ voice, match, figure }: Book, trio: HePanTrio): Markup {
  const { combos, xing, zhenghe, jiechong, tongguan } = trio
  const patterns = [
    ...combos.map(group => gathered(voice, group)),
    ...xing.map(group => punished(voice, group)),
    ...(zhenghe.length ? [contested(voice, zhenghe)] : []),
    ...(jiechong.length ? [buffered(voice, jiechong)] : []),
    ...tongguan.map(entry => bridged(voice, entry)),
  ]
  // Stands in for the patterns only when all five lists are empty; the element total at the end is
  // printed either way.
  const pairwise = !patterns.length && note(voice.say('note trioPairwise'))
  // trioFigure draws combos and punishments only. With nothing but, say, a contested stem, it
  // would caption the wheel as having no direct relations, so the picture is left out.
  const drawn = combos.length + xing.length > 0 && html`<figure class="hp-fig">${trioFigure(match, figure)}</figure>`
  return html`${pairwise}${drawn}${patterns}${together(voice, trio.wx)}`
}

/**
 * An empty value leaves bare brackets in the text, as the English triple punishment does with its
 * type. The first such pair is cut out, in English together with the space before it. What is
 * passed as more is added after that, untouched.
 */
const readingOf = (voice: Voice, key: string, values: Values, more = '') =>
  reading(voice, voice.say(`trio ${key}`, values).replace(/（）| \(\)/, '') + more)

const brought = ({ t }: Voice, by: readonly Part[]) =>
  by.map(({ k, zh }) => t(`${k} 出「${zh}」`, `${k} brings ${zh}`)).join(t('，', ', '))

function gathered(voice: Voice, { cat, label, wx: e, by }: HePanTrio['combos'][0]): Markup {
  const { t, say, wx } = voice
  // The English heading keeps just the first three characters of the label, so a label has to
  // begin with its three branches.
  const heading = t(label, `${label.slice(0, 3)} ${wx(e)} ${catName(voice, cat).toLowerCase()}`)
  const completing = t(
    `：三人各出一支，凑齐${label}。`,
    `: each brings one branch, completing the ${catName(voice, cat).toLowerCase()} of ${wx(e)}.`,
  )
  // The category is part of two text names, the rule and the reading, so a new category needs both
  // texts as well as a name in CAT.
  return html`${minor(heading)}${fact(brought(voice, by) + completing)}${rule(voice, say(`rule ${cat}`))}${readingOf(voice, cat, { label: heading })}${note(say('note gathers'))}`
}

function punished(voice: Voice, { label, type, by }: HePanTrio['xing'][0]): Markup {
  const { t, say } = voice
  const branches = label.slice(0, 3)
  const heading = t(label, `${branches} triple punishment`)
  const shared = t(`：${branches}三支分在三人身上。`, `: the three branches of ${branches} fall to the three of you.`)
  // The type is a Chinese term, so English passes an empty string and leaves readingOf to drop the
  // brackets.
  return html`${minor(heading)}${fact(brought(voice, by) + shared)}${rule(voice, say('by 三刑'))}${readingOf(voice, 'xing3', { label: heading, type: t(type, '') })}`
}

/** The scene that was told of the first of these people holds for the others too; nobody wants to read it again. */
function alsoFor({ t }: Voice, people: readonly string[]): string {
  // Duplicates go before the first person does: A, A, B leaves only B. The other way round, A
  // would be named again after a reading that was already about A.
  const others = Array.from(new Set(people)).slice(1)
  return others.length ? t(`${others.join('、')} 也一样。`, ` The same goes for ${others.join(' and ')}.`) : ''
}

function contested(voice: Voice, entries: HePanTrio['zhenghe']): Markup {
  const { t, say } = voice
  const stem = ({ k, pos, ch }: HePanRef) =>
    t(`${k} 的${posOf(voice, pos)}干「${ch}」`, `${k}’s ${posOf(voice, pos)} stem ${ch}`)
  const facts = entries.map(({ target, by: [a, b] }) =>
    fact(
      t(
        `${stem(a)}与 ${stem(b)}，同来合 ${stem(target)}。`,
        `${stem(a)} and ${stem(b)} both combine with ${stem(target)}.`,
      ),
    ),
  )
  // Every entry has its own fact line, but only the first one fills the reading; the targets of
  // the others are added by name through alsoFor.
  const { target, by } = entries[0]!
  const values = { a: by[0].k, b: by[1].k, t: target.k, ch: target.ch }
  const also = alsoFor(
    voice,
    entries.map(entry => entry.target.k),
  )
  return html`${minor(t('争合', 'Contested combination'))}${facts}${rule(voice, say('by 争合'))}${readingOf(voice, 'zhenghe', values, also)}`
}

function buffered(voice: Voice, entries: HePanTrio['jiechong']): Markup {
  const { t, say } = voice
  // English drops the Chinese word for the clash: 子午相冲 becomes "子午 clash".
  const nameOf = (chong: string) => t(chong, `${chong.replace('相冲', '')} clash`)
  const facts = entries.map(({ chong, by, hold }) => {
    const at = posOf(voice, by.pos)
    return fact(
      t(
        `${chong}（${hold.k} 的「${hold.ch}」一方）；${by.k} 的${at}支「${by.ch}」与它六合。`,
        `The ${nameOf(chong)} involves ${hold.k}’s ${hold.ch}; ${by.k}’s ${at} branch ${by.ch} forms a Six Harmony with it.`,
      ),
    )
  })
  const { chong, by } = entries[0]!
  const also = alsoFor(
    voice,
    entries.map(entry => entry.by.k),
  )
  // The reading is chosen by the branch that buffers the first clash, so each branch that can
  // occur here needs its own text.
  return html`${minor(t('解冲', 'Clash buffered'))}${facts}${rule(voice, say('by 解冲'))}${readingOf(voice, `jiechong ${by.ch}`, { chong: nameOf(chong), by: by.k, ch: by.ch }, also)}`
}

/**
 * The third person's element stands between the two that conflict. With eh 木 and el 土, wood
 * controls earth; e 火 is fed by wood and feeds earth in turn.
 */
function bridged(voice: Voice, { hi, lo, by, e, eh, el }: HePanTrio['tongguan'][0]): Markup {
  const { t, say, wx } = voice
  const text = t(
    `${hi} 最旺「${eh}」克 ${lo} 最旺「${el}」；${by} 最旺「${e}」：${eh}生${e}、${e}生${el}。`,
    `${hi}’s strongest ${wx(eh)} controls ${lo}’s strongest ${wx(el)}; ${by}’s strongest is ${wx(e)}: ${wx(eh)} feeds ${wx(e)}, which feeds ${wx(el)}.`,
  )
  const values = { hi, lo, by, e: wx(e), eh: wx(eh), el: wx(el) }
  return html`${minor(t('通关', 'Bridge'))}${fact(text)}${rule(voice, say('by 通关'))}${readingOf(voice, 'tongguan', values)}`
}

function together(voice: Voice, { sum, tot, dom, lack }: HePanTrio['wx']): Markup {
  const { t, say, wx } = voice
  // The text for the dominant element is looked up by its Chinese character in both languages, and
  // only the value put into it is translated. Missing elements follow the order of QN_WX, whatever
  // the order in lack; with none missing, one sentence remains.
  const texts = [
    say(`trio wxDom ${dom}`, { e: wx(dom) }),
    ...QN_WX.filter(e => lack.includes(e)).map(e => say('trio wxLack', { e: wx(e) })),
  ]
  return html`${minor(t('三人五行合计', 'Elements combined'))}${fact(countsLine(voice, sum) + t(`（共 ${tot} 个字）`, ` (${tot} characters)`))}${reading(voice, texts.join(t('', ' ')))}`
}
