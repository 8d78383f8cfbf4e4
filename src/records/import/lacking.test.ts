/*
 * Puts one CSV row through analyze and completes charts that already hold different things from
 * it. Each case compares the tags, the remark and ren, then gives the result to completed again,
 * which has to answer undefined.
 */
import { afterAll, expect, test } from 'vitest'
import { analyze } from '../../archive/import/analyze.ts'
import { views } from '../../archive/ports.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { recRels } from '../../archive/rel_tags.ts'
import { completed } from './lacking.ts'
import { importDeps } from './services.ts'

const before = views.qnHasNotes
views.provide({ qnHasNotes: ({ notes }) => !!notes })
afterAll(() => views.provide({ qnHasNotes: before }))

const [row] = analyze('姓名,生日,标签,关系,备注\n林一,1988-11-23 14:20,VIP,朋友,爱喝茶', importDeps()).rows
const chart = (more: Partial<ChartRecord>): ChartRecord => ({ id: 'c1', name: '林一', gender: 1, ...more })
const noted = (summary: string, ren = {}) => ({ v: 1, at: 1, ren, events: [], jian: { summary } })

test.each([
  ['nothing yet', {}, ['朋友'], '爱喝茶\n标签：VIP'],
  ['a tag of its own', { rel: '家人' }, ['家人', '朋友'], '爱喝茶\n标签：VIP'],
  ['the remark of an earlier import', { notes: noted('爱喝茶') }, ['朋友'], '爱喝茶\n标签：VIP'],
  ['what the user has written', { notes: noted('已搬家', { job: '教师' }) }, ['朋友'], '已搬家\n标签：VIP'],
])('a chart with %s gets what it lacks, and is then whole', (_what, more, tags, summary) => {
  const whole = completed(chart(more), row!)!
  expect([recRels(whole), (whole.notes as { jian: object }).jian]).toEqual([tags, { summary }])
  expect((whole.notes as { ren: object }).ren).toEqual((more as { notes?: { ren: object } }).notes?.ren ?? {})
  expect(completed(whole, row!)).toBeUndefined()
})
