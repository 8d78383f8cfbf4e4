/** Pictures that a configuration record names, from the folder in which whoever runs the service has put them. */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { notFound } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { sql } from '../store/sql.ts'

const TYPES: Partial<Record<string, string>> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
}

export const files: Route = route('GET /api/files/app_config/:id/:file', {
  async answer({ store, files, param }) {
    const name = param('file')
    const type = TYPES[/^[\w-]+\.([a-z]+)$/.exec(name)?.[1] ?? '']
    // what no record names is nobody's business, though it may lie beside it
    const named = await store.one(
      sql`select id from app_config where id = ${param('id')} and enabled and more::json ->> 'img' = ${name}`,
    )
    if (!files || !type || !named) throw notFound()
    const bytes = await readFile(join(files, name)).catch(() => {
      throw notFound()
    })
    return new Response(new Uint8Array(bytes), { headers: { 'Content-Type': type, 'Cache-Control': 'max-age=3600' } })
  },
})
