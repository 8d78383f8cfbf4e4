/** The last words on two people: what was counted, and how their day branches stand. */
import { html, type Markup } from '../../base/html.ts'
import { zhiRel } from '../../engine/match/lookups.ts'
import { holds } from '../../engine/match/pair.ts'
import { textFor } from '../texts/texts.ts'
import { type Book, type PairFacts, summaryClass } from './book.ts'
import { body, note } from './kit.ts'
import { catName, isTold, shortCat } from './voice.ts'

export function pairSummary({ voice, match, pairs }: Book, facts: PairFacts): Markup {
  const { en, t, say } = voice
  const { pair, a, b } = facts
  const { he, clash, sanhe, sanhui, ...n } = pair.counts
  const counts = t(
    `合类 ${he} 组（干合 ${n.ganhe}、六合 ${n.liuhe}、半合 ${n.banhe}、三合 / 三会 ${sanhe + sanhui}、暗合 ${n.anhe}）；冲刑害破 ${clash} 组（干冲 ${n.ganchong}、相冲 ${n.chong}、相刑 ${n.xing}、自刑 ${n.zixing}、相害 ${n.hai}、相破 ${n.po}）。`,
    `Combining: ${he} (stem ${n.ganhe}, harmony ${n.liuhe}, half ${n.banhe}, trine/frame ${sanhe + sanhui}, hidden ${n.anhe}); clashing: ${clash} (stem clash ${n.ganchong}, clash ${n.chong}, punishment ${n.xing}, self-punishment ${n.zixing}, harm ${n.hai}, break ${n.po}).`,
  )
  // what the sections above have told of these two, also a half combination that is part of a trine
  const kinds = zhiRel(a.dz, b.dz)
    .filter(isTold)
    .map(tag => tag.t)
  const [some, every] = [kinds.some(holds), kinds.every(holds)]
  const names = kinds.map(kind => (en ? catName(voice, kind).toLowerCase() : shortCat(voice, kind))).join(t('、', ', '))
  const core = every
    ? t('，核心一层相合。', '; the core layer combines.')
    : some
      ? t('，核心一层亲近中带摩擦。', '; the core layer is close but with friction.')
      : t('，核心一层需要多磨合。', '; the core layer needs working through.')
  const day = kinds.length
    ? t('两人日支（夫妻宫）之间：', 'Between your day branches (spouse palace): ') + names + core
    : t('两人日支（夫妻宫）之间没有合冲刑害破。', 'No direct relation between your day branches (spouse palace).')
  // of three people no two pairs are told the same
  const everyone = match.people.map(({ gz }) => gz[2]!)
  const scene = textFor(`sum ${summaryClass(pair.counts)}`, en, everyone, pairs.indexOf(facts))
  return html`${body([counts, scene, day].join(t('', ' ')))}${note(say('note weights'))}`
}
