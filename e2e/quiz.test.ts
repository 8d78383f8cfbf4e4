/** The quiz: from the first question to the picture, and what happens to the answers on the way. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { activeScreen } from './seen.ts'
import { present, tap } from './user.ts'

async function open(options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ path: '?app=1', ...options })
  await started(page)
  await tap(page, 'qwModGo', { mod: 'quiz' })
  await page.locator('.opt').first().waitFor()
  return page
}

const counter = (page: Page) => page.locator('#q-counter').innerText()

/** Chooses the answer for an element each time, wherever it stands. */
async function answer(page: Page, times: number, element = '水'): Promise<void> {
  for (let i = 0; i < times; i++) {
    const before = await page.locator('#q-title').textContent()
    const option = await page.evaluate(
      ([wx, question]) => {
        const kept = Object.keys(sessionStorage).filter(key => key.startsWith('qw_quiz'))
        const items = kept.flatMap(key => JSON.parse(sessionStorage.getItem(key)!).set)
        return items.find(({ q }) => q === question).opts.find((o: { e: string }) => o.e === wx).t
      },
      [element, before] as const,
    )
    // by key: a second click within a moment counts as part of the first
    await page.getByRole('button', { name: option, exact: true }).press('Enter')
    await page.waitForFunction(
      q => document.getElementById('q-title')!.textContent !== q || document.querySelector('#screen-result.active'),
      before,
    )
  }
}

test('twenty answers lead to a result and its picture; the way back leads home', async () => {
  const page = await open()
  expect(await counter(page)).toBe('第 1 / 20 问')
  await answer(page, 19)
  expect(await page.locator('#q-bar').getAttribute('style')).toContain('95%')
  await answer(page, 1, '火')
  await page.locator('#screen-result.active').waitFor()
  expect(await page.locator('#r-title').innerText()).toBe('主导 · 水（洞察者）')
  expect(await page.locator('#r-summary').innerText()).toBe('偏弱 · 木（成长者）　|　五常之德：智')
  expect(await page.locator('.wxov em').allInnerTexts()).toEqual(['19', '1', '0', '0', '0'])
  await page.getByRole('button', { name: '生成分享图' }).click()
  await expect.poll(() => page.locator('#poster-canvas').getAttribute('height')).toBe('3540')
  await page.reload()
  await started(page)
  expect(await activeScreen(page)).toBe('screen-cover')
  await tap(page, 'showScreen', { screen: 'screen-result' })
  await expect.poll(() => page.locator('#r-title').innerText()).toBe('主导 · 水（洞察者）')
  // also once another one was begun
  await tap(page, 'qwModGo', { mod: 'quiz' })
  await page.waitForSelector('#screen-quiz.active')
  await page.goBack()
  expect(await activeScreen(page)).toBe('screen-result')
  await page.goBack()
  expect(await activeScreen(page)).toBe('screen-cover')
  expect(pageErrors(page)).toEqual([])
})

test('answers survive a look elsewhere, a reload and another language, or the user is asked', async () => {
  const page = await open()
  await answer(page, 3)
  await page.getByRole('button', { name: '返回首页' }).click()
  await page.locator('#app-dialog').getByRole('button', { name: '继续作答' }).click()
  expect(await counter(page)).toBe('第 4 / 20 问')
  await page.click('[data-tab="me"]')
  await page.evaluate(() => localStorage.setItem('qingwu_lang', 'en'))
  await page.reload()
  await started(page)
  await tap(page, 'qwModGo', { mod: 'quiz' })
  await page.locator('#app-dialog').getByRole('button', { name: 'Keep Going' }).click()
  await expect.poll(() => counter(page)).toBe('Question 4 / 20')
  expect(await page.locator('#q-title').innerText()).toMatch(/[a-z]…$/)
  await page.getByRole('button', { name: 'Back to Home' }).click()
  await page.locator('#app-dialog').getByRole('button', { name: 'Back to Home' }).click()
  expect(await activeScreen(page)).toBe('screen-cover')
  await tap(page, 'qwModGo', { mod: 'quiz' })
  await expect.poll(() => counter(page)).toBe('Question 1 / 20')
  expect(pageErrors(page)).toEqual([])
})

test('who has left is asked whether to go on, and nobody else is', async () => {
  const page = await open()
  await answer(page, 3)
  const asked: boolean[] = []
  // whoever signs in was the guest
  for (const id of ['u1', 'u2', 'u1']) {
    await tap(page, 'showScreen', { screen: 'screen-cover' })
    await present(page, id)
    await tap(page, 'qwModGo', { mod: 'quiz' })
    await page.waitForSelector('#app-dialog.show, #screen-quiz.active')
    asked.push(await page.isVisible('#app-dialog'))
    if (asked.length === 1) {
      await page.locator('#app-dialog').getByRole('button', { name: '继续作答' }).click()
      await answer(page, 1)
    }
  }
  expect(asked).toEqual([true, false, true])
})

test('what somebody has answered outlives whatever they do as a guest', async () => {
  const page = await open()
  await answer(page, 3)
  const asks = page.locator('#app-dialog.show').getByText('已答 4 / 20 问')
  const openAs = async (id?: string) => {
    await tap(page, 'showScreen', { screen: 'screen-cover' })
    await present(page, id)
    await tap(page, 'qwModGo', { mod: 'quiz' })
  }
  await openAs('u1')
  await page.locator('#app-dialog').getByRole('button', { name: '继续作答' }).click()
  await answer(page, 1)
  const openAsGuest = async () => {
    await openAs()
    // until then the questions of the quiz before stand there
    await page.waitForSelector('#screen-quiz.active')
    expect(await counter(page)).toBe('第 1 / 20 问')
  }
  // only looks at the quiz, tries it, and finishes one
  for (const answers of [0, 1, 20]) {
    await openAsGuest()
    await answer(page, answers)
    await openAs('u1')
    await asks.waitFor()
    await page.keyboard.press('Escape')
  }
  // signs in on the way, and goes back to the quiz
  await openAsGuest()
  await answer(page, 1)
  await tap(page, 'showScreen', { screen: 'screen-records' })
  await present(page, 'u1')
  await page.goBack()
  await page.waitForSelector('#screen-quiz.active')
  expect(await counter(page)).toBe('第 5 / 20 问')
  expect(pageErrors(page)).toEqual([])
})

test('without the bank the built-in questions are asked', async () => {
  const page = await open({ without: /bank/ })
  expect(await page.locator('#q-title').innerText()).toBe('遇到新鲜事，你第一反应是——')
  expect(await page.locator('.opt').first().innerText()).toBe('马上动手试一试')
})

test('the picture shows the answers and is saved under its name', async () => {
  const page = await openPage({ path: '?app=1' })
  await started(page)
  const item = { q: '你会——', opts: [{ t: '好', e: '木' }] }
  await page.evaluate(quiz => sessionStorage.setItem('qw_quiz', JSON.stringify(quiz)), {
    set: Array(20).fill(item),
    answers: Array(20).fill('木'),
  })
  await tap(page, 'showScreen', { screen: 'screen-poster' })
  const drawn = () =>
    page.$eval('#poster-canvas', el => {
      const canvas = el as HTMLCanvasElement
      // the corner of wood, which has all answers
      const [r, g, b] = Array.from(canvas.getContext('2d')!.getImageData(345 * 3, (462 - 132) * 3, 1, 1).data)
      return [canvas.width, canvas.height, `rgb(${r},${g},${b})`]
    })
  await expect.poll(drawn).toEqual([2070, 3540, 'rgb(94,140,97)'])
  const [download] = await Promise.all([page.waitForEvent('download'), page.click('[data-tap="savePoster"]')])
  expect(download.suggestedFilename()).toBe('青梧道-我的五行.png')
})
