/** Everything that a stem or a branch takes part in. */
import { html, type Markup } from '../../base/html.ts'
import { type Branch, HIDDEN_STEMS, type Stem } from '../../calendar/ganzhi.ts'
import { GAN_WX, QN_WX_EN, ZHI_WX } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'
import { QW_LOCAL } from '../../shell/mode.ts'
import { CHINESE, gzColorStr, readingOf, shortWord, termWord } from '../words.ts'
import { GAN_FANG, GAN_JI, polarity, ZHI_INFO } from './facts.ts'
import { gzMembers, type Relation, type RelationGroup } from './relations.ts'

/**
 * On Chinese pages the spread adds nothing; on English ones the reading comes first. Each fact
 * after the first brings its own dot, so none stands at either end of the line.
 */
const head = (char: string, facts: readonly string[]) =>
  html`<div class="branch-head"><b ${CHINESE}>${gzColorStr(char)}</b><p>${[...qnT([], [readingOf(char)]), ...facts].map((fact, i) => html`${i > 0 && ' · '}<span>${fact}</span>`)}</p></div>`

/** A group's members and what it becomes, for example in brackets. */
const members = ({ members, becomesText }: RelationGroup, [before, after]: readonly string[] = []) =>
  html`<b ${CHINESE}>${gzColorStr(members)}</b>${before && becomesText && `${before}${becomesText}${after}`}`

/** What is written around that where two join in a new element. */
const JOINED = qnT(['（化', '）'], [' (', ')'])
/**
 * By way of members, a becomesText of X is written ·X on Chinese pages and (X) on English ones.
 * Like JOINED and FORM, it is chosen once, when the module loads.
 */
const NAMED = qnT(['·', ''], [' (', ')'])
const FORM = qnT(['(', ')'], [' (', ')'])

export function stemCard(stem: Stem): Markup {
  const wx = GAN_WX[stem]
  const [he] = gzMembers('tiangan', stem)
  // Undefined for 戊 and 己, which belong to no clash; the card then says that earth sits in the
  // centre. Each other stem has one group, so taking the first loses nothing.
  const [chong] = gzMembers('tianganchong', stem)
  const side = qnT(`${GAN_FANG[stem]}方`, shortWord(GAN_FANG[stem]))
  return html`<div class="card pad branch">${head(stem, [qnT(wx, QN_WX_EN[wx]), shortWord(polarity(stem)), side, GAN_JI[wx]])}
<dl class="rels"><dt>${termWord('五合', '合化')}</dt><dd>${he ? members(he, JOINED) : '—'}</dd><dt>${termWord('四冲', '相冲')}</dt><dd>${chong ? members(chong) : '土居中央 · 无冲'}</dd></dl></div>`
}

/** The kinds in the order of the card, with their terms and what stands around the word behind a group's members. */
const KINDS: readonly (readonly [label: string, term: string, kind: Relation, around?: readonly string[]])[] = [
  ['六合', '六合', 'liuhe', JOINED],
  ['三合', '三合', 'sanhe', NAMED],
  ['三会', '三会', 'sanhui', NAMED],
  ['六冲', '相冲', 'liuchong'],
  ['六害', '相害', 'liuhai'],
  ['相刑', '相刑', 'sanxing', FORM],
  ['六破', '相破', 'lianpo'],
  ['暗合', '暗合', 'anhe', FORM],
]

export function branchCard(branch: Branch): Markup {
  // Found for each branch, because ZHI_INFO pairs its twelve lines with BRANCHES by position.
  const { sx, fang, shi, yue } = ZHI_INFO.get(branch)!
  const wx = ZHI_WX[branch]
  // Hidden combinations are listed only under QW_LOCAL, the condition that also decides about
  // their tab on the page; the two have to change together.
  const relations = KINDS.filter(([, , kind]) => kind !== 'anhe' || QW_LOCAL).map(([label, term, kind, around]) => {
    // A branch can be in two groups of one kind, as 寅 is among the hidden combinations; the second
    // then brings the separator before it.
    const groups = gzMembers(kind, branch).map((group, i) => html`${i > 0 && qnT('、', ', ')}${members(group, around)}`)
    // A kind without a group for this branch loses its whole row, term included: 辰, for instance,
    // has no hidden combination.
    return groups.length > 0 && html`<dt>${termWord(label, term)}</dt><dd>${groups}</dd>`
  })
  return html`<div class="card pad branch">${head(branch, [qnT(wx, QN_WX_EN[wx]), shortWord(polarity(branch)), qnT(`生肖${sx}`, shortWord(sx))])}
<dl><dt>方位</dt><dd>${shortWord(fang)}</dd><dt>时辰</dt><dd class="num">${shi}</dd><dt>月令</dt><dd>${yue}</dd><dt>${termWord('藏干')}</dt><dd class="stems" ${CHINESE}>${gzColorStr(HIDDEN_STEMS[branch].join(''))}</dd></dl>
<dl class="rels">${relations}</dl></div>`
}
