// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { listen } from '../base/actions.ts'
import { addOtherList } from './other_lists.ts'
import markup from './records.html?raw'
import { renderRecords, startRecords } from './records.ts'

const $ = (selector: string) => document.querySelector<HTMLElement>(selector)!
const texts = (selector: string) =>
  Array.from(document.querySelectorAll(selector), el => el.textContent!.replace(/\s+/g, ' ').trim())

test('lists of other houses have tabs and kinds, and fill the place of the charts', () => {
  // what the list draws later would find no page any more
  vi.useFakeTimers()
  // The replacement does nothing unless the markup spells the class exactly like this.
  document.body.innerHTML = markup.replace('class="screen"', 'class="screen active"')
  localStorage.setItem('qingwu_charts', JSON.stringify([{ id: 'c1', name: '张三', cal: 'solar', y: 2000, m: 1, d: 1 }]))
  listen()
  startRecords()
  renderRecords()
  // No list has been added yet, so both bars have nothing to offer.
  expect([$('#rec-tabs').hidden, $('#rec-kind').hidden]).toEqual([true, true])

  // `offered` reads this variable at every call, so one assignment later switches both lists off.
  let on = true
  // Without a `kind` these lists draw themselves. The count of 7 appears only on the button of a
  // kind, not on a tab.
  const list = (key: string) => ({
    ...({ key, icon: 'star', offered: () => on, count: () => 7 } as const),
    draw: (box: HTMLElement) => void (box.textContent = `${key}的名单`),
  })
  addOtherList({ ...list('famous'), place: 'tab', label: ['名人库', 'Famous'] })
  addOtherList({ ...list('hp'), place: 'kind', label: ['合盘', 'Match'] })
  // Adding a list only stores it; the bars change with the next drawing.
  renderRecords()
  expect([texts('#rec-tabs button'), texts('#rec-kind button')]).toEqual([
    ['我的记录', '名人库'],
    ['排盘1', '合盘7'],
  ])
  // The tap reaches `showOtherList` through the listener set up by `listen`, and a tab on show
  // hides the bar of kinds.
  $('[data-key=famous]').click()
  expect([$('#rec-list').textContent, $('#rec-tools').hidden, $('#rec-kind').hidden]).toEqual([
    'famous的名单',
    true,
    true,
  ])
  // its module is switched off
  on = false
  // The key of the tab is still remembered here, but a list no longer offered is not found, so the
  // charts return.
  renderRecords()
  expect([texts('#rec-list .nm > b'), $('#rec-tools').hidden, $('#rec-tabs').hidden]).toEqual([['张三'], false, true])
})
