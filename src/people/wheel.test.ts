/** English words are long: those on the wheel of a match find room beside each other. */
import { expect, test } from 'vitest'
import { BRANCHES, STEMS } from '../calendar/ganzhi.ts'
import { analyze } from '../engine/match/match.ts'
import { wheel } from './wheel.ts'

/** Charts by a fixed series of numbers. */
function charts(count: number): string[][] {
  let seed = 7
  const next = () => (seed = (seed * 48271) % 2147483647) % 60
  return Array.from({ length: count }, () =>
    Array.from({ length: 4 }, next).map(n => STEMS[n % 10]! + BRANCHES[n % 12]!),
  )
}

/** Words on a wheel whose middles are too close for both to be read. */
function crowded(a: string[], b: string[]): string[] {
  const { people, pairs } = analyze([a, b].map((gz, i) => ({ key: 'AB'[i]!, name: '', gender: i, hu: false, gz })))
  const relations = [...pairs[0]!.combos, ...pairs[0]!.zhi]
  const markup = String(wheel(people, relations, '', { en: true, pos: String }))
  const words = Array.from(markup.matchAll(/<em class="w[^"]*" style="left:([\d.]+)%;top:([\d.]+)%">(.*?)<\/em>/g)).map(
    ([, left, top, text]) => {
      const rows = text!.split('<br>')
      return {
        text,
        x: +left! * 3.5,
        y: +top! * 3.22,
        w: Math.max(...rows.map(row => row.length)) * 6,
        h: rows.length * 13,
      }
    },
  )
  return words.flatMap((p, i) =>
    words
      .slice(i + 1)
      .filter(q => Math.abs(p.x - q.x) < (p.w + q.w) / 2 && Math.abs(p.y - q.y) < (p.h + q.h) / 2)
      .map(q => `${p.text} / ${q.text}`),
  )
}

test('English words on the wheel cover each other at most once in forty matches', () => {
  const all = charts(400)
  const found = all.slice(1).flatMap((chart, i) => crowded(all[i]!, chart))
  expect(found.length, found.join('; ')).toBeLessThanOrEqual(10)
})
