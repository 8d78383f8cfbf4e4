/*
 * Runs the merge of charts on small made-up charts and checks what comes out at three depths. The
 * long table hands one record, one row and what the device knows to `decide`; the next group runs
 * `mergeCharts` to its end and looks at its lists; the last calls `joinCharts` with both sides in
 * either order. They all build on the same helpers, and mostly on one beginning: `first`, with
 * `base` as the version seen last. The clock and the cloud are plain values here, so each expected
 * rev and time can be worked out by hand.
 */
import { describe, expect, test } from 'vitest'
import { contentHash } from '../archive/content.ts'
import type { ChartRecord } from '../archive/record.ts'
import { qnJoin } from '../notes/join.ts'
import { besideHash, seenOf } from './content.ts'
import { joinCharts } from './join.ts'
import { type Decision, decide, mergeCharts, type Sides } from './merge.ts'
import { notes } from './ports.ts'
import type { Seen } from './versions.ts'

// Must be done before a test joins charts: `joinCharts` reaches `qnJoin` through this port as soon
// as no beginning fits with the notes of either side, so even the cases that end in null get
// there.
notes.provide({ qnJoin })

/**
 * `rev` serves as the time too, so `chart(2)` has the version rev 2, cupd 2. What is given in
 * `more` wins: with `updatedAt: 3` the rev is the same and only the time makes it newer.
 */
const chart = (rev: number, more: Partial<ChartRecord> = {}): ChartRecord => ({
  id: 'c1',
  name: '白鹭',
  y: 1986,
  h: 20,
  rev,
  updatedAt: rev,
  ...more,
})
/**
 * The head of the row follows its data unless `more` says otherwise. A deletion with `rev: 3` over
 * `chart(2)` thus still holds the chart as it was at rev 2, which is the version that `other`
 * reports. Without data both numbers are 9, so a chart that outlives such a row goes on with
 * max(2, 9) + 1 = 10.
 */
const row = (data: ChartRecord | null, more: object = {}) => ({
  id: 'r',
  owner: 'a',
  cid: 'c1',
  data: data && { ...data },
  rev: data?.rev ?? 9,
  cupd: data?.updatedAt ?? 9,
  deleted: false,
  ...more,
})
/**
 * With no version seen and `lastSync` 0, a record counts as changed here when its time is above 0.
 * `now` is 50, far from the times of the charts, so an expected `updatedAt: 50` shows that the
 * record was put together anew and not taken from one side.
 */
const sides = (seen?: Seen, more: Partial<Sides> = {}) =>
  ({
    seen: new Map(seen ? [['c1', seen]] : []),
    sent: () => [],
    lastSync: 0,
    now: 50,
    records: [],
    rows: [],
    settled: new Set(),
    trash: [],
    deleted: new Set(),
    // Without texts from here nothing counts as old in `refresh`, so the cases about deletions and
    // copies don't depend on it.
    extraOf: () => null,
    filled: () => undefined,
    ...more,
  }) as Sides

const first = chart(1)
/**
 * Besides the version it holds the hash of the content, by which `decide` tells an edit from a
 * mere new version: `chart(2)` is no longer at `base`, but its content still has that hash, so it
 * gives way to a real change there.
 */
const base = seenOf(row(first))
const gone = { deleted: true }
const name = (text: string) => ({ name: text })

/** The chart as it is here, the row there, what the device knows, and what becomes of it. */
const CASES: [string, ChartRecord, ReturnType<typeof row> | null, Sides, Decision][] = [
  ['new here', first, null, sides(), { push: true }],
  ['the same on both sides', first, row(first), sides(base), { push: 'refresh' }],
  ['changed here', chart(2, name('苏合')), row(first), sides(base), { push: true }],
  ['changed there', first, row(chart(2, name('苏合'))), sides(base), { here: chart(2, name('苏合')) }],
  [
    'changed there, and here only its version: nothing was edited',
    chart(2),
    row(chart(2, { ...name('苏合'), updatedAt: 3 })),
    sides(base),
    { here: chart(2, { ...name('苏合'), updatedAt: 3 }) },
  ],
  [
    'changed here, and there only its version',
    chart(2, name('苏合')),
    row(chart(2, { updatedAt: 3 })),
    sides(base),
    { here: chart(3, { ...name('苏合'), updatedAt: 2 }), push: true },
  ],
  [
    'the same change on both sides',
    chart(2, name('苏合')),
    row(chart(2, { ...name('苏合'), updatedAt: 3 })),
    sides(base),
    { here: chart(2, { ...name('苏合'), updatedAt: 3 }) },
  ],
  [
    'different places changed',
    chart(2, { h: 6 }),
    row(chart(2, { fav: true, updatedAt: 3 })),
    sides(base),
    { here: chart(3, { h: 6, fav: true, updatedAt: 50 }), push: true },
  ],
  [
    'the same place changed: the newer version wins, the other stays beside it',
    chart(2, { h: 6 }),
    row(chart(2, { h: 7, updatedAt: 3 })),
    sides(base),
    { here: chart(2, { h: 7, updatedAt: 3 }), other: { record: chart(2, { h: 6 }), version: { rev: 2, cupd: 2 } } },
  ],
  [
    'a new name that the app has given there yields to what was written here',
    chart(2, { h: 6 }),
    row(chart(2, { ...name('白鹭 2'), updatedAt: 3, tidied: 3, tidyFrom: 1 })),
    sides(base),
    { here: chart(3, { h: 6, updatedAt: 50 }), push: true },
  ],
  [
    'a new name that the app has given here yields',
    chart(2, { ...name('白鹭 2'), tidied: 2, tidyFrom: 1 }),
    row(chart(2, { h: 6, updatedAt: 3 })),
    sides(base),
    { here: chart(2, { h: 6, updatedAt: 3 }) },
  ],
  [
    'only its version changed here, and there more since',
    chart(2, { updatedAt: 9 }),
    row(chart(2, { h: 6, fav: true, updatedAt: 3 })),
    sides(base),
    { here: chart(3, { h: 6, fav: true, updatedAt: 3 }), push: true },
  ],
  [
    'deleted there, and here only the app has given another name, after somebody changed it there',
    chart(2, { ...name('白鹭 2'), tidied: 2, tidyFrom: 1 }),
    row(chart(2, { h: 6, updatedAt: 3 }), { ...gone, rev: 3 }),
    sides(base),
    { here: null },
  ],
  [
    'the same place changed here, and there before it was deleted',
    chart(2, { h: 6 }),
    row(chart(2, { h: 7, updatedAt: 3 }), { ...gone, rev: 3 }),
    sides(base),
    {
      here: chart(4, { h: 6, updatedAt: 2 }),
      push: true,
      other: { record: chart(3, { h: 7, updatedAt: 3 }), version: { rev: 2, cupd: 3 }, cloud: true },
    },
  ],
  [
    'a copy that two devices have made, each with another name',
    chart(1, { ...name('白鹭（另一版本）'), id: 'c1d', updatedAt: 2 }),
    row(chart(1, { ...name('白鹭（另一版本） 2'), id: 'c1d', updatedAt: 3 }), { cid: 'c1d' }),
    sides(),
    { here: chart(1, { ...name('白鹭（另一版本） 2'), id: 'c1d', updatedAt: 3 }) },
  ],
  [
    'sent back by a device that knows no time zones',
    chart(1, { tzid: 'Asia/Tokyo' }),
    row(chart(2, { fav: true })),
    sides(seenOf(row(chart(1, { tzid: 'Asia/Tokyo' })))),
    { here: chart(2, { fav: true, tzid: 'Asia/Tokyo' }), push: 'refresh' },
  ],
  [
    'taken out of an old backup, while the cloud has it as it was last',
    chart(1, { ...name('旧名'), updatedAt: 0 }),
    row(chart(3)),
    sides(seenOf(row(chart(3)))),
    { here: chart(3), other: { record: chart(1, { ...name('旧名'), updatedAt: 0 }), version: { rev: 1, cupd: 0 } } },
  ],
  [
    'only its version changed here, and there the app has given another name',
    chart(2),
    row(chart(2, { ...name('白鹭 2'), updatedAt: 3, tidied: 3, tidyFrom: 1 })),
    sides(base),
    { here: chart(2, { ...name('白鹭 2'), updatedAt: 3, tidied: 3, tidyFrom: 1 }) },
  ],
  [
    'the app has given another name here, and there is nothing new',
    chart(2, { ...name('白鹭 2'), tidied: 2, tidyFrom: 1 }),
    row(first),
    sides(base),
    { push: true },
  ],
  [
    'changed there by a device whose versions lag behind',
    first,
    row(chart(1, { h: 6, updatedAt: 0 }), { past: '1,1 ' }),
    sides(base),
    { here: chart(2, { h: 6, updatedAt: 0 }), push: true },
  ],
  [
    'here in the very version that was deleted',
    first,
    row(first, gone),
    sides({ ...base, d: 1 }),
    { here: chart(2, { updatedAt: 1 }), push: true, other: undefined },
  ],
  ['deleted there', first, row(first, { ...gone, rev: 2 }), sides(base), { here: null }],
  [
    'deleted there, changed here',
    chart(2, { h: 6 }),
    row(first, { ...gone, rev: 2 }),
    sides(base),
    { here: chart(3, { h: 6, updatedAt: 2 }), push: true, other: undefined },
  ],
  [
    'changed in another place before it was deleted there',
    chart(2, { h: 6 }),
    row(chart(2, { fav: true }), { ...gone, rev: 3 }),
    sides(base),
    { here: chart(4, { h: 6, fav: true, updatedAt: 50 }), push: true, other: undefined },
  ],
  ['deleted there for good', first, row(null, gone), sides(base), { here: null }],
  ['deleted there for good, and here only its version changed', chart(2), row(null, gone), sides(base), { here: null }],
  [
    'deleted there for good, while somebody wrote here',
    chart(2, { h: 6 }),
    row(null, gone),
    sides(base),
    { here: chart(10, { h: 6, updatedAt: 2 }), push: true, other: undefined },
  ],
  ['deleted there for good, here from before the versions were known', first, row(null, gone), sides(), { here: null }],
  [
    'restored here since',
    chart(2),
    row(first, { ...gone, rev: 2, cupd: 3 }),
    sides({ ...base, rev: 2, cupd: 3, d: 1 }),
    { here: chart(3, { updatedAt: 2 }), push: true, other: undefined },
  ],
  [
    'sent from here although the answer got lost, and changed again',
    chart(3, { h: 6 }),
    row(chart(2, { h: 7 })),
    sides(base, { sent: () => [seenOf(row(chart(2, { h: 7 })))] }),
    { push: true },
  ],
  [
    'a guest’s chart of a backup says more than the one that was deleted',
    chart(3, name('白鹭，教师')),
    row(chart(4), { ...gone, rev: 5 }),
    sides(),
    { here: chart(6, { ...name('白鹭，教师'), updatedAt: 3 }), push: true, other: undefined },
  ],
  ['a guest’s chart of a backup says the same', chart(3), row(chart(4), { ...gone, rev: 5 }), sides(), { here: null }],
]

// In "different places changed" the record is at 2/2, the row at 2/3 and the base at 1/1, so both
// sides have changed. `joinCharts` finds the beginning with h 20 and no star, keeps h 6 and `fav`,
// and the result gets rev max(2, 2) + 1 = 3 and the time 50.
test.each(CASES)('%s', (_, record, there, known, decision) => {
  // `toEqual` passes over fields that are undefined, so a decision with `push: undefined` equals
  // one without `push`. `decide` takes just `seen`, `sent`, `lastSync` and `now` from the sides,
  // which is why `records` and `rows` can stay empty.
  expect(decide(record, there, known)).toEqual(decision)
})

// The row's time 5 lies before the last sync at 7, yet it counts as changed, because no version of
// it was ever seen. The record's 8 is above 7, so it has changed as well; with no base there is no
// hash to join from, and the newer record wins while the row's chart becomes `other`.
test('what another device has made of a chart is kept beside the one of a backup, whatever time its clock has given it', () => {
  const there = row(chart(2, { ...name('白鹭，医生'), updatedAt: 5 }))
  expect(
    decide(chart(2, { ...name('白鹭，教师'), updatedAt: 8 }), there, sides(undefined, { lastSync: 7 })),
  ).toMatchObject({
    push: true,
    other: { record: { name: '白鹭，医生' } },
  })
})

describe('deleted charts', () => {
  const merged = (more: Partial<Sides>) => {
    // The merge is what the generator returns, not what it yields, so a `for…of` loop would lose
    // it.
    const steps = mergeCharts(sides(base, more))
    for (;;) {
      const { done, value } = steps.next()
      if (done) return value
    }
  }
  const deleted = new Set(['c1'])
  const trash = [first]

  // A deletion is sent while the row is still at `base`, or while there is no row but something
  // was sent without an answer. With the row at 2/2 and `base` at 1/1 somebody has written since:
  // the deletion is dropped as settled.
  test.each([
    ['known there', { rows: [row(first)], deleted }, [[row(first), 'c1']], []],
    ['still on its way', { sent: () => [base], deleted }, [[null, 'c1']], []],
    ['never sent', { deleted }, [], ['c1']],
    ['deleted there, too', { rows: [row(first, gone)], deleted }, [], ['c1']],
    ['changed there since', { rows: [row(chart(2, { h: 6 }))], deleted }, [], ['c1']],
  ])('%s', (_, more, toDelete, settled) => {
    const merge = merged(more)
    expect([merge.toDelete.map(({ id, row: there }) => [there, id]), merge.settled]).toEqual([toDelete, settled])
  })

  test('the trash lets go of what was deleted for good elsewhere, and of what is back', () => {
    // The row's data are no newer than the chart in the trash, so that very object stays and no
    // entry is made; null in the next two means that it leaves the trash.
    expect([...merged({ rows: [row(first, gone)], trash }).trash]).toEqual([])
    expect([...merged({ rows: [row(null, gone)], trash }).trash]).toEqual([['c1', null]])
    expect([...merged({ rows: [row(chart(2, { h: 6 }))], deleted, trash }).trash]).toEqual([['c1', null]])
  })

  // The copy goes only when this merge itself keeps another version of `c1`. Two different hours
  // can't be joined, so there is one; a new name there and an hour here can, and an unchanged row
  // leaves nothing to keep.
  test.each([
    ['goes where both hours are kept', chart(2, { h: 7, updatedAt: 3 }), ['c7d'], []],
    ['stays where a new name is taken over', chart(2, { ...name('苏合'), updatedAt: 3 }), [], ['c7d']],
    ['stays until the other device has sent its own version', first, [], ['c7d']],
  ])('another device’s copy of the version before the last %s', (_, there, toDelete, added) => {
    // `isSpare` needs all of this: rev 1, meaning that nobody has gone on with the copy, and a
    // `copyOf` that names the version in `base`.
    const copy = chart(1, { id: 'c7d', name: '白鹭（另一版本）', copyOf: { cid: 'c1', rev: 1, cupd: 1 } })
    const merge = merged({ records: [chart(2, { h: 6 })], rows: [row(there), row(copy, { cid: 'c7d' })] })
    expect([merge.toDelete, merge.added].map(list => list.map(({ id }) => id))).toEqual([toDelete, added])
  })
})

describe('a chart that two devices have changed', () => {
  // Both sides start from `from`, whose hash is all that `joinCharts` learns of it. A field given
  // as undefined in `mine` or `theirs` takes away what `from` had.
  const join = (mine: Partial<ChartRecord>, theirs: Partial<ChartRecord>, from: Partial<ChartRecord> = {}) =>
    joinCharts(chart(2, { ...from, ...mine }), chart(2, { ...from, ...theirs }), contentHash(chart(1, from)))
  const written = (job: string, health = '') => ({ notes: { v: 1, at: 1, ren: { job, health }, events: [], jian: {} } })

  // In the case with tags, an hour, a star and notes there are 2 ways for the birth, 2 for the
  // star and at most 9 for the tags, so at most 36 beginnings, well below the limit of 600. An
  // hour here and a day there give null, since the birth is put back whole: either h 6 without the
  // day or h 20 with day 7 is tried, and neither was the beginning.
  test.each<[string, Partial<ChartRecord>, Partial<ChartRecord>, Partial<ChartRecord>, object | null]>([
    ['notes and the right hour', written('教师'), { h: 6 }, {}, { h: 6, notes: { ren: { job: '教师' } } }],
    ['a star and a name', { fav: true }, name('苏合'), {}, { fav: true, name: '苏合' }],
    ['a tag for whom had none', { rel: '朋友' }, { h: 6 }, {}, { rel: '朋友', h: 6 }],
    ['tags on both sides', { rel: '朋友' }, { rel: '家人' }, {}, { rel: '家人', rels: ['家人', '朋友'] }],
    [
      'a tag more here, one less there',
      { rel: '家人', rels: ['家人', '朋友', '同事'] },
      { rel: '朋友', rels: undefined },
      { rel: '家人', rels: ['家人', '朋友'] },
      { rel: '朋友', rels: ['朋友', '同事'] },
    ],
    [
      'tags, an hour, a star and notes',
      { rel: '朋友', h: 6 },
      { rel: '家人', fav: true, ...written('教师') },
      {},
      { h: 6 },
    ],
    ['two hours', { h: 6 }, { h: 7 }, {}, null],
    ['two names', name('苏合'), name('青黛'), {}, null],
    ['an hour here, the day there: a birth is one thing', { h: 6 }, { d: 7 }, {}, null],
  ])('%s', (_, mine, theirs, from, both) => {
    // The result begins with `theirs`, so the two calls start from different charts; their content
    // must still agree, or two devices would go on undoing each other's join.
    const [one, other] = [join(mine, theirs, from), join(theirs, mine, from)]
    if (both) expect(one).toMatchObject(both)
    else expect(one).toBeNull()
    // whichever device is first
    expect(one && contentHash(one)).toBe(other && contentHash(other))
  })

  // The beginning had no notes, so neither side's notes fit its hash and the first pass finds
  // nothing. The second lets `qnJoin` propose earlier notes for each beginning, and the hash fits
  // only where the hour and the star are put back too.
  test('notes that both have written go together with what else was changed', () => {
    const both = join({ ...written('教师'), h: 6 }, { ...written('', '晨跑'), fav: true })
    expect(both).toMatchObject({ h: 6, fav: true, notes: { ren: { job: '教师', health: '晨跑' } } })
  })
})

// The charts differ in rev as well, and that doesn't count either. `besideHash` does notice the
// text, so `settledCharts` can leave a chart open for a refresh although its version is the same
// on both sides.
test('texts beside the content are no change of it', () => {
  expect(contentHash(chart(1, { bazi: 'x' }))).toBe(contentHash(chart(2)))
  expect(besideHash({ bazi: 'x' })).not.toBe(besideHash({}))
})
