/** The library of famous people: looked through, and opened without anything being saved. */
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'

// One page runs through the whole test, and storage is read after a chart has been opened and
// switched to solar time, so a save by one of these steps would show at that point.
test('a famous person is found, cast both ways, and never saved', async () => {
  const page = await openPage({ path: '?app=1#records', storage: { qw_site: { auth: { guestApp: true } } } })
  await started(page)
  await page.getByRole('button', { name: '名人库' }).click()
  const names = page.locator('.fm-row .nm > b')
  await expect.poll(() => names.count()).toBeGreaterThan(3)

  await page.getByRole('button', { name: '科学发明' }).click()
  await expect.poll(() => names.first().innerText()).toBe('尼古拉·哥白尼')
  const field = page.locator('#rec-search')
  for (const [query, found] of [
    ['aebt', ['阿尔伯特·爱因斯坦']],
    ['einstein', ['阿尔伯特·爱因斯坦']],
    ['1969 年', ['尼尔·阿姆斯特朗']],
    ['<b>', []],
  ] as const) {
    // Filling replaces the query before it. The whole list is compared, so one name too many fails
    // like a missing one, and '<b>' has to match nobody.
    await field.fill(query)
    await expect.poll(() => names.allInnerTexts()).toEqual(found)
  }
  await field.fill('aebt')
  await names.first().click()
  const result = page.locator('#pp-result')
  await result.getByText('流传盘：').waitFor()
  // A count does not wait. The line above has to see the chart first, or zero buttons would also
  // be true of an empty result.
  expect(await result.getByRole('button', { name: '保存' }).count()).toBe(0)
  await result.getByRole('switch', { name: '名人盘按真太阳时' }).click()
  await result.getByText('东经').waitFor()
  // Null means that the key was not written at all; even an empty list would fail here.
  expect(await page.evaluate(() => localStorage.getItem('qingwu_charts'))).toBeNull()

  // somebody born before the years of the form
  await page.goBack()
  // who comes from their own records finds everybody
  await page.getByRole('button', { name: '我的记录' }).click()
  await page.getByRole('button', { name: '名人库' }).click()
  await field.fill('哥白尼')
  await names.first().click()
  // Copernicus was born in 1473, before the 1583 that the note names.
  await result.getByText('1583 年前出生').waitFor()
  expect(pageErrors(page)).toEqual([])
})

test('traditional pages write famous people in their script, and find them by it', async () => {
  const storage = { qw_site: { auth: { guestApp: true } } }
  const page = await openPage({ path: '?app=1#records', lang: 'tw', storage })
  await started(page)
  await page.getByRole('button', { name: '名人庫' }).click()
  await page.locator('#rec-search').fill('愛因斯坦')
  await expect.poll(() => page.locator('.fm-row').allInnerTexts()).toHaveLength(1)
  // The s flag lets the dots run across line breaks, which innerText puts between the parts of a
  // row.
  expect(await page.locator('#fm-rows').innerText()).toMatch(/科學家發明家.*阿爾伯特·愛因斯坦.*相對論/s)
})
