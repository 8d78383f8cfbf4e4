import { expect, test } from 'vitest'
import { sql } from '../store/sql.ts'
import { testService } from '../testing.ts'
import { CONTENT } from './texts.ts'

test('everything is told in both languages, and no two have one id', () => {
  const { read, word } = CONTENT
  const lacks = [...read, ...word].filter(item => {
    const { text, text_en, gloss, gloss_en, source_en, era } = item
    const { term, term_en, pinyin, brief, brief_en, detail, detail_en } = item
    const told = text
      ? [text_en, gloss, gloss_en, source_en, era]
      : [term, term_en, pinyin, brief, brief_en, detail, detail_en]
    return !told.every(Boolean) || !item.tags.every(Boolean)
  })
  expect(lacks).toEqual([])
  expect(new Set([...read, ...word].map(({ id }) => id)).size).toBe(read.length + word.length)
  expect(word.every(({ id }) => id.startsWith('w-')) && !read.some(({ id }) => id.startsWith('w-'))).toBe(true)
})

test('they take turns by the day, and places go on past both ends', async () => {
  const { call, store } = await testService()
  const get = async (path: string) => (await call(`GET /content/${path}`)).body
  const today = await get('today?k=read&d=2026-12-23')
  const tomorrow = await get('today?k=read&d=2026-12-24')
  expect(await get(`at?k=read&pos=${today.pos + 1}`)).toEqual(tomorrow)
  expect(await get(`item?k=read&id=${today.item.id}`)).toEqual(today)
  expect((await get('at?k=word&pos=-1')).pos).toBe(CONTENT.word.length - 1)
  expect((await get(`at?k=word&pos=${CONTENT.word.length}`)).pos).toBe(0)
  expect((await call('GET /content/at?k=word&pos=x')).status).toBe(400)
  expect((await call('GET /content/item?k=read&id=r-none')).body.error).toBe('not_found')

  await store.all(sql`update app_config set pub = '{"live":{"modules":[{"id":"word","off":true}]}}' where key = 'home'`)
  expect(await call('GET /content/today?k=word&d=2026-12-23')).toMatchObject({ status: 404, body: { error: 'off' } })
  expect((await call('GET /content/today?k=read&d=2026-12-23')).status).toBe(200)
})
