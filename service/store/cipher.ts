/** Texts that nobody reads in the database. */
import { createCipheriv, createDecipheriv, hkdfSync, randomBytes } from 'node:crypto'
import { secret } from './seal.ts'
import type { Store } from './store.ts'

export interface Cipher {
  hide(text: string): string
  /** The text, or undefined when it was hidden with another key. */
  show(hidden: string): string | undefined
}

const METHOD = 'aes-256-gcm'
const IV = 12
const TAG = 16

/** One half of the key is made with the database; `own` is the other, which is kept elsewhere. */
export async function openCipher(store: Store, own = ''): Promise<Cipher> {
  const key = Buffer.from(hkdfSync('sha256', await secret(store, 'cipher'), own, 'texts', 32))
  return {
    hide(text) {
      const iv = randomBytes(IV)
      const cipher = createCipheriv(METHOD, key, iv)
      const hidden = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
      return Buffer.concat([iv, cipher.getAuthTag(), hidden]).toString('base64')
    },
    show(hidden) {
      const bytes = Buffer.from(hidden, 'base64')
      try {
        const cipher = createDecipheriv(METHOD, key, bytes.subarray(0, IV))
        cipher.setAuthTag(bytes.subarray(IV, IV + TAG))
        return cipher.update(bytes.subarray(IV + TAG), undefined, 'utf8') + cipher.final('utf8')
      } catch {
        return undefined
      }
    },
  }
}
