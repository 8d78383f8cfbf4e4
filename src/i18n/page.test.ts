// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'

/** The page in a language, under a brand that can be changed. */
async function page(lang: 'zh' | 'tw' | 'en', markup: string, brand: Record<string, string> = {}) {
  localStorage.setItem('qingwu_lang', lang)
  document.body.innerHTML = markup
  const { site } = await import('./ports.ts')
  site.provide({ siteCfg: () => ({ brand }) })
  // The texts are loaded before the boot, so that its first walk over the markup can already
  // translate.
  await (await import('./text.ts')).loadTexts(() => {})
  const { i18nBoot, qwBrandApply } = await import('./page.ts')
  i18nBoot()
  qwBrandApply()
  // The same object that siteCfg hands out: a test can change it and apply the brand again.
  return { brand, qwBrandApply }
}

/**
 * Mutation observers report in microtasks, so by the time a timer fires the added nodes have been
 * walked.
 */
const settled = () => new Promise(done => setTimeout(done))
const text = () => document.body.textContent

beforeEach(() => {
  // A new body leaves the observer of the test before watching the old, detached one.
  vi.resetModules()
  document.documentElement.innerHTML = '<body></body>'
})

test('a Chinese page without a brand of its own stays as it is', async () => {
  await page('zh', '<p title="青梧道">青梧道</p>')
  expect(document.title).toBe('青梧道 · 借五行，识本心')
  expect(document.body.innerHTML).toBe('<p title="青梧道">青梧道</p>')
  // or every text that comes to the page would be looked through
  expect((await import('./brand.ts')).QW_BN_MAP).toEqual([])
})

test('an English page: texts, labels, and what is added later', async () => {
  await page('en', '<h1> 首页 </h1><input placeholder="出生地"><button aria-label="上个月"></button>')
  expect(document.querySelector('h1')!.textContent).toBe(' Home ')
  expect(document.querySelector('input')!.placeholder).toBe('Birthplace')
  expect(document.querySelector('button')!.getAttribute('aria-label')).toBe('Previous month')
  // One added node and one changed text, the two kinds of mutation that the observer listens for.
  document.body.insertAdjacentHTML('beforeend', '<ul><li title="神煞">共 12 条</li></ul>')
  document.querySelector('h1')!.firstChild!.nodeValue = '黄历'
  await settled()
  expect(document.querySelector('li')!.outerHTML).toBe('<li title="Stars">12 records</li>')
  expect(document.querySelector('h1')!.textContent).toBe('Almanac')
})

test('a word that may be parted stands in a box of its own; the rest of the text stays together', async () => {
  // A text is split into boxes only when it has both a space and a soft hyphen; the textarea keeps
  // its text as typed.
  await page('en', '<p>七杀</p><h2>Condo\u00adlence Guest · 吊客</h2><textarea>A\u00adB C</textarea>')
  expect(document.body.innerHTML.replace(/\u00ad/g, '|')).toBe(
    '<p>Seven <span class="word">Kill|ings</span></p>' +
      '<h2><span class="word">Condo|lence</span> Guest · 吊客</h2><textarea>A|B C</textarea>',
  )
})

test.each(['en', 'tw'] as const)('texts of a person stay as they are: %s', async lang => {
  const person = '<b class="qw-raw" title="首页与发现">首页与发现</b><textarea>首页</textarea>'
  // The brand name is itself one of the texts, so neither translating nor branding may touch them,
  // at first or when added later.
  await page(lang, person, { name: '首页' })
  document.body.insertAdjacentHTML('beforeend', `<div>${person}</div>`)
  await settled()
  expect(document.body.innerHTML).toBe(`${person}<div>${person}</div>`)
})

test('a label inside a raw element is translated, its code never', async () => {
  // The button's title does not repeat its own text, so it counts as the page's label and is
  // translated, while 黄历 stays as the person's.
  await page('en', '<div class="qw-raw">张三<button title="神煞">黄历</button></div><style>首页</style>')
  expect(document.body.innerHTML).toBe(
    '<div class="qw-raw">张三<button title="Stars">黄历</button></div><style>首页</style>',
  )
})

test('a label keeps the name that it repeats', async () => {
  // The label is split around 张发 and only 的记录 is converted; otherwise the name would change script
  // too.
  await page('tw', '<button title="张发的记录"><b class="qw-raw">张发</b></button>')
  expect(document.querySelector('button')!.title).toBe('张发的記錄')
})

test('a name that contains the built-in one is put in once and stays so', async () => {
  const { qwBrandApply } = await page('zh', '<p>欢迎来到青梧道</p>', { name: '青梧道馆' })
  expect(text()).toBe('欢迎来到青梧道馆')
  const p = document.querySelector('p')!
  // The edit sends an already branded text through the observer, which must not turn 青梧道馆 into
  // 青梧道馆馆.
  p.firstChild!.nodeValue = `${p.textContent}。`
  document.body.append('青梧道')
  await settled()
  qwBrandApply()
  await settled()
  expect(text()).toBe('欢迎来到青梧道馆。青梧道馆')
})

test('one brand after another, and back to the built-in one', async () => {
  const { brand, qwBrandApply } = await page('en', '<p>QingWu Dao</p><i class="qw-raw">QingWu Dao</i>', {
    nameEn: 'Oak',
  })
  expect(text()).toBe('OakQingWu Dao')
  // The new name contains the one before: Oak on the page has to become Oak Tree once, through the
  // map from the brand last applied.
  brand.nameEn = 'Oak Tree'
  qwBrandApply()
  expect(text()).toBe('Oak TreeQingWu Dao')
  brand.nameEn = ''
  qwBrandApply()
  expect(text()).toBe('QingWu DaoQingWu Dao')
})

test('a simplified name reaches the traditional page in its script, also where it is set with air', async () => {
  // The brand is replaced only as the full 青梧道, also when spaced out; 青梧 alone stays.
  await page('tw', '<p>青梧道</p><p>开始青梧</p><h3>青 梧 道 · 五 行 人 格</h3>', { name: '观云' })
  expect(text()).toBe('觀雲開始青梧觀 雲 · 五 行 人 格')
})
