/** For tests: a service that answers as it is told, and remembers what it was asked. */
import { onTestFinished, vi } from 'vitest'
import { QC } from './client.ts'
import { writeSession } from './session.ts'
import { _normUser } from './user.ts'

export interface Asked {
  method: string
  path: string
  body: unknown
  headers: Record<string, string>
}

/** An answer: a status with a body, 'lost' for none, or something to wait for. */
type Answer = readonly [status: number, body?: unknown, headers?: Record<string, string>] | 'lost'

/** Puts the service in place for one test. `answer` gets each request in its order. */
export function service(answer: (asked: Asked, n: number) => Answer | Promise<Answer>): Asked[] {
  const log: Asked[] = []
  QC.base = 'https://cloud.example'
  vi.stubGlobal('fetch', async (url: string, options: RequestInit = {}) => {
    const { method = 'GET', body, headers } = options
    const path = decodeURIComponent(url.replace(QC.base, ''))
    const asked = { method, path, body: body && JSON.parse(String(body)), headers: headers as Record<string, string> }
    log.push(asked)
    const given = await answer(asked, log.length)
    if (given === 'lost') throw new TypeError('Failed to fetch')
    const [status, data, more] = given
    return new Response(data === undefined ? null : JSON.stringify(data), { status, headers: more })
  })
  onTestFinished(() => {
    vi.unstubAllGlobals()
    QC.base = ''
  })
  return log
}

/** A sign-in answer for a user. */
export const signedIn = (id: string, token = `token-${id}`, more: object = {}) => ({
  token,
  record: { id, email: `${id}@example.com`, lang: 'zh', ...more },
})

/** Signs somebody in without asking the service; null signs out. */
export function present(id: string | null, more: object = {}): void {
  writeSession(id ? { token: `token-${id}`, user: _normUser(signedIn(id, '', more).record) } : null)
}

/** A promise and what settles it. */
export function waiting<T>(): { promise: Promise<T>; settle: (value: T) => void } {
  let settle!: (value: T) => void
  const promise = new Promise<T>(done => {
    settle = done
  })
  return { promise, settle }
}
