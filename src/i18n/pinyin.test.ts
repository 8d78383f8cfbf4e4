/*
 * Each row loads the pinyin table first; without it both functions would drop every Chinese
 * character and keep only letters and digits.
 */
import { expect, test } from 'vitest'
import { loadPinyin, pyIni, pyOf } from './pinyin.ts'

test.each([
  ['张三', 'zhangsan', 'zs'],
  ['Tom张 2', 'tomzhang2', 'tomz2'],
  ['張瑋珺', 'zhangweijun', 'zwj'],
  ['吕绿', 'lvlv', 'll'],
  ['单曾长乐', 'dancengzhangle', 'dczl'],
  ['朱镕', 'zhurong', 'zr'],
])('%s reads %s', async (text, full, initials) => {
  await loadPinyin()
  expect([pyOf(text), pyIni(text)]).toEqual([full, initials])
})
