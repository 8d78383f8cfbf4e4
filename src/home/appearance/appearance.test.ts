// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'

const root = document.documentElement
const look = () => [root.dataset.theme, root.dataset.palette]

beforeEach(() => {
  localStorage.clear()
  for (const name of Object.keys(root.dataset)) delete root.dataset[name]
  document.body.innerHTML =
    '<div data-seg="theme"><button data-v="paper"></button><button data-v="auto"></button><button data-v="jieqi"></button></div><div id="home-palette-row"></div>'
  // The module keeps refused choices and the unfolded mixes in variables of its own; without a
  // reset they would leak into the next test.
  vi.resetModules()
})

/** The module as a page that starts with this storage has it. */
async function start(stored: Record<string, unknown> = {}) {
  for (const key of Object.keys(stored)) {
    const value = stored[key]
    // Strings are stored bare, as the choices are; objects such as `qw_site` as JSON.
    localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value))
  }
  // Imported only now, so that whatever is read on loading already finds this storage.
  const appearance = await import('./appearance.ts')
  appearance.startAppearance()
  return appearance
}

const shown = (selector: string) =>
  Array.from(document.querySelectorAll<HTMLElement>(selector))
    .filter(button => !button.hidden)
    .map(button => button.dataset.pal ?? button.dataset.v)

test('settings of earlier versions', async () => {
  await start({ qingwu_theme: 'qing' })
  // The old 'qing' splits into two choices, and 'metal' is taken only because no palette was
  // stored.
  expect(look()).toEqual(['paper', 'metal'])
  expect([localStorage.qingwu_theme, localStorage.qingwu_palette]).toEqual(['paper', 'metal'])
})

test('the seasonal palette of earlier versions is an appearance now', async () => {
  await start({ qingwu_palette: 'jieqi', qingwu_theme: 'dark' })
  // The migration overrides the stored 'dark'. The seasonal look has no theme attribute, as light
  // and dark follow the system.
  expect(look()).toEqual([undefined, 'jieqi'])
  expect(root.dataset.jq).toMatch(/^\d+$/)
  expect(localStorage.qingwu_palette).toBeUndefined()
})

test('what the site does not offer is neither shown nor worn', async () => {
  const palette = { list: ['wood', 'water', 'mix'], seen: ['jieqi'] }
  await start({ qw_site: { palette }, qingwu_palette: 'fire', qingwu_theme: 'jieqi' })
  // 'fire' is not in the list and gives way to the default.
  expect(look()).toEqual([undefined, 'wood'])
  expect(shown('[data-pal]')).toEqual(['wood', 'water', 'mix'])
  expect(shown('[data-seg] button')).toEqual(['paper', 'auto'])
  expect(document.querySelector('[data-seg] .on')).toHaveProperty('dataset.v', 'auto')
})

test('a choice shows even when the device does not store it', async () => {
  const { setMix, setPalette, setTheme } = await start()
  const { local } = await import('../../base/storage.ts')
  const full = vi.spyOn(local, 'write').mockReturnValue(false)
  setTheme('dark')
  setPalette('mix')
  setMix('jinxiu')
  expect([...look(), root.dataset.mix]).toEqual(['dark', 'mix', 'jinxiu'])
  // Written at the start, before storage began to refuse.
  expect(localStorage.qingwu_theme).toBe('auto')
  full.mockRestore()
  setTheme('auto')
  // The stored theme must also drop the refused 'dark', which would otherwise win; 'mix' still
  // holds from memory.
  expect(look()).toEqual([undefined, 'mix'])
})
