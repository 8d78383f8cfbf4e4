/**
 * An embedded database bears one process only; a second one would damage it. The first holds a socket that belongs to
 * the folder and tells whoever knocks where it serves. Sockets of a process that has crashed are taken over.
 */
import { createHash } from 'node:crypto'
import { realpath, rm } from 'node:fs/promises'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** The folder is served already, at `address`. */
export class InUse extends Error {
  constructor(
    folder: string,
    readonly address: string,
  ) {
    super(`${folder} is in use by the service at ${address}`)
  }
}

export interface Hold {
  /** Where this process serves. */
  address: string
  release(): Promise<void>
}

/** Fails with `InUse` when another process holds the folder. */
export async function holdFolder(folder: string): Promise<Hold> {
  const name = createHash('sha256')
    .update(await realpath(folder))
    .digest('hex')
    .slice(0, 16)
  const path = join(tmpdir(), `qingwu-${name}.sock`)
  const holder = await ask(path)
  if (holder !== undefined) throw new InUse(folder, holder)
  await rm(path, { force: true })

  const hold: Hold = { address: '', release: () => new Promise(done => server.close(() => done())) }
  const server = createServer(socket => socket.on('error', () => {}).end(hold.address)).unref()
  await new Promise<void>((held, failed) => server.once('error', failed).listen(path, held))
  return hold
}

function ask(path: string): Promise<string | undefined> {
  return new Promise(answer => {
    let told = ''
    const socket = connect(path)
    socket.on('data', text => (told += text))
    socket.on('end', () => answer(told))
    socket.on('error', () => answer(undefined))
  })
}
