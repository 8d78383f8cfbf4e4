// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * Stands in for the browser's reload, so the tests can count calls while the page and its modules
 * live on.
 */
const reload = vi.fn()

/** The page in a language, where the site offers these. */
async function page(lang: string, list?: string[], def = list?.[0] ?? '') {
  // The language is stored before the import, because lang.ts reads it once into APP_LANG as it
  // loads.
  localStorage.setItem('qingwu_lang', lang)
  document.body.innerHTML = `<div id="home-lang-row">${['zh', 'tw', 'en'].map(code => `<button data-lg="${code}"></button>`).join('')}</div>`
  const { site } = await import('./ports.ts')
  site.provide({ siteCfg: () => (list ? { langs: { list, def } } : null) })
  return import('./lang_switch.ts')
}

const shown = () => {
  // The codes of the visible buttons in page order, or an empty text when the whole row is hidden.
  const row = document.getElementById('home-lang-row')!
  return row.hidden
    ? ''
    : Array.from(row.children, el => ((el as HTMLElement).hidden ? '' : el.getAttribute('data-lg'))).join('')
}

beforeEach(() => {
  // APP_LANG and the busy flag live in the modules, so each test needs freshly loaded ones.
  vi.resetModules()
  reload.mockClear()
  localStorage.clear()
  sessionStorage.clear()
  vi.spyOn(window.location, 'reload').mockImplementation(reload)
})

test.each([
  ['nothing configured', 'zh', undefined, 'zhtwen'],
  ['two languages', 'en', ['zh', 'en'], 'zhen'],
  ['one language needs no row', 'zh', ['zh'], ''],
])('languages on offer: %s', async (_, lang, list, expected) => {
  const { applyLangs } = await page(lang, list)
  applyLangs(false)
  expect(shown()).toBe(expected)
  expect(reload).not.toHaveBeenCalled()
})

test('a language that is not on offer is changed once in a session, and never while the page is in use', async () => {
  const { applyLangs } = await page('en', ['tw'])
  // A refresh returns before the session mark is set, so the next call may still reload.
  applyLangs(true)
  expect(reload).not.toHaveBeenCalled()
  applyLangs(false)
  expect(reload).toHaveBeenCalledTimes(1)
  expect(localStorage.getItem('qingwu_lang')).toBe('tw')
  // The mocked reload leaves APP_LANG at en; now the mark stops a second one, and en is shown
  // beside tw.
  applyLangs(false)
  expect(reload).toHaveBeenCalledTimes(1)
  expect(shown()).toBe('twen')
})

test('storage that keeps nothing never leads to a reload', async () => {
  const { applyLangs } = await page('en', ['tw'])
  vi.spyOn((await import('../base/storage.ts')).local, 'write').mockReturnValue(false)
  applyLangs(false)
  expect(reload).not.toHaveBeenCalled()
  expect(shown()).toBe('twen')
})

test('a change of language is stored once, and a tap on the same one does nothing', async () => {
  const { setLang } = await page('zh')
  setLang('zh')
  expect(sessionStorage.getItem('qw_lang_ret')).toBeNull()
  // This sets the busy flag, so the tap on tw is dropped and en stays stored.
  setLang('en')
  setLang('tw')
  expect(localStorage.getItem('qingwu_lang')).toBe('en')
  await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(1))
})
