import { expect, test } from 'vitest'
import type { ChartRow } from '../cloud/wire.ts'
import { decide, type Sides } from './merge.ts'

test('a guest’s chart from a backup stays when it says more than the one that was deleted in the cloud', () => {
  const chart = (name: string, rev: number) => ({ id: 'c1', name, rev, updatedAt: rev })
  const row = {
    id: 'r',
    owner: 'a',
    cid: 'c1',
    data: { ...chart('白鹭', 4) },
    rev: 5,
    cupd: 5,
    deleted: true,
  }
  const none = { seen: new Map(), sent: () => [], lastSync: 0, now: 9 } as unknown as Sides
  expect(decide(chart('白鹭，教师', 3), row, none)).toMatchObject({ here: { name: '白鹭，教师', rev: 6 }, push: true })
  expect(decide(chart('白鹭', 3), row, none)).toEqual({ here: null })
})

test('what another device has made of a chart is kept beside the one of a backup, whatever time its clock has given it', () => {
  const chart = (name: string, rev: number, updatedAt: number) => ({ id: 'c1', name, rev, updatedAt })
  const row = {
    cid: 'c1',
    data: { ...chart('白鹭，医生', 2, 5) },
    rev: 2,
    cupd: 5,
    deleted: false,
  } as unknown as ChartRow
  const never = { seen: new Map(), sent: () => [], lastSync: 7, now: 9 } as unknown as Sides
  expect(decide(chart('白鹭，教师', 2, 8), row, never)).toMatchObject({
    push: true,
    other: { record: { name: '白鹭，医生' } },
  })
})
