/** Documents leave the app: as a file made on the page, and through the browser's print dialog. */
import { buffer } from 'node:stream/consumers'
import { unzlibSync } from 'fflate'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { tap } from './user.ts'

const CHART = savedChart('c1', '欧阳若兰', { gender: 0, y: 1988, m: 10, d: 23, mi: 15 })

async function chart(mode: 'file' | 'print', options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ path: '?app=1', storage: { qingwu_charts: [CHART], qw_pdf_mode: mode }, ...options })
  await started(page)
  await tap(page, 'openRecent', { id: 'c1' })
  return page
}

const guide = (page: Page) => page.locator('[data-tap="ppExportReport"]').click()

/** The texts that a PDF can be searched for, a character a glyph, and how many pages it has. */
function readPdf(file: Buffer): { chars: string; pages: number } {
  const text = file.toString('latin1')
  const maps = Array.from(text.matchAll(/\/FlateDecode \/Length (\d+) >>\nstream\n/g), match => {
    const from = match.index + match[0].length
    return Buffer.from(unzlibSync(file.subarray(from, from + Number(match[1])))).toString('latin1')
  })
  const map = maps.find(content => content.includes('beginbfchar')) ?? ''
  const chars = Array.from(map.matchAll(/^<\w{4}> <(\w{4})>$/gm), ([, code]) =>
    String.fromCharCode(Number.parseInt(code!, 16)),
  )
  return { chars: chars.join(''), pages: Number(/\/Count (\d+)/.exec(text)?.[1]) }
}

test('a phone gets the guide as a file whose text can be searched', async () => {
  const page = await chart('file')
  const [download] = await Promise.all([page.waitForEvent('download'), guide(page)])
  expect(download.suggestedFilename()).toMatch(/^青梧道五行说明书_欧阳若兰_\d{8}-\d{4}\.pdf$/)
  const { chars, pages } = readPdf(await buffer(await download.createReadStream()))
  expect(pages).toBeGreaterThan(5)
  for (const char of '欧阳若兰十二术语小释') expect(chars).toContain(char)
  await page.locator('#app-toast', { hasText: '已下载 PDF' }).waitFor()
  expect(await page.locator('#qw-pdf-stage, .printing, #app-dialog.show').count()).toBe(0)
  expect(pageErrors(page)).toEqual([])
})

test('a PDF that is given up leaves nothing behind', async () => {
  const page = await chart('file', { slow: 4 })
  const downloads: string[] = []
  page.on('download', download => downloads.push(download.suggestedFilename()))
  await guide(page)
  await page.locator('#app-dialog.show button', { hasText: '取消' }).click()
  await page.locator('#qw-pdf-stage').waitFor({ state: 'detached' })
  expect(downloads).toEqual([])
  expect(await page.locator('#app-toast.show').count()).toBe(0)
})

test('the print dialog gets the document alone, and the page comes back after it', async () => {
  const page = await chart('print', {
    dark: true,
    storage: { qingwu_charts: [{ ...CHART, prov: '', place: '' }], qw_pdf_mode: 'print' },
    before: () => {
      window.print = () => {
        const note = document.querySelector('.qwd-note')!.textContent
        document.documentElement.dataset.printed = `${document.body.className} ${document.title} ${note}`
        window.dispatchEvent(new Event('afterprint'))
      }
    },
  })
  await guide(page)
  await page.waitForFunction(() => document.documentElement.dataset.printed)
  // a chart without a birthplace follows no sun
  expect(await page.evaluate(() => document.documentElement.dataset.printed)).toMatch(
    /printing.* 青梧道五行说明书_欧阳若兰.* 缺出生地：现在按东八区钟表时间排/,
  )
  await page.emulateMedia({ media: 'print' })
  // else the margins would be as dark as the page
  expect(await page.evaluate(() => getComputedStyle(document.documentElement).colorScheme)).toBe('light')
  await page.emulateMedia({ media: 'screen' })
  await page.waitForFunction(() => !document.body.classList.contains('printing'))
  expect(await page.title()).not.toContain('欧阳若兰')
  expect(await page.locator('#pp-name-t').isVisible()).toBe(true)
})
