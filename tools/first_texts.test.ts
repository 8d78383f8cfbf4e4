// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { firstTexts } from './first_texts.ts'

/**
 * The > in the quoted path data must not end its tag, &amp; must be decoded to match the page's
 * text, and the blanks around 首页 must survive.
 */
const MARKUP = `<!-- 首页 --><h1> 首页 </h1><b class="qw-raw">首页</b><p title="发现 &amp; 黄历">发现 &amp; 黄历</p>
  <button data-lg="zh">简体</button><svg aria-label="出生地"><path d="M0>1"/></svg><i>QingWu</i>`

test.each([
  ['en', [' Home ', '首页', '发现 & 黄历', '简体', 'Birthplace', 'QingWu Dao · Know your heart through Wu Xing', 'en']],
  ['tw', [' 首頁 ', '首页', '發現 & 黃曆', '簡體', '出生地', '青梧道 · 借五行，識本心', 'zh-Hant']],
  ['zh', [' 首页 ', '首页', '发现 & 黄历', '简体', '出生地', '青梧道 · 借五行，识本心', '']],
])('the fixed markup in %s', (lang, expected) => {
  localStorage.setItem('qingwu_lang', lang)
  // The cases share one document, so what the last one left is reset. For zh the language stays
  // empty, because the script returns before it changes anything.
  document.documentElement.lang = ''
  document.title = '青梧道 · 借五行，识本心'
  document.body.innerHTML = MARKUP
  // A script set through innerHTML would not run, so its code is taken out of the element and
  // called.
  const script = /^<script>(.*)<\/script>$/s.exec(firstTexts(MARKUP))![1]!
  new Function(script)()
  const text = (selector: string) => document.querySelector(selector)!.textContent
  const label = document.querySelector('svg')!.getAttribute('aria-label')
  expect([
    text('h1'),
    text('b'),
    text('p'),
    text('button'),
    label,
    document.title,
    document.documentElement.lang,
  ]).toEqual(expected)
  expect(document.querySelector('p')!.title).toBe(text('p'))
})
