/**
 * From the choice of a pillar to the list of births that have it, 1801 to 2099, on a phone four times slower than this
 * machine. Each time other years are searched, as the first time in an app that was just opened.
 */
import { openPage, started } from '../../e2e/browser.ts'
import { tap } from '../../e2e/user.ts'
import { gzMonths } from '../../src/engine/cycle.ts'
import type { Result } from '../bench.ts'

const YEARS = ['甲子', '乙丑', '丙寅', '丁卯', '戊辰', '己巳', '庚午', '辛未', '壬申'] as const

export async function bench(): Promise<Result[]> {
  const page = await openPage({ path: '?app=1', slow: 4, storage: { qw_site: { auth: { guestApp: true } } } })
  await started(page)
  await tap(page, 'openPaiPan')
  await page.locator('[data-seg=cal] [data-v=ganzhi]').click()
  const times: number[] = []
  for (const year of YEARS) {
    const month = gzMonths(year.charAt(0) as '甲')[5]!
    times.push(
      await page.evaluate(
        ([y, m]) => {
          const choose = (id: string, value?: string) => {
            const list = document.getElementById(id) as HTMLSelectElement
            list.value = value ?? list.options[9]!.value
            list.dispatchEvent(new Event('change', { bubbles: true }))
          }
          choose('gz-d', '')
          choose('gz-y', y)
          choose('gz-m', m)
          const start = performance.now()
          choose('gz-d')
          const found = document.querySelectorAll('#gz-result .gz-time').length
          document.body.getBoundingClientRect()
          if (!found) throw new Error(`no births for ${y} ${m}`)
          return performance.now() - start
        },
        [year, month] as const,
      ),
    )
  }
  times.sort((a, b) => a - b)
  await page.close()
  return [
    ['reverse_lookup', times[times.length >> 1]!, 'ms'],
    ['reverse_lookup_slowest', times[times.length - 1]!, 'ms'],
  ]
}
