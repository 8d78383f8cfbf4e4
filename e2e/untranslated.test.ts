/**
 * Nothing is still Chinese on an English page, or still simplified on a traditional one. This goes through every screen
 * and uses what can be tapped there, so that dialogs and sheets are seen too. Texts of a person (`qw-raw`),
 * pillars, and what is Chinese on purpose (`lang="zh-Hans"`) are passed over.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { isChinese } from '../src/i18n/s2t.ts'
import { toTraditionalPage } from '../src/i18n/tw/index.ts'
import { openPage, started } from './browser.ts'
import { people } from './people.ts'
import { tap } from './user.ts'

type Lang = 'en' | 'tw'

interface Found {
  text: string
  /** The nearest element with an id. */
  where: string
}

const BIRTH = { gender: 1, cal: 'solar', y: 1990, m: 5, d: 12, h: 8, mi: 30, createdAt: 1, updatedAt: 1, rev: 1 }

/** Saved charts of every kind: each has texts of its own. */
const CHARTS = [
  { ...BIRTH, id: 'c1', name: 'A', prov: '北京', place: '北京|116.4|8|0|Asia/Shanghai', dst: true },
  { ...BIRTH, id: 'c2', name: 'B', prov: '未知地', place: '', hu: true, h: 12, mi: 0 },
  { ...BIRTH, id: 'c3', name: 'C', gender: 0, prov: '澳大利亚', place: '悉尼|151.2|10|1|Australia/Sydney' },
  { ...BIRTH, id: 'c4', name: 'D', cal: 'ganzhi', gan: ['庚', '辛', '丙', '壬'], zhi: ['午', '巳', '子', '辰'] },
]

/** Three people that have most relations between them. */
const MATCH = {
  id: 'h1',
  createdAt: 1,
  rev: 1,
  people: ['甲申 丙寅 甲午 庚戌', '己子 辛巳 己丑 辛酉', '庚辰 壬申 庚未 乙亥'].map((pillars, i) => ({
    rid: `c${i + 1}`,
    name: 'ABC'.charAt(i),
    gender: i % 2,
    gz: pillars.split(' '),
  })),
}

/** Ways to what no tap on a fresh page shows. */
const VISITS: [name: string, visit: (page: Page) => Promise<unknown>][] = [
  ...CHARTS.map(({ id }): (typeof VISITS)[0] => [`chart ${id}`, page => tap(page, 'openRecent', { id })]),
  [
    'match',
    async page => {
      await tap(page, 'openHePanRecs')
      await page.click('.cmb-t')
      await page.waitForSelector('#screen-hepan-result.active')
    },
  ],
  ['report on a match', page => tap(page, 'hpReport').then(() => page.waitForSelector('#screen-hepan-report.active'))],
  ['saved matches', page => tap(page, 'openHePanRecs').then(() => page.waitForSelector('.cmb'))],
]

/** What only somebody signed in sees. */
const OWN: typeof VISITS = [
  ['screen-me', page => tap(page, 'showScreen', { screen: 'screen-me' })],
  ['account', page => tap(page, 'openAccount').then(() => page.waitForSelector('[data-tap=qcEditNickname]'))],
  [
    'my reports',
    async page => {
      await tap(page, 'openRecent', { id: 'c1' })
      await page.click('#screen-paipan-result [data-tap=openBaojie]')
      await page.waitForSelector('#bj-body .bj-close-sec')
      await tap(page, 'qwMyReports')
      await page.waitForSelector('.mr-row')
    },
  ],
]

/** Taps that lead away from the page or only to another screen. */
const PASSED = ['setLang', 'qwMeExitApp', 'showScreen', 'goBack', 'tab', 'tabHome', 'qcLogout']

/** Stems, branches and elements stay Chinese in every language. */
const PILLARS = /[甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉戌亥木火土金水]/g

/** An English name with its Chinese one: Tian Yi Noble · 天乙贵人. */
const BOTH_NAMES = /^[^\u4e00-\u9fff]*· [\u4e00-\u9fff]+$/

/** The texts and labels on the page as it stands that are not in its language. */
async function untranslated(page: Page, lang: Lang): Promise<Found[]> {
  const chinese = await page.evaluate(
    kept => {
      const found: Found[] = []
      const add = (text: string | null, el: Element | null) => {
        if (text && /[\u4e00-\u9fff]/.test(text) && el && !el.closest(kept)) {
          found.push({ text: text.trim(), where: el.closest('[id]')?.id ?? '' })
        }
      }
      const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
      while (texts.nextNode()) add(texts.currentNode.nodeValue, texts.currentNode.parentElement)
      for (const name of ['aria-label', 'title', 'placeholder']) {
        for (const el of document.querySelectorAll(`[${name}]`)) {
          // a label may repeat a person's text
          const theirs = el.querySelector('.qw-raw')?.textContent ?? ''
          add(el.getAttribute(name)!.replace(theirs, ''), el)
        }
      }
      add(document.title, document.documentElement)
      // one text goes over much faster than many
      return JSON.stringify(found)
    },
    `script, style, textarea, .qw-raw${lang === 'en' ? ', [data-lg], [lang="zh-Hans"]' : ''}`,
  )
  return (JSON.parse(chinese) as Found[]).filter(({ text }) =>
    lang === 'en' ? isChinese(text.replace(PILLARS, '')) && !BOTH_NAMES.test(text) : toTraditionalPage(text) !== text,
  )
}

/** The names of the actions on the screen that is shown. */
function actionsOf(page: Page): Promise<string[]> {
  return page.$$eval('.screen.active [data-tap]', all => {
    const shown = all.filter(el => (el as HTMLElement).offsetParent)
    return [...new Set(shown.map(el => el.getAttribute('data-tap') ?? ''))]
  })
}

const GUEST = { qw_site: { auth: { guestApp: true } }, qingwu_charts: CHARTS, qingwu_hepan: [MATCH] }

/** `used`: what was used already, by place and action, and is passed over. */
async function check(lang: Lang, path: string, used: Set<string>, signedIn = false): Promise<string[]> {
  const lines = new Set<string>()
  const [me] = signedIn ? await people(1) : []
  const own = me && { qc_auth: me, qc_sync_optout: '1', [`qingwu_charts@${me.user.id}`]: CHARTS }
  const page = await openPage({ lang, path, storage: own ?? GUEST, service: signedIn })
  page.context().on('page', other => other.close())
  await started(page)

  const look = async () => {
    const news = async () =>
      (await untranslated(page, lang))
        .map(({ text, where }) => `${lang}  #${where}  ${text}`)
        .filter(line => !lines.has(line))
    await page.waitForTimeout(60)
    let found = await news()
    // names of places are there as soon as their table is, which may still be on its way
    for (const until = Date.now() + 5000; found.length && Date.now() < until; ) {
      await page.waitForTimeout(100)
      found = await news()
    }
    for (const line of found) lines.add(line)
  }
  const useAll = async (part: string) => {
    const screen = (await page.getAttribute('.screen.active', 'id')) ?? ''
    for (const name of await actionsOf(page)) {
      if (PASSED.includes(name) || used.has(`${part} ${name}`)) continue
      used.add(`${part} ${name}`)
      // the last of a kind: the first tab is open already
      await page.$$eval(`.screen.active [data-tap="${name}"]`, all => (all[all.length - 1] as HTMLElement)?.click())
      // it waits for further taps
      if (name === 'qwAboutTap') await page.waitForSelector('#app-dialog.show .credits')
      await look()
      for (let i = 0; i < 2; i++) await page.keyboard.press('Escape')
      await tap(page, 'showScreen', { screen })
    }
  }

  await look()
  for (const [name, visit] of signedIn ? OWN : VISITS) {
    try {
      await visit(page)
      await look()
      await useAll(name)
    } catch (error) {
      lines.add(`${lang}  ${name} cannot be reached: ${error}`)
    }
  }
  if (signedIn) return [...lines]
  for (const screen of await page.$$eval('section.screen[id^="screen-"]', all => all.map(el => el.id))) {
    await tap(page, 'showScreen', { screen })
    await look()
    await useAll(screen)
  }
  return [...lines]
}

const used = { en: new Set<string>(), tw: new Set<string>() }

test.concurrent('an English page is English', async () => {
  expect(await check('en', '?app=1', used.en)).toEqual([])
})

test.concurrent('a traditional page is traditional', async () => {
  expect(await check('tw', '?app=1', used.tw)).toEqual([])
})

test('so is an English page on the web, where it has more than the app', async () => {
  expect(await check('en', '', used.en)).toEqual([])
})

test.concurrent.each(['en', 'tw'] as const)('so is the account of somebody signed in (%s)', async lang => {
  expect(await check(lang, '?app=1', used[lang], true)).toEqual([])
})
