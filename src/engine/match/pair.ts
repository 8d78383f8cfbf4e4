/** Two charts: every pillar of one meets every pillar of the other. */
import type { Branch } from '../../calendar/ganzhi.ts'
import {
  ANHE,
  BANHE,
  CHONG6,
  findPair,
  GANCHONG,
  GANHE,
  HAI6,
  HE6,
  hasPair,
  PO6,
  QN_WX,
  SANHE3,
  SANHUI3,
  shiShen,
  type Wx,
  XING_PAIRS,
} from '../elements.ts'
import { selfPunishing } from './lookups.ts'
import type {
  Complement,
  GroupCat,
  GroupRelation,
  HePanCounts,
  HePanPair,
  HePanPerson,
  HePanRelation,
  PairCat,
  TwoCat,
  TwoRelation,
} from './types.ts'

/** The kinds that hold; all others strain. */
const HOLDS: readonly PairCat[] = ['ganhe', 'liuhe', 'banhe', 'sanhe', 'sanhui', 'anhe']
/**
 * Read by noCounts alone, as holds looks only at HOLDS. A kind in neither list would have no zero
 * to start from, and counting it would give NaN.
 */
const STRAINS: readonly PairCat[] = ['ganchong', 'chong', 'xing', 'zixing', 'hai', 'po']

/** Whether a kind of relation draws people together. */
export const holds = (cat: string): boolean => (HOLDS as readonly string[]).includes(cat)

const NAME: Readonly<Record<TwoCat, string>> = {
  ganhe: '合',
  ganchong: '相冲',
  liuhe: '六合',
  chong: '相冲',
  xing: '相刑',
  zixing: '自刑',
  hai: '相害',
  po: '相破',
  anhe: '暗合',
  banhe: '半合',
}

export function groupLabel(cat: GroupCat, [x, y, z, wx]: readonly [string, string, string, Wx]): string {
  return `${x}${y}${z}${cat === 'sanhe' ? `三合${wx}局` : `三会${wx}方`}`
}

/** A list of relations in which the same two characters are found once, with all places where they meet. */
class Meetings {
  readonly list: TwoRelation[] = []
  constructor(
    private readonly p: HePanPerson,
    private readonly q: HePanPerson,
  ) {}

  add(cat: TwoCat, kind: 'g' | 'z', i: number, j: number, element: { hua?: Wx | ''; wx?: Wx } = {}): void {
    const [x, y] = [this.p[kind][i]!, this.q[kind][j]!]
    // `a` and `b` keep the first place of meeting; later ones only lengthen `ps`. 子 at pillars 0
    // and 2 against 午 at 1 is one entry with `ps` [[0, 1], [2, 1]], and so counts once.
    const known = this.list.find(other => other.cat === cat && other.a.ch === x && other.b.ch === y)
    if (known) {
      known.ps.push([i, j])
      return
    }
    const { hua, wx } = element
    this.list.push({
      cat,
      label: `${x}${y}${NAME[cat]}${hua ? `化${hua}` : ''}${wx ?? ''}`,
      ...element,
      a: { k: this.p.key, pos: i, ch: x },
      b: { k: this.q.key, pos: j, ch: y },
      ps: [[i, j]],
    })
  }
}

function everyMeeting(p: HePanPerson, q: HePanPerson, meet: (i: number, j: number) => void): void {
  // `n` leaves an unknown hour out: four pillars against three make 12 meetings. The first
  // person's pillar is the outer loop, so a relation's first place has the lowest `i`, then the
  // lowest `j`.
  for (let i = 0; i < p.n; i++) for (let j = 0; j < q.n; j++) meet(i, j)
}

/** Groups that the two have together: not when both hold all of it alone. */
function groups(p: HePanPerson, q: HePanPerson): GroupRelation[] {
  const rows = [...SANHE3.map(row => ['sanhe', row] as const), ...SANHUI3.map(row => ['sanhui', row] as const)]
  return rows.flatMap(([cat, row]) => {
    const branches = row.slice(0, 3) as Branch[]
    const [mine, theirs] = [p, q].map(({ z }) => branches.filter(branch => z.includes(branch))) as [Branch[], Branch[]]
    const complete = branches.every(branch => mine.includes(branch) || theirs.includes(branch))
    // Both must bring something, and a sum of 6 means that each holds all three. Three branches
    // against one make 4 and stay; three against none are dropped.
    if (!complete || !mine.length || !theirs.length || mine.length + theirs.length === 6) return []
    return [{ cat, label: groupLabel(cat, row), wx: row[3], a: { k: p.key, zs: mine }, b: { k: q.key, zs: theirs } }]
  })
}

function complement(p: HePanPerson, q: HePanPerson): Complement[] {
  // Plenty is a count of 3, or being the strongest element even with 2. The strongest is never at
  // zero, so an element yields at most one entry: a gift in one direction, or `both`.
  const gives = (from: HePanPerson, to: HePanPerson, e: Wx): Complement[] =>
    to.wx[e] === 0 && (from.wx[e] >= 3 || from.dom === e) ? [{ t: 'give', from: from.key, to: to.key, e }] : []
  return QN_WX.flatMap(e => [
    ...gives(q, p, e),
    ...gives(p, q, e),
    ...(p.wx[e] || q.wx[e] ? [] : [{ t: 'both', e } as const]),
  ])
}

export function noCounts(): HePanCounts {
  // A new object for each call, since the callers add to it in place. analyze walks the keys, so a
  // kind is there even at zero.
  return Object.fromEntries([...HOLDS, ...STRAINS, 'he', 'clash'].map(key => [key, 0])) as HePanCounts
}

function count(relations: readonly HePanRelation[]): HePanCounts {
  const counts = noCounts()
  for (const { cat } of relations) {
    counts[cat]++
    counts[holds(cat) ? 'he' : 'clash']++
  }
  return counts
}

/** Whether a relation is met at one and the same pillar of both. */
const meetsAt = (pos: number) => (relation: TwoRelation) => relation.ps.some(([i, j]) => i === pos && j === pos)

export function pairOf(p: HePanPerson, q: HePanPerson): HePanPair {
  const [stems, branches] = [new Meetings(p, q), new Meetings(p, q)]
  everyMeeting(p, q, (i, j) => {
    const [s, t, x, y] = [p.g[i]!, q.g[j]!, p.z[i]!, q.z[j]!]
    const combination = findPair(GANHE, s, t)
    if (combination) stems.add('ganhe', 'g', i, j, { hua: combination[2] })
    if (hasPair(GANCHONG, s, t)) stems.add('ganchong', 'g', i, j)
    // These tests do not exclude each other: 寅 with 亥 is 六合 and 破 at once, and gives two
    // relations.
    const harmony = findPair(HE6, x, y)
    if (harmony) branches.add('liuhe', 'z', i, j, { hua: harmony[2] })
    if (hasPair(CHONG6, x, y)) branches.add('chong', 'z', i, j)
    if (hasPair(XING_PAIRS, x, y)) branches.add('xing', 'z', i, j)
    if (selfPunishing(x, y)) branches.add('zixing', 'z', i, j)
    if (hasPair(HAI6, x, y)) branches.add('hai', 'z', i, j)
    if (hasPair(PO6, x, y)) branches.add('po', 'z', i, j)
    if (hasPair(ANHE, x, y)) branches.add('anhe', 'z', i, j)
  })
  // half of a trine says nothing more where the two have all of it
  const combos = groups(p, q)
  // Needs `combos`, hence the second round over the pillars. With 申 and 子 here and 辰 there, 水 is
  // in `whole` and 子辰 is not told as a half; a 三会 of the same element does not suppress it.
  const whole = combos.filter(({ cat }) => cat === 'sanhe').map(({ wx }) => wx)
  everyMeeting(p, q, (i, j) => {
    const half = findPair(BANHE, p.z[i]!, q.z[j]!)
    if (half && !whole.includes(half[2])) branches.add('banhe', 'z', i, j, { wx: half[2] })
  })
  const [gan, zhi] = [stems.list, branches.list]
  // Searches all of `ps`, so a relation first met elsewhere still counts for the day. Two day
  // stems combine or clash, not both, so the first entry decides `day.gan`.
  const days = gan.filter(meetsAt(2))
  return {
    a: p.key,
    b: q.key,
    day: {
      aSeesB: shiShen(p.dg, q.dg),
      bSeesA: shiShen(q.dg, p.dg),
      gan: days[0] ? (days[0].cat === 'ganhe' ? 'he' : 'chong') : p.dg === q.dg ? 'same' : '',
    },
    gan,
    zhi,
    combos,
    dayZhi: zhi.filter(meetsAt(2)),
    yearZhi: zhi.filter(meetsAt(0)),
    dayGan: days,
    comp: complement(p, q),
    counts: count([...gan, ...zhi, ...combos]),
  }
}
