// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { actions } from '../base/actions.ts'
import { listenForKeys, overlay, qwEscClose, qwEscOpen, qwOverlayClose } from './overlays.ts'

let closed: string[] = []
const hide = (id: string) => document.getElementById(id)?.classList.remove('show')

// The two ways of closing leave different words in `closed`, so a test can tell whether `close` or
// `leave` was called.
overlay({
  id: 'wheel-sheet',
  close: () => {
    closed.push('wheel dropped')
    hide('wheel-sheet')
  },
  leave: () => {
    closed.push('wheel kept')
    hide('wheel-sheet')
  },
})
// This one fails on purpose; that it disappears all the same is the work of `closeWith`, which
// then takes away the class `show`.
overlay({
  id: 'qn-sheet',
  close: () => {
    throw new Error('broken')
  },
})
// It never carries `show`: being in the document is what makes it open, and closing removes it.
overlay({
  id: 'rec-cm',
  close: () => document.getElementById('rec-cm')?.remove(),
  find: () => document.getElementById('rec-cm'),
})
overlay({ id: 'rec-swipe', close: () => {}, find: () => document.getElementById('row'), last: true })
actions('tap', { closeSheet: el => el.classList.remove('show') })
// Called once for the whole file, as the listener sits on `document` and outlives each new
// `innerHTML` of the body.
listenForKeys()

/**
 * A third entry replaces the default attributes altogether, so whoever passes one must repeat
 * `class="show"` to have the element open.
 */
function page(...overlays: [id: string, z: number, more?: string][]): void {
  document.body.innerHTML = overlays
    .map(([id, z, more = 'class="show"']) => `<div id="${id}" style="z-index:${z}" ${more}></div>`)
    .join('')
}

beforeEach(() => {
  closed = []
})

test('Escape closes what is on top, and of equals the later one', () => {
  page(
    ['row', 900, ''],
    ['hp-sheet', 150, 'class="show" data-esc="closeSheet"'],
    ['wheel-sheet', 150],
    ['rec-cm', 160, ''],
    ['nobody', 990, 'class="show" data-esc="noSuchAction"'],
    ['hidden', 990, 'data-esc="closeSheet"'],
  )
  // `rec-cm` leads with 160. The two sheets share 150, and the wheel comes later in the document,
  // so it goes first. `row` has 900 but is registered as `last`. `nobody` leads to no action and
  // `hidden` lacks `show`, so both are left out.
  expect(qwEscOpen().map(open => open.id)).toEqual(['rec-cm', 'wheel-sheet', 'hp-sheet', 'rec-swipe'])
  expect([qwEscClose(), qwEscClose(), qwEscClose(), closed]).toEqual([
    'rec-cm',
    'wheel-sheet',
    'hp-sheet',
    ['wheel dropped'],
  ])
})

test('a step back closes by the fixed order, wherever things lie', () => {
  page(['hp-sheet', 500, 'class="show" data-esc="closeSheet"'], ['wheel-sheet', 150])
  // The wheel goes first although the other sheet lies at 500, because `ORDER` names it earlier;
  // `wheel kept` shows that `leave` was used.
  expect([qwOverlayClose(), closed, qwOverlayClose(), qwOverlayClose()]).toEqual([true, ['wheel kept'], true, false])
})

test('the wheel goes before the notes sheet only while it lies above it', () => {
  page(['qn-sheet', 150], ['wheel-sheet', 160, 'class="show ws-top"'])
  qwOverlayClose()
  expect(qwEscOpen().map(open => open.id)).toEqual(['qn-sheet'])
  // The z-index is still higher, but without `ws-top` only the later `#wheel-sheet` entry matches,
  // and the notes sheet stands before that one.
  page(['qn-sheet', 150], ['wheel-sheet', 160])
  qwOverlayClose()
  expect(qwEscOpen().map(open => open.id)).toEqual(['wheel-sheet'])
})

test('an overlay whose closing fails is gone all the same', () => {
  page(['qn-sheet', 150])
  expect([qwEscClose(), qwEscOpen()]).toEqual(['qn-sheet', []])
})

test('the key is left to who is composing, and to the page when nothing is open', () => {
  const press = (more: object) => {
    const event = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true, ...more })
    document.body.dispatchEvent(event)
    return event.defaultPrevented
  }
  page(['wheel-sheet', 150])
  // The composing key is ignored, the second press closes the wheel, and the third finds nothing
  // open, so its default is left alone.
  expect([press({ isComposing: true }), press({}), press({}), closed]).toEqual([false, true, false, ['wheel dropped']])
})
