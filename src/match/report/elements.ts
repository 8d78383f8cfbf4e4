/** What two people's elements do for each other. */
import { html, type Markup } from '../../base/html.ts'
import { GAN_WX, QN_WX, type Wx } from '../../engine/elements.ts'
import { wxGroup } from '../../engine/match/lookups.ts'
import type { Complement, HePanPerson, WxCounts } from '../../engine/match/types.ts'
import { levelOf, levelText } from '../names.ts'
import type { PairFacts } from './book.ts'
import { fact, list, note, rule } from './kit.ts'
import type { Voice } from './voice.ts'

/** The five counts in one line. */
export const countsLine = ({ t, wx }: Voice, counts: WxCounts): string =>
  QN_WX.map(e => t(`${e}${counts[e]}`, `${wx(e)} ${counts[e]}`)).join(t('\u3000', ' · '))

/**
 * Goes from the counts to what one lacks and the other has, and then to how the strongest elements
 * of each bear on the other. Support is asked in both directions, since the answer depends on
 * whose day master and strength are used. The note on favoured elements appears as soon as one of
 * the two is weak or strong, because only then does a remark use the word.
 */
export function elementsSection(voice: Voice, { pair, a, b }: PairFacts): Markup {
  const { t, say } = voice
  const counts = [a, b].map(person => `${person.key}${t('：', ': ')}${countsLine(voice, person.wx)}`)
  const comp = pair.comp.map(entry => complement(voice, entry, a, b))
  return html`${fact(html`${counts[0]}<br>${counts[1]}`)}${comp.length ? list(comp) : fact(say('note noComplement'))}${rule(voice, say('by 互补'))}${list([support(voice, a, b), support(voice, b, a)])}${[a, b].some(person => remarksFor(person)) && note(say('note favoured'))}${rule(voice, say('by 扶抑'))}${note(say('note need'))}`
}

function complement(voice: Voice, entry: Complement, a: HePanPerson, b: HePanPerson): string {
  const { t, wx, group } = voice
  const { e } = entry
  // The group is reckoned from the day master of the person given, so one element can differ
  // between the two: 火 is 食伤 to 甲 and 财 to 壬.
  const kind = ({ dg }: HePanPerson) => group(wxGroup(GAN_WX[dg], e))
  if (entry.t === 'both') {
    return t(
      `两人都缺「${e}」：它对 ${a.key} 属「${kind(a)}」，对 ${b.key} 属「${kind(b)}」。`,
      `Both lack ${wx(e)}: for ${a.key} it is ${kind(a)}, for ${b.key} ${kind(b)}.`,
    )
  }
  // The entry names people by key; here the one who lacks comes first, whichever of the two it is.
  const [lacks, has] = entry.to === a.key ? [a, b] : [b, a]
  // Having several is not having most: with four 木 and three 金, the 金 is mentioned without this
  // addition.
  const most = has.dom === e
  const day = GAN_WX[lacks.dg]
  return t(
    `${lacks.key} 缺「${e}」；${has.key} 有 ${has.wx[e]} 个${most ? '、是其最旺' : ''}。「${e}」对 ${lacks.key}（日主${lacks.dg}${day}）属「${kind(lacks)}」。`,
    `${lacks.key} lacks ${wx(e)}; ${has.key} has ${has.wx[e]}${most ? ', the most of any element' : ''}. For ${lacks.key} (day master ${lacks.dg} ${wx(day)}), ${wx(e)} is ${kind(lacks)}.`,
  )
}

/**
 * The order inside each pair matters: place 0 is for 印 and 比劫, place 1 for the other three groups,
 * and support picks by that index.
 */
const REMARKS = {
  弱: [
    ['帮身，身弱所喜', 'supports a weaker chart, favoured'],
    ['泄耗克身，身弱不喜', 'drains or presses a weaker chart, not favoured'],
  ],
  强: [
    ['再添力量，身强不喜', 'adds to a stronger chart, not favoured'],
    ['泄耗制衡，身强所喜', 'drains or balances a stronger chart, favoured'],
  ],
} as const

/** What is said of elements to somebody by their strength: of those that add to it, and of the others. Nothing to the balanced. */
function remarksFor(person: HePanPerson) {
  // The level is a word such as 偏弱 or 偏强, so one character is looked for; 中和 holds neither and
  // gives null.
  const level = levelOf(person)
  return level.includes('弱') ? REMARKS.弱 : level.includes('强') ? REMARKS.强 : null
}

/** What the strongest elements of one person do to the day master of the other. */
function support(voice: Voice, viewer: HePanPerson, viewed: HePanPerson): string {
  const { t, wx, group } = voice
  const level = levelOf(viewer)
  const remarks = remarksFor(viewer)
  // All elements that share the highest count are kept. Four pillars of 甲子 hold four 木 and four 水,
  // so both are named and the sentence says that they are tied.
  const most = Math.max(...QN_WX.map(e => viewed.wx[e]))
  const top = QN_WX.filter(e => viewed.wx[e] === most)
  const item = (e: Wx) => {
    const kind = wxGroup(GAN_WX[viewer.dg], e)
    // A weak 甲 facing much 水: the group is 印, so place 0, 帮身，身弱所喜. For a balanced viewer there are
    // no remarks, both texts fall back to empty and the brackets below are left out.
    const [zh = '', en = ''] = remarks?.[kind === '印' || kind === '比劫' ? 0 : 1] ?? []
    const remark = t(zh, en)
    return t(
      `「${e}」属${kind}${remark ? `（${remark}）` : ''}`,
      `${wx(e)} is ${group(kind)}${remark ? ` (${remark})` : ''}`,
    )
  }
  const items = top.map(item).join(t('、', '; '))
  const [v, w] = [viewer.key, viewed.key]
  const tied = top.length > 1
  return t(
    `${v} 旺衰「${level}」；${w} 最旺的五行${tied ? '（并列）' : ''}对 ${v}：${items}${remarks ? '。' : '。中和者不按扶抑取舍。'}`,
    `${v} is ${levelText(level, voice.en)}; ${w}’s strongest element${tied ? 's (tied)' : ''} for ${v}: ${items}.${remarks ? '' : ' A balanced chart is not judged by support-or-restrain.'}`,
  )
}
