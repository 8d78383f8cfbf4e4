/*
 * Pins the exact markup that an answer's text becomes, and cuts one answer at every length to see
 * that no half-written mark shows.
 */
import { expect, test } from 'vitest'
import { asYet, qwAiMd } from './markdown.ts'

test.each([
  ['今年是**丙午**年', '<p>今年是<b>丙午</b>年</p>'],
  ['- 一\n* 二\r\n· **三**\n\n四', '<ul><li>一</li><li>二</li><li><b>三</b></li></ul><p>四</p>'],
  ['1. 甲\n3、乙\n7) 丙\n- 丁', '<ol><li>甲</li><li>乙</li><li>丙</li></ol><ul><li>丁</li></ul>'],
  ['2026.3 换季', '<ol><li>3 换季</li></ol>'],
  ['-不是条目\n** 不\n# 题', '<p>-不是条目</p><p>** 不</p><p># 题</p>'],
  ['<img src=x onerror=alert(1)> **<b>**', '<p>&lt;img src=x onerror=alert(1)&gt; <b>&lt;b&gt;</b></p>'],
  ['[x](javascript:alert(1)) `c`', '<p>[x](javascript:alert(1)) `c`</p>'],
])('%s', (text, markup) => {
  expect(qwAiMd(text).join('')).toBe(markup)
})

test('marks that have only begun are not shown while an answer is written', () => {
  const all = '今年是**丙午**。\n- **午火**来了\n12. 完'
  const shown = new Set<string>()
  // Every cut stands for one moment of writing; the tags are taken off so that only what the
  // reader sees is judged.
  for (let i = 0; i <= all.length; i++)
    shown.add(
      qwAiMd(asYet(all.slice(0, i)))
        .join('')
        .replace(/<[^>]*>/g, ''),
    )
  // "12" alone would stand as a paragraph until the rest of its item arrives.
  expect([...shown].filter(text => /[*-]|12/.test(text))).toEqual([])
  expect(qwAiMd(asYet('今年是**丙')).join('')).toBe('<p>今年是<b>丙</b></p>')
})
