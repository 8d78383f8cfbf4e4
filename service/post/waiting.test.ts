import { expect, test } from 'vitest'
import { openCipher } from '../store/cipher.ts'
import { sql } from '../store/sql.ts'
import { testService } from '../testing.ts'
import type { Letter } from './letters.ts'
import type { Post } from './post.ts'
import { waitingPost } from './waiting.ts'

const { store } = await testService()
const cipher = await openCipher(store)
const MINUTE = 60_000
let time = 1_000_000

/** A mail server that is there or not, and knows no address with "nobody". */
function server(there: boolean) {
  const taken: Letter[] = []
  const post: Post = {
    sms: false,
    desk: 'desk',
    async send(letter) {
      if (!there) throw new Error('connect ECONNREFUSED')
      if (letter.to.startsWith('nobody'))
        throw Object.assign(new Error('no such user'), { code: 'EENVELOPE', responseCode: 550 })
      taken.push(letter)
    },
  }
  return { taken, open: () => waitingPost(post, { store, cipher, now: () => time }) }
}
const waiting = () => store.all<{ letter: string }>(sql`select letter from letters`)

test('letters wait for a mail server, also after a restart; a code that comes too late does not', async () => {
  const letter = { subject: 'Hello', text: 'a private word' }
  const file = { name: 'a.pdf', type: 'application/pdf', bytes: new Uint8Array([1, 200, 3]) }
  const away = server(false).open()
  await away.send({ ...letter, to: 'ann@a.cn', file })
  await away.send({ ...letter, to: 'bo@a.cn', code: '123456' })
  await away.send({ ...letter, to: 'nobody@a.cn' })
  await away.close()
  expect(await waiting()).toHaveLength(3)
  expect(JSON.stringify(await waiting())).not.toContain('private')
  for (let i = 0; i < 10; i++) {
    time += 11 * MINUTE
    await server(false).open().close()
  }

  // however long it was away
  time += 15_000
  const back = server(true)
  const post = back.open()
  await expect.poll(waiting).toEqual([])
  await post.close()
  expect(back.taken).toMatchObject([{ ...letter, to: 'ann@a.cn', file: { name: 'a.pdf' } }])
  expect([...back.taken[0]!.file!.bytes]).toEqual([1, 200, 3])
})
