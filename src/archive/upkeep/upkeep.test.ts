// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { CHARTS, keyOf } from '../list_store.ts'
import { shownChart } from '../ports.ts'
import type { ChartRecord } from '../record.ts'
import { ppGetRecords } from '../store.ts'
import { QW_FIX_RULE, QW_FIX_RULE_S, qwFixPlan, qwFixPlanSouth, qwFixSouthWriting } from './plan.ts'
import { qwChartFixRestore, qwChartFixRun, qwChartFixState } from './run.ts'

const SYDNEY = '悉尼|151.2|10|1|Australia/Sydney'
/** 23:20 in Beijing on clock time; the old rule read the day before. */
const late: ChartRecord = {
  id: 'c1',
  cal: 'solar',
  y: 1990,
  m: 3,
  d: 7,
  h: 23,
  mi: 20,
  tstMode: 'clock',
  rev: 3,
  updatedAt: 5,
}

/**
 * Goes past the store's own writes, so the records keep the `rev` and `updatedAt` given here.
 */
const store = (...records: ChartRecord[]) => localStorage.setItem(keyOf(CHARTS), JSON.stringify(records))
const first = () => ppGetRecords()[0]!

beforeEach(() => localStorage.clear())

// At 23:20 only the day moves on by one, 辛未 to 壬申. The hour was 庚子 already, which is the first
// hour of a 壬 day.
test('a chart of the late evening is marked once, with its pillars before and after; its version stays', async () => {
  const old = { ...late, bazi: '庚午 己卯 辛未 庚子', sx: '马' }
  store(old)
  expect(await qwChartFixRun()).toMatchObject({ scanned: 1, changed: 1, ok: 1, fail: 0 })
  const { fixLog, ...fixed } = first()
  // The whole record is compared, so `rev` 3 and `updatedAt` 5 must come through the fix
  // unchanged.
  expect(fixed).toEqual({ ...old, bazi: '庚午 己卯 壬申 庚子', rv: QW_FIX_RULE })
  expect(fixLog).toMatchObject([
    {
      rule: QW_FIX_RULE,
      why: 'h23,stale',
      tst: '1990-03-07 23:20:00',
      before: { bazi: old.bazi, stored: { sx: '马' } },
    },
  ])
  // `rv` now equals the rule, so `countZi` passes over the 23:00 branch and counts the chart as
  // done.
  expect(await qwChartFixRun()).toMatchObject({ changed: 0, done: 1, refreshed: 0 })

  expect(qwChartFixRestore('c1')).toEqual({ ok: true })
  expect(first()).toMatchObject({ bazi: old.bazi, fixHold: QW_FIX_RULE })
  expect(first().rv).toBeUndefined()
  // Restoring took `rv` away, and the chart would be due again; `fixHold` is what makes a run
  // without `force` skip it.
  expect(await qwChartFixRun()).toMatchObject({ changed: 0, skipped: 1, refreshed: 0 })
  expect(first().bazi).toBe(old.bazi)
  // Two runs without a fix add nothing to `totalOk` and leave the ids of the first in `lastFixed`.
  expect(qwChartFixState()).toMatchObject({ runs: 3, totalOk: 1, lastFixed: ['c1'] })
})

test('what is being edited, or has changed meanwhile, waits for the next run', async () => {
  store(late, { ...late, id: 'c2' })
  shownChart.provide({ editing: () => 'c1' })
  const run = qwChartFixRun()
  // The first run sets `busy` before it first waits, so a second call gets null at once.
  expect(await qwChartFixRun()).toBeNull()
  // The scan counts both charts as changed; only `apply` asks which one is being edited, and
  // leaves c1 deferred.
  expect(await run).toMatchObject({ changed: 2, ok: 1, deferred: 1 })
  expect(ppGetRecords().map(({ rv }) => rv)).toEqual([undefined, QW_FIX_RULE])
  shownChart.provide({ editing: () => null })
  expect(await qwChartFixRun()).toMatchObject({ changed: 1, ok: 1, done: 1 })
})

// Ürümqi lies 32.4° west of the 120° meridian of its clock, at 4 minutes a degree some 130
// minutes: 23:20 is about 21:10 by the Sun, before the equation of time.
test.each<[string, Partial<ChartRecord>, string, string]>([
  ['afternoon', { h: 15 }, 'none', ''],
  [
    'a late hour on the clock that is an earlier one by the Sun',
    { tstMode: 'solar', place: '乌鲁木齐|87.6|8|0|Asia/Shanghai' },
    'none',
    '',
  ],
  ['old texts', { h: 9, bazi: '甲子 甲子 甲子 甲子' }, 'fix', 'stale'],
  ['pillars alone', { cal: 'ganzhi' }, 'skip', 'pillars_only'],
  ['no such day', { m: 2, d: 30 }, 'fail', 'bad_input'],
])('the 23:00 rule: %s', (_, fields, act, why) => {
  expect(qwFixPlan({ ...late, ...fields })).toMatchObject({ act, why })
})

test('southern pillars', async () => {
  // northern 己卯 is 己酉 in the south; the old rule made it 乙酉
  expect(qwFixSouthWriting(['庚', '己'], ['午', '酉'])).toBe('new')
  expect(qwFixSouthWriting(['庚', '乙'], ['午', '酉'])).toBe('old')
  // 丁 fits neither writing, so no rule can choose; chart q below has it and is left for review.
  expect(qwFixSouthWriting(['庚', '丁'], ['午', '酉'])).toBeNull()

  const entered: ChartRecord = {
    id: 'p',
    cal: 'ganzhi',
    south: true,
    gan: ['庚', '乙', '辛', '癸', '戊'],
    zhi: ['午', '酉', '未', '巳', '辰'],
  }
  const dated: ChartRecord = { id: 'd', cal: 'solar', y: 1990, m: 3, d: 7, h: 9, mi: 5, place: SYDNEY }
  const { after } = qwFixPlanSouth({ ...dated, bazi: '庚午 乙酉 x x' })
  expect(after!.gz[1]).toBe('己酉')
  store(
    entered,
    { ...entered, id: 'q', gan: ['庚', '丁', '辛', '癸'] },
    { ...dated, bazi: '庚午 乙酉 辛未 癸巳' },
    dated,
  )
  expect((await qwChartFixRun())!.south).toMatchObject({ changed: 2, ok: 2, review: 1, reviewIds: ['q'] })
  const [p, q, d] = ppGetRecords()
  // The fifth stem, 戊, belongs to none of the four pillars and has to outlast the fix.
  expect(p).toMatchObject({ gan: ['庚', '己', '辛', '癸', '戊'], zhi: entered.zhi, sr: QW_FIX_RULE_S })
  expect(q!.sr).toBeUndefined()
  expect(d).toMatchObject({ bazi: after!.bazi, sr: QW_FIX_RULE_S })
  // q has no `sr` and is not among the done: each run notes it for review again.
  expect((await qwChartFixRun())!.south).toMatchObject({ changed: 0, done: 2 })
})

test('a chart that is saved later needs no fix', async () => {
  // `qwChartFixKeep` marks nothing until a run has ended and set `ready`.
  await qwChartFixRun()
  const { addRecord } = await import('../change.ts')
  // An `updatedAt` of 5 would lie long before `ready`.
  const { id: _, rev: __, updatedAt: ___, ...birth } = late
  expect(addRecord(birth)).toBeDefined()
  // No run has seen this chart; the mark comes from the saving itself.
  expect(first().rv).toBe(QW_FIX_RULE)
})
