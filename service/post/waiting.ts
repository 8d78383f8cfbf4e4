/**
 * Letters wait for a mail server that is away. Each is a row until the server has taken it, also after a restart; what
 * it says is hidden, for whoever reads it could sign in.
 */
import { setTimeout as wait } from 'node:timers/promises'
import type { Cipher } from '../store/cipher.ts'
import { newId } from '../store/seal.ts'
import { sql } from '../store/sql.ts'
import type { Store } from '../store/store.ts'
import { type Attachment, isSms, type Letter } from './letters.ts'
import type { Post } from './post.ts'

const [SECOND, MINUTE, HOUR] = [1000, 60_000, 3_600_000]
/** A code is of no use any more when it comes so late; other letters are. */
const LASTS = { code: 10 * MINUTE, other: 72 * HOUR }
/** After this a server that was away is asked again; a letter that it has refused for now waits twice as long each time. */
const PAUSE = 15 * SECOND
const LONGEST_PAUSE = 10 * MINUTE
/** Who has taken a letter sends it within this time, or another one tries. */
const SENDING = 5 * MINUTE
/** Letters under way side by side: one that takes long holds up no other. */
const AT_A_TIME = 5
const ENDING = 10 * SECOND

interface Row {
  id: string
  letter: string
  tries: number
  until: number
}

/** Why a server has not taken a letter, if it was there: at which command, and with which answer. */
interface Fault extends Error {
  code?: string
  responseCode?: number
  command?: string
}

/** `desk`: it goes to the desk, wherever that is by then. */
type Kept = Omit<Letter, 'file'> & { file?: Omit<Attachment, 'bytes'> & { bytes: string }; desk?: boolean }

export interface WaitingPost extends Post {
  /** Ends when what is being sent has left or failed. A letter that hangs is sent after the next start. */
  close(): Promise<void>
}

/** The same post; what it does not take at once is tried again. */
export function waitingPost(
  post: Post,
  { store, cipher, now }: { store: Store; cipher: Cipher; now(): number },
): WaitingPost {
  async function sendNext(): Promise<boolean> {
    const row = await store.one<Row>(sql`
      update letters set tries = tries + 1, next = ${now() + SENDING} where id = (
        select id from letters where next <= ${now()} order by next limit 1 for update skip locked)
      returning id, letter, tries, until`)
    if (!row) return false
    const done = () => store.all(sql`delete from letters where id = ${row.id}`)
    const text = cipher.show(row.letter)
    if (!text || row.until <= now()) {
      console.error(`a letter was given up after ${row.tries - 1} tries`)
      await done()
      return true
    }
    const { file, desk, ...letter } = JSON.parse(text) as Kept
    if (desk) letter.to = post.desk
    try {
      await post.send({ ...letter, ...(file && { file: { ...file, bytes: Buffer.from(file.bytes, 'base64') } }) })
      await done()
    } catch (error) {
      const { message, code = '', responseCode = 0, command } = error as Fault
      // also for a wrong password: who tries that too often is shut out
      const refused = ['EAUTH', 'EENVELOPE', 'EMESSAGE'].includes(code)
      const full = responseCode === 552 || /\b5\.2\.2\b/.test(message)
      // an address that does not exist will not exist tomorrow; a full mailbox is emptied, and the desk's address put right
      const never = responseCode >= 500 && command === 'RCPT TO' && !full && !desk
      const pause = refused ? Math.min(PAUSE * 2 ** (row.tries - 1), LONGEST_PAUSE) : PAUSE
      console.error(`letter: ${message}; ${never ? 'it is not tried again' : `next try in ${pause / SECOND} s`}`)
      if (never) await done()
      else await store.all(sql`update letters set next = ${now() + pause} where id = ${row.id}`)
      // a server that is away takes no other letter either
      return refused
    }
    return true
  }

  let closed = false
  const running = new Set<Promise<void>>()
  const sendAll = () => {
    if (running.size >= AT_A_TIME) return
    const run = (async () => {
      while (!closed && (await sendNext()));
    })()
      .catch(error => console.error('letters:', error.message))
      .finally(() => running.delete(run))
    running.add(run)
  }
  const timer = setInterval(sendAll, PAUSE).unref()
  sendAll()

  return {
    ...post,
    async send(letter) {
      // a text message is asked for by somebody who waits for it
      if (isSms(letter)) return post.send(letter)
      const { file, ...rest } = letter
      const kept: Kept = {
        ...rest,
        desk: letter.to === post.desk,
        ...(file && { file: { ...file, bytes: Buffer.from(file.bytes).toString('base64') } }),
      }
      const until = now() + (letter.code ? LASTS.code : LASTS.other)
      await store.all(
        sql`insert into letters values (${newId()}, ${cipher.hide(JSON.stringify(kept))}, 0, ${now()}, ${until})`,
      )
      sendAll()
    },
    async close() {
      closed = true
      clearInterval(timer)
      await Promise.race([Promise.all(running), wait(ENDING, undefined, { ref: false })])
    },
  }
}
