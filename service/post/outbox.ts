/**
 * Letters that nobody sends: files in a folder, and a page that shows them. The page has a port of its own, open to
 * this machine only, because whoever reads the letters can sign in as the people they are for.
 */
import { mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Hono } from 'hono'
import { html } from 'hono/html'
import type { Letter } from './letters.ts'

const KEPT = 100

/** A letter as it lies here: its attachment is a file of its own. */
export type KeptLetter = Omit<Letter, 'file'> & { file?: { name: string; type: string; at: string } }

export interface Outbox {
  keep(letter: Letter): Promise<void>
  /** The newest first. */
  letters(): Promise<KeptLetter[]>
  /** An attachment by its `at`. */
  attachment(at: string): Promise<Uint8Array<ArrayBuffer>>
}

export function openOutbox(folder: string): Outbox {
  let last = 0
  const names = async () =>
    (await readdir(folder).catch(() => []))
      .filter(name => /^\d+\.json$/.test(name))
      .sort()
      .reverse()
  return {
    async keep({ file, ...letter }) {
      await mkdir(folder, { recursive: true, mode: 0o700 })
      last = Math.max(Date.now(), last + 1)
      const kept: KeptLetter = letter
      if (file) {
        kept.file = { name: file.name, type: file.type, at: `${last}.attachment` }
        await writeFile(join(folder, kept.file.at), file.bytes, { mode: 0o600 })
      }
      await writeFile(join(folder, `${last}.json`), JSON.stringify(kept, null, 2), { mode: 0o600 })
      for (const old of (await names()).slice(KEPT)) {
        for (const name of [old, old.replace('.json', '.attachment')]) await rm(join(folder, name), { force: true })
      }
    },
    async letters() {
      const texts = await Promise.all((await names()).map(name => readFile(join(folder, name), 'utf8')))
      return texts.map(text => JSON.parse(text) as KeptLetter)
    },
    attachment: at => readFile(join(folder, at)),
  }
}

export function outboxPage(outbox: Outbox): Hono {
  const app = new Hono()
  app.use(async (c, next) => {
    // a foreign page that has its own name lead here must not read along
    if (!/^(localhost|127\.0\.0\.1)(:\d+)?$/.test(c.req.header('Host') ?? '')) return c.text('Not here', 403)
    return next()
  })
  app.get('/:at{\\d+\\.attachment}', async c => {
    const at = c.req.param('at')
    const file = (await outbox.letters()).find(letter => letter.file?.at === at)?.file
    if (!file) return c.notFound()
    c.header('Content-Type', file.type)
    c.header('Content-Disposition', `attachment; filename*=UTF-8''${encodeURIComponent(file.name)}`)
    return c.body(await outbox.attachment(at))
  })
  app.get('/', async c => {
    const letters = await outbox.letters()
    c.header('Cache-Control', 'no-store')
    return c.html(html`<!doctype html>
<html lang="zh-Hans">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>青梧道 · 待发信件</title>
<style>
body { margin:0 auto; max-width:680px; padding:24px 16px; background:#F6F2E9; color:#2B2620; font:15px/1.7 system-ui,sans-serif }
article { margin:0 0 16px; padding:14px 18px; background:#FFFDF8; border:1px solid #E4DCCB; border-radius:12px }
h1 { font-size:20px } h2 { margin:0; font-size:16px } .to { color:#6F6657 } pre { white-space:pre-wrap; overflow-wrap:anywhere; font:inherit; margin:8px 0 0 }
@media (prefers-color-scheme:dark) { body { background:#1B1815; color:#EDE6D8 } article { background:#26221D; border-color:#3B352C } .to { color:#B3A894 } a { color:#E0A070 } }
</style>
<h1>待发信件 · Letters not sent</h1>
<p class="to">没有设置 SMTP_URL，邮件与短信都留在这里。 · SMTP_URL is not set, so emails and text messages stay here.</p>
${letters.map(({ to, subject, text, link, file }) => {
  const [before = '', after = ''] = link ? text.split(link) : [text]
  return html`<article><h2>${subject}</h2><div class="to">${to}</div><pre>${before}${link ? html`<a href="${link}">${link}</a>` : ''}${after}</pre>${file ? html`<a href="/${file.at}">${file.name}</a>` : ''}</article>`
})}
${letters.length ? '' : html`<p>还没有信件。 · Nothing yet.</p>`}
</html>`)
  })
  return app
}
