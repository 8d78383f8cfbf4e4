/*
 * Tests `analyze` and the lookups beneath it in two ways. A randomised test computes the relations
 * of pairs and trios a second time with plain index arithmetic, brings both answers to sorted
 * lists of strings and expects them to be equal. The remaining tests fix single results by hand:
 * labels, places, counts, elements, unknown hours and refused input. The helpers `who` and `pair`
 * turn a line of pillars into a person and a match of two.
 */
import { expect, test } from 'vitest'
import { BRANCHES, pillarAt, STEMS } from '../../calendar/ganzhi.ts'
import { dayunSeq, ganRel, posTable, wxGroup, zhi3, zhiRel } from './lookups.ts'
import { analyze } from './match.ts'
import type { HePanInput, HePanPair, HePanResult, HePanTrio } from './types.ts'

const who = (key: string, pillars: string, hu = false): HePanInput => ({
  key,
  name: key,
  gender: 1,
  hu,
  gz: pillars.split(' '),
})
const pair = (a: string, b: string) => analyze([who('A', a), who('B', b)]).pairs[0]!
const labels = (list: readonly { label: string }[]) => list.map(({ label }) => label).join(' ')

/*
 * The second computation: by places on the circle of twelve, and by trying every choice of one pillar a person. It knows
 * none of the engine's tables but the hidden combinations, which follow no rule.
 */
const circle = (i: number, j: number) => (((i - j) % 12) + 12) % 12
const trine = (i: number, j: number) => i % 4 === j % 4 && i !== j
/**
 * Seasons start at 寅, index 2. 亥, 子 and 丑 lie 9, 10 and 11 places after it, so all three fall into
 * season 3 although their indexes wrap round.
 */
const season = (i: number) => Math.floor(circle(i, 2) / 3)
const BULLIES = [
  [2, 5, 8],
  [1, 10, 7],
]
const HIDDEN = ['0 5', '1 2', '3 8', '6 11', '0 10']
/**
 * Each rule must give the same answer for (i, j) and (j, i), since either person may hold either
 * branch.
 */
const BY_PLACE: Record<string, (i: number, j: number) => boolean> = {
  liuhe: (i, j) => (i + j) % 12 === 1,
  chong: (i, j) => circle(i, j) === 6,
  // The last clause admits only 子 with 卯, 0 and 3; the product keeps out 丑 with 寅, whose indexes
  // also add up to 3.
  xing: (i, j) =>
    (i !== j && BULLIES.some(group => group.includes(i) && group.includes(j))) || (i + j === 3 && i * j === 0),
  zixing: (i, j) => i === j && [4, 6, 9, 11].includes(i),
  hai: (i, j) => (i + j) % 12 === 7,
  // An even branch breaks with the one three places before it, an odd one with the one three
  // places after. For 子 and 酉 that is circle(0, 9) = 3 one way and circle(9, 0) = 9 the other.
  po: (i, j) => circle(i, j) === (i % 2 ? 9 : 3),
  anhe: (i, j) => HIDDEN.includes(`${Math.min(i, j)} ${Math.max(i, j)}`),
  // Two branches of a trine make a half only if one of them is 子, 卯, 午 or 酉, the multiples of 3.
  // So 申子 counts and 申辰 does not.
  banhe: (i, j) => trine(i, j) && (i % 3 === 0 || j % 3 === 0),
}

interface Places {
  key: string
  g: number[]
  z: number[]
}
const placesOf = ({ key, gz, hu }: HePanInput): Places => {
  // With `hu` set the fourth pillar is dropped even when it holds a valid text, as it does in the
  // random charts.
  const counted = gz.slice(0, hu ? 3 : 4)
  return {
    key,
    g: counted.map(p => STEMS.indexOf(p[0] as never)),
    z: counted.map(p => BRANCHES.indexOf(p[1] as never)),
  }
}
/** All choices of one item of each list. */
const choices = (lists: readonly (readonly number[])[]): number[][] =>
  lists.reduce<number[][]>((rows, list) => rows.flatMap(row => list.map(item => [...row, item])), [[]])
const set = (items: readonly string[]) => [...new Set(items)].sort()

/** Every item of one list with every one of the other, and where they stand. */
const meetings = (p: readonly number[], q: readonly number[]) =>
  p.flatMap((i, at) => q.map((j, on): [number, number, string] => [i, j, `${at}${on}`]))

/** Every group of three branches that follows from one of its own. */
const GROUPS: [string, (i: number, j: number) => boolean][] = [
  ['sanhe', (i, j) => i % 4 === j % 4],
  ['sanhui', (i, j) => season(i) === season(j)],
]

function slowPair(p: Places, q: Places): string[] {
  const found: string[] = []
  const whole: number[] = []
  for (const [cat, alike] of GROUPS) {
    for (let first = 0; first < 12; first++) {
      const group = BRANCHES.map((_, i) => i).filter(i => alike(i, first))
      // Each group is reached from all three of its members; only the pass that starts at its
      // lowest index goes on, or it would be found three times.
      if (group[0] !== first) continue
      const [mine, theirs] = [p, q].map(({ z }) => group.filter(i => z.includes(i)).length)
      const together = group.every(i => p.z.includes(i) || q.z.includes(i))
      // Both people must contribute and nothing may be missing between them. A sum of 6 means that
      // each holds the whole group alone, which does not count as made together.
      if (!together || !mine || !theirs || mine + theirs === 6) continue
      found.push(
        `${cat} ${group
          .map(i => BRANCHES[i])
          .sort()
          .join('')}`,
      )
      // Members of one trine share their index modulo 4, so this remainder is enough to suppress
      // the halves of a completed trine below.
      if (cat === 'sanhe') whole.push(first % 4)
    }
  }
  for (const [i, j, at] of meetings(p.z, q.z)) {
    for (const cat of Object.keys(BY_PLACE)) {
      if (BY_PLACE[cat]!(i, j) && !(cat === 'banhe' && whole.includes(i % 4)))
        found.push(`${cat} ${BRANCHES[i]}${BRANCHES[j]} ${at}`)
    }
  }
  for (const [i, j, at] of meetings(p.g, q.g)) {
    const kind = { 5: 'ganhe', 6: 'ganchong' }[Math.abs(i - j)]
    if (kind) found.push(`${kind} ${STEMS[i]}${STEMS[j]} ${at}`)
  }
  return found.sort()
}

/**
 * The engine keeps one entry per relation with a list of places; spreading `ps` gives one string
 * per place, as `slowPair` does. Duplicates are not removed, so an entry reported twice fails the
 * comparison. The characters of a group are sorted because the two sides may name them in
 * different orders.
 */
const fastPair = ({ gan, zhi, combos }: HePanPair) =>
  [
    ...[...gan, ...zhi].flatMap(({ cat, a, b, ps }) => ps.map(([i, j]) => `${cat} ${a.ch}${b.ch} ${i}${j}`)),
    ...combos.map(({ cat, label }) => `${cat} ${Array.from(label.slice(0, 3)).sort().join('')}`),
  ].sort()

function slowTrio(people: readonly Places[]): string[] {
  const found: string[] = []
  for (const three of choices(people.map(({ z }) => z))) {
    if (new Set(three).size < 3) continue
    const name = three
      .map(i => BRANCHES[i])
      .sort()
      .join('')
    for (const [cat, alike] of GROUPS) if (three.every(i => alike(i, three[0]!))) found.push(`${cat} ${name}`)
    if (BULLIES.some(group => three.every(i => group.includes(i)))) found.push(`xing3 ${name}`)
  }
  people.forEach((target, n) => {
    const others = people.filter(other => other !== target)
    target.g.forEach((stem, pos) => {
      // A stem counts when each of the other two has its partner, five places away, in some
      // pillar.
      if (others.every(({ g }) => g.some(i => Math.abs(i - stem) === 5))) found.push(`zhenghe ${target.key}${pos}`)
    })
    const [p, q] = others as [Places, Places]
    for (const [i, j] of choices([p.z, q.z]) as [number, number][]) {
      if (circle(i, j) !== 6) continue
      for (const [side, held] of [
        [p, i],
        [q, j],
      ] as const) {
        // The third person loosens a clash between the others by holding the harmony partner of
        // either side: for 子午, 丑 holds 子 (1 + 0 = 1) and 未 holds 午 (7 + 6 = 13).
        if (people[n]!.z.some(k => (k + held) % 12 === 1))
          found.push(`jiechong ${BRANCHES[i]}${BRANCHES[j]} ${side.key}${BRANCHES[held]} ${target.key}`)
      }
    }
  })
  // The same branches can be chosen from several pillars, so repeats are dropped here. `fastTrio`
  // drops none, which makes the engine answer for its own duplicates.
  return set(found)
}

const fastTrio = ({ combos, xing, zhenghe, jiechong }: HePanTrio) =>
  [
    ...[...combos, ...xing].map(({ cat, label }) => `${cat} ${Array.from(label.slice(0, 3)).sort().join('')}`),
    ...zhenghe.map(({ target }) => `zhenghe ${target.k}${target.pos}`),
    ...jiechong.map(({ chong, hold, by }) => `jiechong ${chong.slice(0, 2)} ${hold.k}${hold.ch} ${by.k}`),
  ].sort()

const added = (result: HePanResult, key: 'he' | 'clash') => result.pairs.reduce((n, { counts }) => n + counts[key], 0)

test('finds what trying out everything finds', () => {
  let dice = 20260707
  const roll = (sides: number) => {
    // The seed is fixed, so each run draws the same charts and a failure can be repeated.
    // `Math.imul` and the shift keep the state an unsigned 32-bit number; the low eight bits are
    // discarded because they repeat quickly in such a generator.
    dice = (Math.imul(dice, 1103515245) + 12345) >>> 0
    return (dice >>> 8) % sides
  }
  for (let round = 0; round < 600; round++) {
    const people = ['A', 'B', 'C'].map(key =>
      who(key, Array.from({ length: 4 }, () => pillarAt(roll(60))).join(' '), roll(6) === 0),
    )
    const result = analyze(people)
    const places = people.map(placesOf)
    const told = people.map(({ gz }) => gz.join(' ')).join(' | ')
    for (const one of result.pairs) {
      const [p, q] = [one.a, one.b].map(key => places.find(person => person.key === key)!) as [Places, Places]
      expect(fastPair(one), told).toEqual(slowPair(p, q))
    }
    const trio = result.trio!
    expect(fastTrio(trio), told).toEqual(slowTrio(places))
    // Groups that need all three people are added to the sums over the pairs: harmonies to `he`,
    // punishments of three to `clash`.
    expect(result.counts.he).toBe(added(result, 'he') + trio.combos.length)
    expect(result.counts.clash).toBe(added(result, 'clash') + trio.xing.length)
  }
})

test('the same two characters are one relation, wherever they meet', () => {
  const { zhi, counts, yearZhi, dayZhi } = pair('甲子 丙寅 甲子 丙寅', '戊辰 戊午 戊辰 戊辰')
  const clash = zhi.find(({ cat }) => cat === 'chong')!
  expect([clash.label, clash.ps, counts.chong]).toEqual([
    '子午相冲',
    [
      [0, 1],
      [2, 1],
    ],
    1,
  ])
  // The two halves are 子辰 and 寅午. 子辰 meets in several places but adds only one to the count.
  expect([labels(yearZhi), labels(dayZhi), counts.banhe]).toEqual(['子辰半合水', '子辰半合水', 2])
})

test('a trine of two takes the place of its halves, unless both have all of it', () => {
  const two = pair('甲申 戊辰 甲申 戊辰', '甲子 丙寅 甲子 丙寅')
  expect([labels(two.combos), two.combos[0]!.a.zs, two.combos[0]!.b.zs]).toEqual([
    '申子辰三合水局',
    ['申', '辰'],
    ['子'],
  ])
  expect(two.counts.banhe).toBe(0)
  // Here the four halves are 申子, 子申, 子辰 and 辰子: who holds which character makes a difference.
  const both = pair('甲申 甲子 甲辰 甲子', '甲申 甲子 甲辰 甲子')
  expect([both.combos, both.counts.banhe]).toEqual([[], 4])
})

test('the day pillars of equal charts, and who gives which element', () => {
  const same = pair('丙午 甲午 甲午 庚午', '丙午 甲午 甲午 庚午')
  expect([same.day, labels(same.dayZhi)]).toEqual([{ aSeesB: '比肩', bSeesA: '比肩', gan: 'same' }, '午午自刑'])
  // 甲 to 己: his wealth, her officer
  expect(pair('甲寅 甲寅 甲寅 甲寅', '己巳 己巳 己巳 己巳').day).toEqual({ aSeesB: '正财', bSeesA: '正官', gan: 'he' })
  expect(pair('甲寅 甲寅 甲寅 甲寅', '壬子 壬子 壬子 壬子').comp).toEqual(
    [
      { t: 'give', from: 'B', to: 'A', e: '水' },
      { t: 'give', from: 'A', to: 'B', e: '木' },
      ...['火', '土', '金'].map(e => ({ t: 'both', e })),
    ].sort((a, b) => '木火土金水'.indexOf(a.e) - '木火土金水'.indexOf(b.e)),
  )
})

test('a third person stands between two elements', () => {
  const [metal, wood, water] = ['庚申 庚申 庚申 庚申', '甲寅 甲寅 甲寅 甲寅', '壬子 壬子 壬子 壬子']
  const trio = analyze([who('A', wood), who('B', metal), who('C', water)]).trio!
  // Metal overcomes wood, but water is fed by metal and feeds wood, so C mediates between B and A.
  expect(trio.tongguan).toEqual([{ cat: 'tongguan', hi: 'B', lo: 'A', by: 'C', e: '水', eh: '金', el: '木' }])
  // Four pillars of two characters give each person 8. An element with no characters is listed
  // under `lack` and not under `weak`.
  expect(trio.wx).toEqual({
    sum: { 木: 8, 火: 0, 土: 0, 金: 8, 水: 8 },
    tot: 24,
    dom: '木',
    lack: ['火', '土'],
    weak: [],
  })
})

test('an unknown hour is left out everywhere', () => {
  const result = analyze([who('A', '甲子 丙寅 甲子 ', true), who('B', '甲午 丙寅 甲子 甲子')])
  const [a] = result.people
  // The count of elements is 6: three known pillars with two characters each.
  expect([a!.n, a!.gz[3], Object.values(a!.wx).reduce((n, count) => n + count)]).toEqual([3, '', 6])
  expect(posTable(result.people).slice(6)).toEqual([
    { pos: 3, kind: 'g', vals: ['', '甲'], pairs: [], trio: [] },
    { pos: 3, kind: 'z', vals: ['', '子'], pairs: [], trio: [] },
  ])
})

test('refuses what is no match', () => {
  const one = who('A', '甲子 甲子 甲子 甲子')
  for (const people of [[one], [one, one, one, one], null])
    expect(() => analyze(people as never)).toThrow('合盘需要 2–3 人')
  // An empty hour is refused here because `hu` is not set. The next case has a stem and a branch
  // in the wrong order.
  expect(() => analyze([one, who('B', '甲子 甲子 甲子 ')])).toThrow('四柱不合法：甲子 甲子 甲子 ')
  expect(() => analyze([one, who('B', '甲子 子甲 甲子 甲子')])).toThrow('四柱不合法')
})

test('what characters are to each other', () => {
  const said = (tags: readonly { t: string; dir?: string; hua?: string; wx?: string; type?: string }[]) =>
    tags.map(({ t, dir, hua, wx, type }) => [t, dir, hua, wx, type].filter(Boolean).join(' ')).join(', ')
  // A combination of stems stands alone, while a clash keeps the flow of elements beside it. 子 is
  // no stem, so 甲子 yields nothing.
  const cases: [string, string][] = [
    ['甲己', 'he 土'],
    ['甲庚', 'chong, ke ba'],
    ['甲甲', 'same'],
    ['甲乙', 'bi'],
    ['甲丙', 'sheng ab'],
    ['甲子', ''],
  ]
  for (const [two, is] of cases) expect(said(ganRel(two[0]!, two[1]!)), two).toBe(is)
  // The flow of elements appears only where no other relation holds, as for 寅卯 and 子寅.
  const branches: [string, string][] = [
    ['寅卯', 'bi'],
    ['子子', 'same'],
    ['辰辰', 'zixing'],
    ['午未', 'liuhe'],
    ['巳申', 'liuhe 水, xing, po'],
    ['寅巳', 'xing, hai'],
    ['子寅', 'sheng ab'],
  ]
  for (const [two, is] of branches) expect(said(zhiRel(two[0]!, two[1]!)), two).toBe(is)
  expect([said(zhi3('辰', '申', '子')), said(zhi3('申', '寅', '巳')), said(zhi3('申', '申', '子'))]).toEqual([
    'sanhe 水',
    'xing3 无恩之刑',
    '',
  ])
  expect((['木', '火', '土', '金', '水'] as const).map(e => wxGroup('木', e))).toEqual([
    '比劫',
    '食伤',
    '财',
    '官杀',
    '印',
  ])
})

test('luck pillars follow the month pillar', () => {
  // 甲 is a yang stem, so a man's pillars run forward and a woman's backward; without a count there
  // are eight.
  expect(dayunSeq('丙寅', '甲', true).join(' ')).toBe('丁卯 戊辰 己巳 庚午 辛未 壬申 癸酉 甲戌')
  expect(dayunSeq('丙寅', '甲', false, 3)).toEqual(['乙丑', '甲子', '癸亥'])
  expect(dayunSeq('丙', '甲', true)).toEqual([])
})

test.each([
  ['甲子 甲子 甲子 甲子', '己丑 己丑 己丑 己丑', { he: 2, clash: 0, ganhe: 1, liuhe: 1 }],
  ['甲子 甲子 甲子 甲子', '庚午 庚午 庚午 庚午', { he: 0, clash: 2, ganchong: 1, chong: 1 }],
  ['丙寅 丙寅 丙寅 丙寅', '丁亥 丁亥 丁亥 丁亥', { he: 1, clash: 1, liuhe: 1, po: 1 }],
])('%s and %s: what combines is counted apart from what strains', (a, b, counts) => {
  expect(pair(a, b).counts).toMatchObject(counts)
})
