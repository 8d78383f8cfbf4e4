/*
 * Checks that ppSsCfgApply redraws only when the star options differ from those last used, and
 * that an invalid pillar leaves the whole chart without stars.
 */
import { expect, test, vi } from 'vitest'
import { QC } from '../cloud/client.ts'
import { ppShenSha, ppSsCfgApply, shown } from './stars_card.ts'

test('a chart is drawn again only when the star settings have changed since', () => {
  const redraw = vi.fn(() => true)
  shown.provide({ redraw })
  const site = vi.spyOn(QC, 'siteCfg').mockReturnValue(null)
  const names = () => ppShenSha(['甲子', '丙寅', '戊辰', '己未'], 1)[3]!.map(star => star.name)

  // Reading the stars records the options in use; without that, the later change would have
  // nothing to differ from.
  expect(names()).not.toContain('天官贵人')
  expect(ppSsCfgApply()).toBe(false)
  site.mockReturnValue({ shensha: { ver: '2', ext: { tianguan: true } } })
  expect(ppSsCfgApply()).toBe(true)
  expect(names()).toContain('天官贵人')
  expect(ppSsCfgApply()).toBe(false)
  expect(redraw).toHaveBeenCalledTimes(1)
})

test('pillars that are not valid have no stars', () => {
  expect(ppShenSha(['甲子', '丙丑', '戊辰', '己未'], 1)).toEqual([[], [], [], []])
})
