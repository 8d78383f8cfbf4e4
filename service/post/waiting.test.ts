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

test('only an address that does not exist is given up', async () => {
  const answers = {
    'full@a.cn': '552-5.2.2 The recipient is over quota',
    'also-full@a.cn': '550 5.2.2 Mailbox full',
    'gone@a.cn': '550 5.1.1 <552@a.cn>: no such user',
    // people were told that their request is on its way, and who runs the service may have misspelt where it goes
    'desk@a.cn': '550 5.1.1 no such user',
  }
  const refused = new Set<string>()
  const taken: string[] = []
  const send = async ({ to }: Letter) => {
    const answer = answers[to as keyof typeof answers]
    if (!answer || refused.has(to)) return void taken.push(to)
    refused.add(to)
    throw refusal(answer, Number.parseInt(answer, 10), 'RCPT TO')
  }
  const post = waitingPost({ sms: false, desk: 'desk@a.cn', send }, { store, cipher, now: () => time })
  for (const to of Object.keys(answers)) await post.send({ to, subject: 'Hello', text: '' })
  await expect.poll(() => refused.size).toBe(4)
  await post.close()
  time += 11 * MINUTE
  const later = waitingPost({ sms: false, desk: 'right@a.cn', send }, { store, cipher, now: () => time })
  await expect.poll(waiting).toEqual([])
  await later.close()
  expect(taken.toSorted()).toEqual(['also-full@a.cn', 'full@a.cn', 'right@a.cn'])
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
