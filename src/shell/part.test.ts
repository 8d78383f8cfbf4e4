// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { NotCome } from '../base/bring.ts'
import { keepOnWayBack } from './back_stack.ts'
import { fillScreen, withPart } from './part.ts'
import { show } from './screens.ts'

let chart = ''
let no = 0
keepOnWayBack({
  screens: ['screen-result'],
  now: () => ({ key: chart }),
  mark: () => no,
  again: () => {},
  there: () => true,
})

const open = (key: string) => {
  no++
  chart = key
  show('screen-result')
}

beforeEach(() => {
  document.body.innerHTML = ['cover', 'result']
    .map(id => `<section class="screen" id="screen-${id}"></section>`)
    .join('')
  open('a')
})

test.each<[string, () => unknown, number, number]>([
  ['stays', () => {}, 1, 1],
  ['is back', () => ['cover', 'result'].forEach(id => void show(`screen-${id}`)), 1, 1],
  ['has saved the chart, which has another key then', () => (chart = 'record'), 1, 1],
  ['has opened somebody else', () => open('b'), 0, 1],
  ['has left', () => show('screen-cover'), 0, 0],
])('a part comes late for whoever %s', async (_, meanwhile, done, filled) => {
  let arrive = (_part: string) => {}
  const [tapped, fill] = [vi.fn(), vi.fn()]
  const coming = new Promise<string>(resolve => (arrive = resolve))
  const both = [withPart(() => coming, tapped), fillScreen(() => coming, fill)]
  meanwhile()
  arrive('part')
  await Promise.all(both)
  expect([tapped.mock.calls.length, fill.mock.calls.length]).toEqual([done, filled])
})

afterEach(() => void vi.useRealTimers())

test.each<[string, () => unknown, number, string[]]>([
  ['stays', () => {}, 1, ['first']],
  ['has left', () => show('screen-cover'), 0, []],
  ['has left and come back, which asks anew', () => ask('second'), 1, ['second']],
])('a service that was away for a minute fills the screen of whoever %s', async (_, meanwhile, more, filled) => {
  vi.useFakeTimers()
  drawn.length = 0
  load.mockReset().mockRejectedValue(new NotCome('away'))
  ask('first')
  await vi.advanceTimersByTimeAsync(0)
  meanwhile()
  await vi.advanceTimersByTimeAsync(60_000)
  // it is not asked at every moment
  expect(load.mock.calls.length).toBeLessThan(15)
  load.mockClear().mockResolvedValue('part')
  await vi.advanceTimersByTimeAsync(60_000)
  expect([load.mock.calls.length, drawn]).toEqual([more, filled])
})

const load = vi.fn<() => Promise<string>>()
const drawn: string[] = []
const ask = (what: string) => void fillScreen(load, () => drawn.push(what))
