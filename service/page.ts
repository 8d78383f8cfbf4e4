/** The built app, served beside the service; its root element tells it that the service is where it came from. */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { etag } from 'hono/etag'
import { notFound, refusalAnswer } from './http/refusal.ts'

export function servePage(folder: string): Hono {
  const app = new Hono()
  app.use(etag(), compress())
  for (const path of ['/', '/index.html']) {
    app.get(path, async c => {
      const page = await readFile(join(folder, 'index.html'), 'utf8')
      c.header('Cache-Control', 'no-cache')
      return c.html(page.replace(/<html\b/, '<html data-cloud="/"'))
    })
  }
  app.use(
    serveStatic({
      root: folder,
      onFound: (path, c) => {
        // built files carry a hash in their names
        const lasting = /[\\/]assets[\\/]/.test(path)
        c.header('Cache-Control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache')
      },
    }),
  )
  app.notFound(() => refusalAnswer(notFound()))
  return app
}
