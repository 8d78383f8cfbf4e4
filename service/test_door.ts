/**
 * A door for browser tests, which only the test run opens. Behind it they read letters, change the configuration, and
 * plan that the next call of a route fails, waits, or loses its answer. All of this holds for one page only: the one
 * whose requests carry the same `X-Test-Page`, so that tests that run side by side don't meet.
 */
import { setTimeout as wait } from 'node:timers/promises'
import type { HttpBindings } from '@hono/node-server'
import { type Context, Hono } from 'hono'
import type { ConfigRecord, RecordList } from '../src/cloud/wire.ts'
import type { App } from './listen.ts'
import type { Letter } from './post/letters.ts'
import type { Post } from './post/post.ts'
import type { ServiceOptions } from './service.ts'
import { testPartners } from './test_partners.ts'

/** What happens to the next call of a route, instead of its answer or around it. */
export interface Plan {
  status?: number
  body?: unknown
  headers?: Record<string, string>
  /** Milliseconds before the call is taken up. */
  delay?: number
  /** The call is carried out, but its answer does not arrive. */
  lose?: boolean
}

export interface TestDoor {
  post: Post
  tools: Pick<ServiceOptions, 'addressOf' | 'configOf' | 'partners'>
  /** The service with the door before it. */
  before(service: App): App
}

export function testDoor(): TestDoor {
  const letters: Letter[] = []
  const plans: { page: string; at: string; plan: Plan }[] = []
  const configs = new Map<string, Record<string, unknown>>()
  const pageOf = (request: Request) => request.headers.get('X-Test-Page') ?? ''

  function planned(c: Context): Plan {
    const called = `${c.req.method} ${c.req.path}`
    const i = plans.findIndex(
      ({ page, at }) => page === pageOf(c.req.raw) && (called === at || called.startsWith(`${at}/`)),
    )
    return i < 0 ? {} : plans.splice(i, 1)[0]!.plan
  }

  return {
    post: { sms: true, desk: 'desk', send: async letter => void letters.unshift(letter) },
    tools: {
      partners: testPartners,
      // each page has an address of its own, so that they don't use up each other's limits
      addressOf: pageOf,
      configOf: (request, key) => configs.get(`${pageOf(request)} ${key}`),
    },
    before(service) {
      const app = new Hono<{ Bindings: HttpBindings }>()
      app.get('/test/letters', c => c.json(letters.filter(({ to }) => to === c.req.query('to'))))
      app.post('/test/next', async c => {
        const { at, plan } = await c.req.json()
        plans.push({ page: pageOf(c.req.raw), at, plan })
        return c.body(null, 204)
      })
      app.post('/test/config', async c => {
        const { key, pub } = await c.req.json()
        configs.set(`${pageOf(c.req.raw)} ${key}`, pub)
        return c.body(null, 204)
      })
      app.all('*', async c => {
        const { status, body = null, headers, delay, lose } = planned(c)
        if (delay) await wait(delay)
        if (status) return new Response(JSON.stringify(body), { status, headers })
        const isConfig = c.req.path === '/api/collections/app_config/records'
        // it is read below
        if (isConfig) c.req.raw.headers.delete('Accept-Encoding')
        const answer = await service.fetch(c.req.raw, c.env)
        if (lose) c.env.outgoing.destroy()
        if (!isConfig || !answer.ok) return answer
        const list = (await answer.json()) as RecordList<ConfigRecord>
        for (const item of list.items) {
          const pub = configs.get(`${pageOf(c.req.raw)} ${item.key}`)
          if (pub) Object.assign(item, { pub, enabled: true })
        }
        return c.json(list)
      })
      return app
    },
  }
}
