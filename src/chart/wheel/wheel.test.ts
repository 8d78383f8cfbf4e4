// @vitest-environment happy-dom
import { readFileSync } from 'node:fs'
import { beforeEach, expect, test } from 'vitest'
import { wheelCancel, wheelDone, wheelOpen, wsDefer } from './wheel.ts'

const SHEET = readFileSync(`${import.meta.dirname}/wheel.html`, 'utf8')
const CITIES: Record<string, string[]> = { 江苏: ['南京', '苏州'], 浙江: ['杭州', '宁波', '温州'] }

let log: string[] = []
const select = (id: string) => document.getElementById(id) as HTMLSelectElement
const values = () => ['prov', 'city'].map(id => select(id).value).join(' ')
const offer = (id: string, options: string[]) => {
  // Rewriting the options drops the old choice, and the first new option becomes the selected one.
  select(id).innerHTML = options.map(value => `<option value="${value}">${value}（…）</option>`).join('')
}
/**
 * While the sheet is open this only leaves itself under its key; closing calls it again once
 * `wsCfg` is null, and then it logs.
 */
const refresh = (key: string) => {
  if (!wsDefer(key, () => refresh(key))) log.push(key)
}

/** Two selects as a form has them: a region fills the cities, and both have a text that follows them. */
beforeEach(() => {
  // The open sheet is module state and would outlive a test that failed midway. `log` is emptied
  // last because closing can write to it.
  wheelCancel()
  document.body.innerHTML = `<button id="opener"></button><select id="prov"></select><select id="city"></select>${SHEET}`
  offer('prov', ['未知地', ...Object.keys(CITIES)])
  // The region wheel leaves this option out, so its row 0 is option 1, 江苏.
  select('prov').options[0]!.setAttribute('data-nowheel', '1')
  select('prov').addEventListener('change', () => {
    offer('city', CITIES[select('prov').value] ?? [])
    refresh('place text')
    refresh('solar time')
  })
  select('city').addEventListener('change', () => refresh('solar time'))
  log = []
})

/** Opens the wheels and turns one of them by keys. */
function open(id?: string, ...keys: string[]): void {
  document.getElementById('opener')!.focus()
  wheelOpen('出生地', ['prov', 'city'], id => log.push(`commit ${id}`), {
    onDone: () => log.push('done'),
    onCancel: () => log.push('cancel'),
  })
  turn(id, ...keys)
}

function turn(id: string | undefined, ...keys: string[]): void {
  const wheel = document.querySelectorAll('.ws-col')[id === 'city' ? 1 : 0]!
  for (const key of keys) wheel.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
}

const place = (region: string, city: string) => {
  // Setting a value from code fires no `change`, so the cities are filled by hand and nothing is
  // logged.
  select('prov').value = region
  offer('city', CITIES[region]!)
  select('city').value = city
}

test('done takes what is shown; refreshes come once, in the order they were first asked for, then the callbacks', () => {
  place('江苏', '苏州')
  open('prov', 'ArrowDown')
  wheelDone()
  expect(values()).toBe('浙江 杭州')
  // The city wheel is set anew to 杭州, which is already selected, so no `commit city` follows.
  expect(log).toEqual(['place text', 'solar time', 'commit prov', 'done'])
  expect(document.activeElement?.id).toBe('opener')
})

test('cancel puts every select back and tells of no change', async () => {
  place('浙江', '温州')
  open('prov', 'ArrowUp')
  // The turn must come to rest by itself, so that the region is really changed before the cancel.
  await expect.poll(values).toBe('江苏 南京')
  turn('city', 'ArrowDown')
  wheelCancel()
  // The region goes back first: its `change` offers the cities of 浙江 again, without which 温州 could
  // not be selected.
  expect(values()).toBe('浙江 温州')
  expect(log).toEqual(['place text', 'solar time', 'cancel'])
})

test('a region that no wheel shows gives way to the first one, with its first city', () => {
  open()
  wheelDone()
  expect(values()).toBe('江苏 南京')
  expect(log).toEqual(['place text', 'solar time', 'commit prov', 'done'])
})

test('an untouched wheel chooses nothing where nothing was chosen', () => {
  place('江苏', '南京')
  // An index of -1 still puts the wheel on row 0; only a move away from that row counts as a
  // choice.
  select('city').selectedIndex = -1
  open()
  wheelDone()
  expect(select('city').selectedIndex).toBe(-1)
  open('city', 'ArrowDown')
  wheelDone()
  expect(values()).toBe('江苏 苏州')
})

test('a choice survives that its options were rewritten in another language', () => {
  place('江苏', '南京')
  open()
  // Only the texts change; the row is matched to its option by value.
  for (const option of select('city').options) option.text = `${option.value} (China)`
  turn('city', 'ArrowDown')
  wheelDone()
  expect(values()).toBe('江苏 苏州')
})

test('one that fails stops none of the others', () => {
  place('江苏', '南京')
  open()
  wsDefer('broken', () => {
    throw new Error('broken')
  })
  wsDefer('sound', () => log.push('sound'))
  wheelDone()
  // No select changed, so neither a refresh nor a commit is logged.
  expect(log).toEqual(['sound', 'done'])
})
