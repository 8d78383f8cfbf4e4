import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { type HttpBindings, serve } from '@hono/node-server'

/** What answers requests: a Hono app, or one around it. */
export interface App {
  fetch(request: Request, env: HttpBindings): Response | Promise<Response>
}

/** Callers at a time, behind a proxy all of them together; each may hold a body that is half sent. */
const CONNECTIONS = 4000
/** A large upload on a slow line takes its time; what takes longer is nobody who waits for an answer. */
const SENDING = 150_000

/** How long a busy process needs to read what has arrived. */
const ARRIVED = 300

/** Listens on the port, or on the next one that is free, unless it has to be this one. */
export async function listen(app: App, port: number, host?: string, fixed = false): Promise<Server> {
  for (let next = port; ; next++) {
    const server = serve({
      fetch: (request, env) => app.fetch(request, env as HttpBindings),
      port: next,
      hostname: host,
      serverOptions: { requestTimeout: SENDING, headersTimeout: 20_000 },
    }) as Server
    server.maxConnections = CONNECTIONS
    const fault = await new Promise<NodeJS.ErrnoException | undefined>(settled => {
      server.once('listening', () => settled(undefined))
      server.once('error', settled)
    })
    if (!fault) return server
    if (fault.code !== 'EADDRINUSE' || fixed || next > port + 20) throw fault
  }
}

export function addressOf(server: Server): string {
  return `http://localhost:${(server.address() as AddressInfo).port}`
}

/** Takes no new calls and lets those that run end; after `patience` milliseconds it hangs up. */
export async function hangUp(server: Server, patience: number): Promise<void> {
  // calls that have arrived and are not read yet would be cut off
  await wait(ARRIVED)
  const closed = new Promise(done => server.close(done))
  // connections that browsers keep for later
  const resting = setInterval(() => server.closeIdleConnections(), 50)
  await Promise.race([closed, wait(patience, undefined, { ref: false })])
  clearInterval(resting)
  server.closeAllConnections()
  await closed
  // what had to break off notices it now
  await wait(0)
}
