/** App and service on one address. */
import type { AddressInfo } from 'node:net'
import { serve } from '@hono/node-server'
import type { Letter } from './http/route.ts'
import { servePage } from './page.ts'
import { seedConfig } from './records/config.ts'
import { createService } from './service.ts'
import { openSeal } from './store/seal.ts'
import { openStore } from './store/store.ts'

export interface ServerOptions {
  /** The folder of the built app. */
  page: string
  /** A PostgreSQL server, or else the folder of the embedded database; without either the data is gone at the end. */
  database?: { server?: string; folder?: string }
  /** 0 takes any that is free. */
  port: number
  host?: string
  /** Where people open the page; the address of this server when it is not given. */
  publicAddress?: string
  send(letter: Letter): Promise<void>
}

export async function startServer(options: ServerOptions): Promise<{ address: string; close(): Promise<void> }> {
  const { page, port, host, send } = options
  const store = await openStore(options.database)
  await seedConfig(store)
  const tools = { store, seal: await openSeal(store), send, page: options.publicAddress ?? '', now: Date.now }
  const service = createService(tools)
  const app = servePage(page)
  service.notFound(c => app.fetch(c.req.raw, c.env))

  const server = serve({ fetch: service.fetch, port, hostname: host })
  await new Promise<void>((resolve, reject) => {
    server.once('listening', resolve)
    server.once('error', reject)
  })
  const address = `http://localhost:${(server.address() as AddressInfo).port}`
  tools.page ||= address
  return {
    address,
    async close() {
      await new Promise(resolve => server.close(resolve))
      await store.close()
    },
  }
}
