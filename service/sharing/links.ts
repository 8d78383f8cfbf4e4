/** Short links: a code that leads to one thing of the app, and to whoever has sent it. */
import type { ShareTarget } from '../../src/cloud/wire.ts'
import { line } from '../http/fields.ts'
import { notFound, wrong } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { HOUR } from '../http/times.ts'
import { randomText } from '../store/seal.ts'
import { sql } from '../store/sql.ts'
import type { Store } from '../store/store.ts'

/** None that is mistaken for another, in print or read aloud. */
const LETTERS = '23456789ABCDEFGHJKMNPQRSTUVWXYZ'

const PARAMS: Readonly<Record<keyof ShareTarget['params'], RegExp>> = {
  c: /^[\w.-]{1,40}$/,
  jq: /^[a-z]{3,12}$/,
  ref: /^[\w-]{1,40}$/,
  y: /^(19|20)\d\d$/,
}

/** What a link may carry; in one order, so that the same thing has one link. */
function params(value: unknown, name: string): ShareTarget['params'] {
  const given = (value ?? {}) as Record<string, unknown>
  const taken = Object.entries(PARAMS).flatMap(([key, form]) => {
    const param = given[key]
    if (param === undefined) return []
    if (!form.test(String(param))) throw wrong(name, 'invalid', `${name} 不对 · ${name} is not valid`)
    return [[key, key === 'y' ? Number(param) : String(param)]]
  })
  return Object.fromEntries(taken)
}

export const links: Route[] = [
  route('POST /share/link', {
    takes: { kind: line(20), params },
    limits: [{ times: 120, per: HOUR, by: 'address' }],
    async answer({ store, body, now }) {
      const target = JSON.stringify(body.params)
      for (;;) {
        const row =
          (await store.one<{ code: string }>(
            sql`select code from short_links where kind = ${body.kind} and params = ${target}`,
          )) ??
          (await store.one<{ code: string }>(sql`
            insert into short_links (code, kind, params, made)
            values (${randomText(8, LETTERS)}, ${body.kind}, ${target}, ${now()})
            on conflict do nothing returning code`))
        // else the code belongs to another link, or somebody has made this one just now
        if (row) return { url: `/s/${row.code}` }
      }
    },
  }),

  route('GET /share/resolve/:code', {
    async answer({ store, param }) {
      const target = await linkTarget(store, param('code'))
      if (!target) throw notFound()
      return { ok: true, ...target }
    },
  }),

  // Taken and thrown away until somebody reads them, like all usage events.
  route('POST /share/log', { answer: async () => {} }),
]

export async function linkTarget(store: Store, code: string): Promise<ShareTarget | undefined> {
  const row = await store.one<{ kind: string; params: string }>(
    sql`select kind, params from short_links where code = ${code.toUpperCase()}`,
  )
  return row && { kind: row.kind, params: JSON.parse(row.params) }
}
