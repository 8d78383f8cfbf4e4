import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { type HttpBindings, serve } from '@hono/node-server'

/** What answers requests: a Hono app, or one around it. */
export interface App {
  fetch(request: Request, env: HttpBindings): Response | Promise<Response>
}

/** Listens on the port, or on the next one that is free. */
export async function listen(app: App, port: number, host?: string): Promise<Server> {
  for (let next = port; ; next++) {
    const server = serve({
      fetch: (request, env) => app.fetch(request, env as HttpBindings),
      port: next,
      hostname: host,
    }) as Server
    const fault = await new Promise<NodeJS.ErrnoException | undefined>(settled => {
      server.once('listening', () => settled(undefined))
      server.once('error', settled)
    })
    if (!fault) return server
    if (fault.code !== 'EADDRINUSE' || next > port + 20) throw fault
  }
}

export function addressOf(server: Server): string {
  return `http://localhost:${(server.address() as AddressInfo).port}`
}
