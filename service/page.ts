/** The built app, served beside the service; its root element tells it that the service is where it came from. */
import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { etag } from 'hono/etag'
import { notFound, refusalAnswer } from './http/refusal.ts'

/** The app's own scripts run, and none that somebody has brought into a text; no foreign page shows the app inside it. */
function policyOf(page: string): string {
  const inline = [...page.matchAll(/<script>([\s\S]*?)<\/script>/g)].map(([, script]) => {
    return `'sha256-${createHash('sha256').update(script!).digest('base64')}'`
  })
  return [
    "default-src 'self'",
    `script-src 'self' ${inline.join(' ')}`,
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' data: blob: https:",
    "font-src 'self' data:",
    "connect-src 'self' data: blob: https:",
    "frame-src 'self' blob:",
    "worker-src 'self' blob:",
    "object-src 'none'",
    "base-uri 'none'",
    "frame-ancestors 'self'",
  ].join('; ')
}

export function servePage(folder: string): Hono {
  const app = new Hono()
  app.use(etag(), compress())
  for (const path of ['/', '/index.html', '/privacy.html', '/terms.html']) {
    app.get(path, async c => {
      const page = await readFile(join(folder, path === '/' ? 'index.html' : path), 'utf8')
      c.header('Cache-Control', 'no-cache')
      c.header('Content-Security-Policy', policyOf(page))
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
