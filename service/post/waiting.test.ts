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

const refusal = (text: string, responseCode: number, command: string) =>
  Object.assign(new Error(text), { code: 'EENVELOPE', responseCode, command })

/** A mail server that takes nothing while it has a fault, and knows no address with "nobody". */
function server(fault?: Error) {
  const taken: Letter[] = []
  const post: Post = {
    sms: false,
    desk: 'desk',
    async send(letter) {
      if (fault) throw fault
      if (letter.to.startsWith('nobody')) throw refusal('no such user', 550, 'RCPT TO')
      taken.push(letter)
    },
  }
  return { taken, open: () => waitingPost(post, { store, cipher, now: () => time }) }
}
const waiting = () => store.all<{ letter: string }>(sql`select letter from letters`)

test('letters wait for a mail server, also after a restart; a code that comes too late does not', async () => {
  const letter = { subject: 'Hello', text: 'a private word' }
  const file = { name: 'a.pdf', type: 'application/pdf', bytes: new Uint8Array([1, 200, 3]) }
  // whoever runs the service can put that right
  const first = server(refusal('not your address', 553, 'MAIL FROM')).open()
  await first.send({ ...letter, to: 'ann@a.cn', file })
  await first.send({ ...letter, to: 'bo@a.cn', code: '123456' })
  await first.send({ ...letter, to: 'nobody@a.cn' })
  await first.close()
  expect(await waiting()).toHaveLength(3)
  expect(JSON.stringify(await waiting())).not.toContain('private')
  for (let i = 0; i < 10; i++) {
    time += 11 * MINUTE
    await server(new Error('connect ECONNREFUSED')).open().close()
  }

  // however long it was away
  time += 15_000
  const back = server()
  const post = back.open()
  await expect.poll(waiting).toEqual([])
  await post.close()
  expect(back.taken).toMatchObject([{ ...letter, to: 'ann@a.cn', file: { name: 'a.pdf' } }])
  expect([...back.taken[0]!.file!.bytes]).toEqual([1, 200, 3])
})

test('a letter that takes long holds up no other', async () => {
  const taken: string[] = []
  let arrive = () => {}
  const slow = new Promise<void>(done => (arrive = done))
  const send = async ({ to }: Letter) => {
    if (to === 'slow@a.cn') await slow
    taken.push(to)
  }
  const post = waitingPost({ sms: false, desk: 'desk', send }, { store, cipher, now: () => time })
  for (const to of ['slow@a.cn', 'quick@a.cn']) await post.send({ to, subject: 'Hello', text: '' })
  await expect.poll(() => taken).toEqual(['quick@a.cn'])
  arrive()
  await post.close()
  expect(taken).toEqual(['quick@a.cn', 'slow@a.cn'])
})
