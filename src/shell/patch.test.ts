// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { raw } from '../base/html.ts'
import { patch } from './patch.ts'

test('the page becomes what the markup says, and what is right already stays the same element', () => {
  const box = document.createElement('div')
  const versions = [
    '<p>一</p><ul><li>a</li></ul>',
    '<p class="x">一</p><ul><li>a</li><li id="b">b</li><li>c</li></ul>文',
    '<ul><li>c</li></ul><p>二</p>',
    '<p>一</p><svg><path d="1"></path><path d="2"></path></svg>',
    '<p>一</p><svg><path d="3"></path></svg>',
    '',
    '<b>三</b>',
  ]
  for (const version of versions) {
    const before = box.firstElementChild
    patch(box, raw(version))
    expect(box.innerHTML).toBe(version)
    if (before?.tagName === box.firstElementChild?.tagName) expect(box.firstElementChild).toBe(before)
  }
})

test('an element that somebody else draws keeps what is in it', () => {
  const box = document.createElement('div')
  patch(box, raw('<p id="clock" data-own="">—</p>'))
  box.firstElementChild!.textContent = '21:36'
  patch(box, raw('<p id="clock" data-own="" class="x">—</p>'))
  expect(box.innerHTML).toBe('<p id="clock" data-own="" class="x">21:36</p>')
})
