/** Three charts: what none of their pairs has alone. */
import type { Branch } from '../../calendar/ganzhi.ts'
import { GANHE, HE6, hasPair, QN_WX, SANHE3, SANHUI3, WX_KE, WX_SHENG } from '../elements.ts'
import { everyTwo, XING3 } from './lookups.ts'
import { groupLabel } from './pair.ts'
import { strongest } from './person.ts'
import type { GroupCat, HePanPair, HePanPerson, HePanRef, HePanTrio, Part, WxCounts } from './types.ts'

type Three = readonly [HePanPerson, HePanPerson, HePanPerson]

/** The orders in which three people can take the three branches of a group. */
const ORDERS = [
  [0, 1, 2],
  [0, 2, 1],
  [1, 0, 2],
  [1, 2, 0],
  [2, 0, 1],
  [2, 1, 0],
] as const

/** Who brings which branch when each brings one; null when that cannot be. */
function shared(people: Three, row: readonly [Branch, Branch, Branch, string]): Part[] | null {
  const branches = row.slice(0, 3) as Branch[]
  // The first order that fits is taken, though others may fit too. `places[i]` is the person for
  // branch `i`: for 申子辰, with 子 and 辰 in A, 申 in B and 辰 in C, it is [1, 0, 2], so B brings 申, A 子
  // and C 辰.
  const order = ORDERS.find(places => branches.every((branch, i) => people[places[i]!].z.includes(branch)))
  return order ? branches.map((zh, i) => ({ k: people[order[i]!].key, zh })) : null
}

function groups(people: Three): HePanTrio['combos'] {
  const of = (cat: GroupCat, rows: typeof SANHE3) =>
    rows.flatMap(row => {
      const by = shared(people, row)
      return by ? [{ cat, label: groupLabel(cat, row), wx: row[3], by }] : []
    })
  return [...of('sanhe', SANHE3), ...of('sanhui', SANHUI3)]
}

function punishments(people: Three): HePanTrio['xing'] {
  return XING3.flatMap(row => {
    const by = shared(people, row)
    return by ? [{ cat: 'xing3' as const, label: `${row.slice(0, 3).join('')}三刑`, type: row[3], by }] : []
  })
}

/** The first character of a person that goes with another one by a table. */
function first(
  person: HePanPerson,
  kind: 'g' | 'z',
  table: readonly (readonly string[])[],
  ch: string,
): HePanRef | null {
  const pos = person[kind].findIndex(own => hasPair(table, own, ch))
  return pos < 0 ? null : { k: person.key, pos, ch: person[kind][pos]! }
}

function contested(people: Three): HePanTrio['zhenghe'] {
  return people.flatMap(person => {
    const [one, two] = people.filter(other => other !== person) as [HePanPerson, HePanPerson]
    // Each counted pillar of a person is tried as the target, so a stem that stands twice can give
    // two entries. 己 here and 甲 with both of the others is such a case; 甲 with one of them is not
    // enough.
    return person.g.flatMap((ch, pos) => {
      const [a, b] = [first(one, 'g', GANHE, ch), first(two, 'g', GANHE, ch)]
      return a && b ? [{ cat: 'zhenghe' as const, target: { k: person.key, pos, ch }, by: [a, b] }] : []
    })
  })
}

function untied(people: Three, pairs: readonly HePanPair[]): HePanTrio['jiechong'] {
  return pairs.flatMap(pair => {
    // Pairs name people by key alone, so the three keys must differ; with a repeated key a pair
    // could be left without a third.
    const third = people.find(({ key }) => key !== pair.a && key !== pair.b)!
    const clashes = pair.zhi.filter(({ cat }) => cat === 'chong')
    // Both sides of a clash are tried: against 子午, a third person with 丑 and 未 holds each side and
    // gives two entries.
    return clashes.flatMap(({ label, a, b }) =>
      [a, b].flatMap(hold => {
        const by = first(third, 'z', HE6, hold.ch)
        return by ? [{ cat: 'jiechong' as const, chong: label, by, hold }] : []
      }),
    )
  })
}

function bridges(people: Three): HePanTrio['tongguan'] {
  return everyTwo(people).flatMap(([one, two]) => {
    const by = people.find(person => person !== one && person !== two)!
    // When neither element controls the other, the swapped order is taken and the next line
    // rejects it. With 水, 火 and 木 as the strongest, 水 controls 火, 水 produces 木 and 木 produces 火,
    // so the person of 木 is `by`.
    const [hi, lo] = WX_KE[one.dom] === two.dom ? [one, two] : [two, one]
    if (WX_KE[hi.dom] !== lo.dom || WX_SHENG[hi.dom] !== by.dom || WX_SHENG[by.dom] !== lo.dom) return []
    return [{ cat: 'tongguan' as const, hi: hi.key, lo: lo.key, by: by.key, e: by.dom, eh: hi.dom, el: lo.dom }]
  })
}

function elements(people: Three): HePanTrio['wx'] {
  const sum = Object.fromEntries(QN_WX.map(e => [e, people.reduce((n, { wx }) => n + wx[e], 0)])) as WxCounts
  // From 18 to 24 characters, so the division for `weak` never meets zero. Below a tenth means 1
  // or 2 of 24, but only 1 of 20, as 2 is exactly 0.1 there; a count of zero goes to `lack`
  // instead.
  const tot = QN_WX.reduce((n, e) => n + sum[e], 0)
  return {
    sum,
    tot,
    dom: strongest(sum),
    lack: QN_WX.filter(e => sum[e] === 0),
    weak: QN_WX.filter(e => sum[e] > 0 && sum[e] / tot < 0.1),
  }
}

export function trioOf(people: Three, pairs: readonly HePanPair[]): HePanTrio {
  return {
    combos: groups(people),
    xing: punishments(people),
    zhenghe: contested(people),
    jiechong: untied(people, pairs),
    tongguan: bridges(people),
    wx: elements(people),
  }
}
