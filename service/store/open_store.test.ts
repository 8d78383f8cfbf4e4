import { type AddressInfo, createServer } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { openStore } from './open_store.ts'

/** A message of PostgreSQL's protocol: its letter, its length, what it says. */
function message(letter: string, ...says: number[]): Buffer {
  return Buffer.from([letter.charCodeAt(0), 0, 0, 0, says.length + 4, ...says])
}
const READY = message('Z', 'I'.charCodeAt(0))
const DONE = Buffer.concat([message('C', 0), READY])

test('a server that breaks off in the middle of a transaction ends that one, and not the process', async () => {
  // takes whoever comes, and each statement until a transaction has begun
  const server = createServer(socket => {
    socket.on('error', () => {})
    socket.once('data', () => {
      socket.write(Buffer.concat([message('R', 0, 0, 0, 0), READY]))
      socket.on('data', sent => (/select 1|begin/.test(`${sent}`) ? socket.write(DONE) : socket.destroy()))
    })
  })
  onTestFinished(() => void server.close())
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  const { port } = server.address() as AddressInfo
  await expect(openStore({ server: `postgres://somebody:x@127.0.0.1:${port}/one` })).rejects.toThrow(/terminated|RESET/)
})
