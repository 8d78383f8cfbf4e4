/**
 * An embedded database bears one process only; a second one would damage it. The first holds a socket that belongs to
 * the folder and tells whoever knocks where it serves. Sockets of a process that has crashed are taken over.
 */
import { createHash } from 'node:crypto'
import { mkdir, realpath, rm, rmdir, stat } from 'node:fs/promises'
import { connect, createServer, type Server, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

/** The folder is served already, at `address`. */
export class InUse extends Error {
  constructor(
    folder: string,
    readonly address: string,
    /** Of the program that serves it, and the number of its process. */
    readonly version = '',
    readonly pid = '',
  ) {
    super(`${folder} is in use by the service at ${address}`)
  }
}

export interface Hold {
  /** Tells whoever knocks, or has knocked already, where this process serves. */
  serves(address: string, version?: string): void
  /** Whoever knocks from now on waits for the folder: this process is about to end. */
  ends(): void
  release(): Promise<void>
}

/** Fails with `InUse` when another process holds the folder. */
export async function holdFolder(folder: string): Promise<Hold> {
  let serves: Hold['serves'] = () => {}
  const served = new Promise<string>(told => {
    serves = (address, version = '') => told(`${address} ${version} ${process.pid}`)
  })
  let ending = false
  const waiting = new Set<Socket>()
  const server = createServer(socket => {
    socket.on('error', () => {})
    waiting.add(socket)
    socket.on('close', () => waiting.delete(socket))
    void served.then(holder => ending || socket.end(holder))
  }).unref()
  const release = () =>
    new Promise<void>(done => {
      server.close(() => done())
      for (const socket of waiting) socket.destroy()
    })

  const [beside, elsewhere] = socketsOf(await realpath(folder))
  for (let path = beside; ; ) {
    const fault = await listen(server, path)
    if (!fault) return { serves, ends: () => (ending = true), release }
    if (fault.code === 'EADDRINUSE') {
      const holder = await ask(path)
      if (holder) throw new InUse(folder, ...(holder.split(' ') as [string]))
      await removeDead(path)
    } else if (path === elsewhere) throw fault
    // not every disk bears sockets
    else path = elsewhere
  }
}

/** Beside the folder, so that all who see the folder see it too; else where this machine keeps what is passing. */
function socketsOf(folder: string): [beside: string, elsewhere: string] {
  const name = createHash('sha256').update(folder).digest('hex').slice(0, 16)
  const elsewhere = join(tmpdir(), `qingwu-${name}.sock`)
  const beside = `${folder}.sock`
  // the path of a socket has 100 bytes, and what is longer gets cut
  const short = [relative(process.cwd(), beside), beside].find(path => Buffer.byteLength(path) <= 100)
  return [short ?? elsewhere, elsewhere]
}

/** Taking a name is one step, which only one process can make. */
function listen(server: Server, path: string): Promise<NodeJS.ErrnoException | undefined> {
  return new Promise(settled => {
    server.once('error', settled)
    server.listen(path, () => {
      server.off('error', settled)
      settled(undefined)
    })
  })
}

function reach(path: string): Promise<Socket | undefined> {
  return new Promise(settled => {
    const socket = connect(path, () => settled(socket))
    socket.on('error', () => settled(undefined))
  })
}

/** Where the holder serves, once it does; '' when there is none, or none any more. */
async function ask(path: string): Promise<string> {
  const socket = await reach(path)
  let told = ''
  socket?.on('data', text => (told += text))
  if (socket) await new Promise(closed => socket.on('close', closed))
  return told
}

/**
 * Takes away the socket of a process that has crashed. Only who holds the turn does so, after another look: else one that
 * found it dead could remove the socket that a third process has put there since, and two would hold the folder.
 */
async function removeDead(path: string): Promise<void> {
  const turn = `${path}.turn`
  const fault = await mkdir(turn).then(
    () => undefined,
    (error: NodeJS.ErrnoException) => error,
  )
  if (fault) {
    // a disk that takes nothing gives no turn to anybody
    if (fault.code !== 'EEXIST') throw fault
    // who had the turn may have crashed, too
    const since = await stat(turn).then(
      ({ mtimeMs }) => mtimeMs,
      () => Date.now(),
    )
    if (Date.now() - since > STUCK) await rmdir(turn).catch(unlessGone)
    await wait(20)
    return
  }
  const living = await reach(path)
  living?.destroy()
  if (!living) await rm(path, { force: true })
  await rmdir(turn).catch(unlessGone)
}

const STUCK = 10_000
const unlessGone = (error: NodeJS.ErrnoException) => {
  if (error.code !== 'ENOENT') throw error
}
