/*
 * Checks who gets a folder when several ask for it, with real sockets and, for the crash, a real
 * process that is killed. Both tests take fresh folders from `folders`, which vanish when the test
 * is over. The first lets eight starts race within this process, the second hands a folder from a
 * holder that is ending to the one waiting for it.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { type Hold, holdFolder, InUse } from './one_process.ts'

async function folders(): Promise<string[]> {
  const root = await mkdtemp(join(tmpdir(), 'hold-'))
  onTestFinished(() => rm(root, { recursive: true }))
  // The second name has 160 characters, too many for a socket beside the folder, so that round
  // uses the one in the temporary directory.
  const made = [join(root, 'database'), join(root, 'long'.repeat(40))]
  for (const folder of made) await mkdir(folder)
  return made
}

test('one of many that start together holds the folder, and the others learn where it serves', async () => {
  for (const folder of await folders()) {
    // a process that crashed has left its socket
    const crashed = spawn(process.execPath, [
      '-e',
      `require('net').createServer().listen(${JSON.stringify(`${folder}.sock`)}, () => console.log('up'))`,
    ])
    // With the long path the child may never say 'up', and waiting for it would hang the test.
    if (folder.length < 100) await once(crashed.stdout, 'data')
    // SIGKILL leaves no time to tidy up, so the socket's file stays behind.
    crashed.kill('SIGKILL')
    await once(crashed, 'exit')

    const holds: Hold[] = []
    const refused: unknown[] = []
    const starts = Array.from({ length: 8 }, () =>
      holdFolder(folder).then(
        hold => {
          holds.push(hold)
          hold.serves('http://localhost:1')
        },
        error => refused.push(error),
      ),
    )
    await Promise.all(starts)
    expect([holds.length, refused.length]).toEqual([1, 7])
    for (const error of refused) expect(error).toMatchObject({ address: 'http://localhost:1' })
    expect(refused[0]).toBeInstanceOf(InUse)
    await holds[0]!.release()
    await (await holdFolder(folder)).release()
  }
})

test('who knocks while the holder ends has the folder after it', async () => {
  const [folder] = await folders()
  const first = await holdFolder(folder!)
  first.serves('http://localhost:1')
  first.ends()
  let held = false
  const second = holdFolder(folder!).then(hold => {
    held = true
    return hold
  })
  // Time enough for the second to knock; it gets no answer, and its connection stays open until
  // `release` destroys it.
  await new Promise(done => setTimeout(done, 50))
  expect(held).toBe(false)
  await first.release()
  await (await second).release()
})
