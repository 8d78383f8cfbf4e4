/** Everything that a stem or a branch takes part in. */
import { html, type Markup } from '../../base/html.ts'
import { type Branch, HIDDEN_STEMS, type Stem } from '../../calendar/ganzhi.ts'
import { GAN_WX, ZHI_WX } from '../../engine/elements.ts'
import { QW_LOCAL } from '../../shell/mode.ts'
import { CHINESE, gzColorStr, inChinese } from '../words.ts'
import { GAN_FANG, GAN_JI, polarity, ZHI_INFO } from './facts.ts'
import { gzMembers, type Relation, type RelationGroup } from './relations.ts'

const head = (char: string, facts: readonly string[]) =>
  html`<div class="branch-head"><b>${gzColorStr(char)}</b><p ${CHINESE}>${facts.join(' · ')}</p></div>`

const members = (group: RelationGroup, more: string) => html`<b>${gzColorStr(group.members)}</b>${inChinese(more)}`

export function stemCard(stem: Stem): Markup {
  const wx = GAN_WX[stem]
  const [he] = gzMembers('tiangan', stem)
  const [chong] = gzMembers('tianganchong', stem)
  return html`<div class="card pad branch">${head(stem, [wx, polarity(stem), `${GAN_FANG[stem]}方`, GAN_JI[wx]])}
<dl class="rels"><dt>五合</dt><dd>${he ? members(he, `（化${he.becomes}）`) : '—'}</dd><dt>四冲</dt><dd>${chong ? members(chong, '') : '土居中央 · 无冲'}</dd></dl></div>`
}

/** The kinds in the order of the card, with what is said of a group behind its members. */
const KINDS: readonly (readonly [label: string, kind: Relation, more: (becomes: string) => string])[] = [
  ['六合', 'liuhe', becomes => `（化${becomes}）`],
  ['三合', 'sanhe', becomes => `·${becomes}`],
  ['三会', 'sanhui', becomes => `·${becomes}`],
  ['六冲', 'liuchong', () => ''],
  ['六害', 'liuhai', () => ''],
  ['相刑', 'sanxing', becomes => `(${becomes})`],
  ['六破', 'lianpo', () => ''],
  ['暗合', 'anhe', becomes => `(${becomes})`],
]

export function branchCard(branch: Branch): Markup {
  const { sx, fang, shi, yue } = ZHI_INFO.get(branch)!
  const relations = KINDS.filter(([, kind]) => kind !== 'anhe' || QW_LOCAL).map(([label, kind, more]) => {
    const groups = gzMembers(kind, branch).map(
      (group, i) => html`${i > 0 && '、'}${members(group, more(group.becomes))}`,
    )
    return groups.length > 0 && html`<dt>${label}</dt><dd>${groups}</dd>`
  })
  return html`<div class="card pad branch">${head(branch, [ZHI_WX[branch], polarity(branch), `生肖${sx}`])}
<dl ${CHINESE}><dt>方位</dt><dd>${fang}</dd><dt>时辰</dt><dd class="num">${shi}</dd><dt>月令</dt><dd>${yue}</dd><dt>藏干</dt><dd class="stems">${gzColorStr(HIDDEN_STEMS[branch].join(''))}</dd></dl>
<dl class="rels">${relations}</dl></div>`
}
