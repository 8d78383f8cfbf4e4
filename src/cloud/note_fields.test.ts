import { expect, test } from 'vitest'
import { joinFields, withFieldsOf, withTimes } from './note_fields.ts'

interface Item {
  id: string
  label?: string
  hidden?: true
  custom?: true
}
type Settings = { at: number; ren: Item[]; times?: object }

const BUILT_IN: Settings = { at: 0, ren: [{ id: 'job' }, { id: 'edu' }, { id: 'health' }] }
const own = (id: string): Item => ({ id, label: id, custom: true })
const change = (before: Settings, at: number, to: (ren: Item[]) => Item[]) =>
  withTimes({ at, ren: to(before.ren) }, before) as Settings
const join = (a: Settings, b: Settings) => joinFields({ ...a }, { ...b }) as Settings
const ids = ({ ren }: Settings) => ren.map(({ id, hidden }) => (hidden ? `-${id}` : id)).join(' ')

test('what devices have changed without hearing of each other is joined, in whatever order they meet', () => {
  for (let seed = 1; seed <= 150; seed++) {
    let dice = seed
    const roll = (sides: number) => {
      dice = (dice * 48_271) % 2_147_483_647
      return dice % sides
    }
    let [account, before] = [BUILT_IN, BUILT_IN]
    const devices = [BUILT_IN, BUILT_IN, BUILT_IN]
    const labels = new Map<string, string | undefined>(BUILT_IN.ren.map(({ id }) => [id, undefined]))
    /** `late`: another device has sent its own since this one has looked, and that is written over. */
    const meet = (i: number, late = false) => {
      const joined = join(devices[i]!, late ? before : account)
      before = account
      account = joined
      devices[i] = joined
    }
    for (let at = 1; at <= 30; at++) {
      const i = roll(3)
      const { ren } = devices[i]!
      const item = ren[roll(ren.length)]!
      const acts: (() => Item[])[] = [
        () => [...ren, own(`f${at}`)],
        () => ren.map(other => (other === item ? { ...item, label: `${at}` } : other)),
        () => [item, ...ren.filter(other => other !== item)],
        () => ren.filter(other => other !== item || !item.custom),
      ]
      const act = roll(5)
      if (!acts[act]) meet(i, !roll(4))
      else devices[i] = change(devices[i]!, at, acts[act])
      if (act === 0) labels.set(`f${at}`, `f${at}`)
      if (act === 1 && labels.has(item.id)) labels.set(item.id, `${at}`)
      if (act === 3 && item.custom) labels.delete(item.id)
    }
    for (const i of [0, 1, 2, 0, 1, 2]) meet(i)
    expect(devices, `seed ${seed}`).toEqual([account, account, account])
    expect(new Map(account.ren.map(({ id, label }) => [id, label])), `seed ${seed}`).toEqual(labels)
  }
})

test('both sides come to the same, and what they have in common stays as it is', () => {
  const added = change(BUILT_IN, 5, ren => [...ren, own('f1')])
  const phone = change(added, 6, ren => ren.slice().reverse())
  const laptop = change(BUILT_IN, 7, ren => ren.map(item => (item.id === 'job' ? { id: 'job', hidden: true } : item)))
  const both = join(phone, laptop)
  expect([ids(both), both.at]).toEqual(['f1 health edu -job', 8])
  expect(join(laptop, phone)).toEqual(both)
  for (const copy of [phone, laptop, both]) expect(join(both, copy)).toEqual(both)
})

test('copies of earlier versions, which know only when something was changed last', () => {
  const old = (at: number, ...ren: Item[]): Settings => ({ at, ren })
  const there = old(6, { id: 'edu' }, { id: 'job', hidden: true }, { id: 'health' })
  // a new device has chosen nothing yet but this
  const here = change(BUILT_IN, 9, ren => [...ren, own('f1')])
  expect(ids(join(here, there))).toBe('edu -job health f1')
  // an old device has heard neither of the new field nor of a deletion
  const without = change(here, 10, ren => ren.filter(({ id }) => id !== 'f1'))
  expect(ids(join(here, old(12, ...there.ren)))).toBe('edu -job health f1')
  expect(ids(join(without, old(12, ...here.ren)))).toBe('job edu health')
  expect(join(there, { ...there })).toEqual(there)
})

test("the fields in which somebody's notes are written go along with them, and their other settings do not", () => {
  const guests = change(BUILT_IN, 9, ren => [own('f1'), ...ren.map(item => ({ ...item, hidden: true as const }))])
  const users = change(BUILT_IN, 5, ren => [...ren, own('f2')])
  const joined = JSON.parse(withFieldsOf(JSON.stringify(users), JSON.stringify(guests)))
  expect(ids(joined)).toBe('job edu health f2 f1')
  expect(withFieldsOf(null, JSON.stringify(guests))).toBe(JSON.stringify(guests))
})
