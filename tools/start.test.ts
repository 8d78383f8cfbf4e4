/*
 * Runs the real start script in a temporary copy of the project's folders and checks which files
 * remain in dist/assets after each upgrade. A small shell script named npx takes the place of the
 * build, and time passes by setting file times back instead of waiting. The steps build on each
 * other: each one starts from the files and ages that the one before has left, so none can be
 * moved or dropped alone.
 */
import { execFile } from 'node:child_process'
import { cp, mkdir, mkdtemp, readdir, rm, stat, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'

const run = promisify(execFile)

test('pages that were open before an upgrade go on finding their parts, for 90 days', async () => {
  const root = await mkdtemp(join(tmpdir(), 'start-'))
  onTestFinished(() => rm(root, { recursive: true }))
  for (const folder of ['tools', 'bin', 'node_modules', 'dist/assets'])
    await mkdir(join(root, folder), { recursive: true })
  // The paths to copy from are relative, so the test has to run from the root of the project.
  for (const script of ['start.sh', 'setup.sh']) await cp(`tools/${script}`, join(root, 'tools', script))
  for (const file of ['package-lock.json', 'node_modules/.package-lock.json', 'tools/run.mjs', 'dist/assets/first.js'])
    await writeFile(join(root, file), '')
  // stands for the build, which writes all parts of its version
  const build = '#!/bin/sh\nsleep 0.1\n[ "$PARTS" ] && cd dist/assets && touch $PARTS\n'
  // The mode makes it executable; without that the shell could not run it as a command.
  await writeFile(join(root, 'bin/npx'), build, { mode: 0o755 })

  const start = async (parts: string) => {
    // The folder with the false npx comes first in PATH, so it is found before the real one.
    const env = { ...process.env, PATH: join(root, 'bin') + delimiter + process.env.PATH, PARTS: parts }
    const started = await run('sh', [join(root, 'tools/start.sh')], { env }).then(
      () => true,
      () => false,
    )
    // With empty PARTS the test in the build script is false, which makes its exit code 1: that is
    // how a failing build is played.
    expect(started).toBe(parts !== '')
    return (await readdir(join(root, 'dist/assets'))).join(' ')
  }
  const pass = async (days: number) => {
    const files = (await readdir(join(root, 'dist/assets'))).map(name => `dist/assets/${name}`)
    for (const file of [...files, '.cache/built']) {
      const path = join(root, file)
      // utimes takes seconds while mtimeMs is in milliseconds. Before the first start there is no
      // .cache/built, and a missing file is passed over.
      const time = await stat(path).then(
        ({ mtimeMs }) => mtimeMs / 1000 - days * 86_400,
        () => undefined,
      )
      if (time) await utimes(path, time, time)
    }
  }

  await pass(200)
  // first.js is 200 days old by its own time and still stays, for it was in use until this start.
  expect(await start('both.js second.js')).toBe('both.js first.js second.js')
  await pass(60)
  expect(await start('both.js second.js')).toBe('both.js first.js second.js')
  await pass(100)
  // a build that fails takes nothing away
  expect(await start('')).toBe('both.js first.js second.js')
  // first.js goes, 160 days after the upgrade that replaced it; second.js was part of the version
  // before this one and stays.
  expect(await start('both.js third.js')).toBe('both.js second.js third.js')
  await pass(80)
  expect(await start('third.js')).toBe('both.js second.js third.js')
  await pass(20)
  // second.js was replaced 80 + 20 = 100 days ago and goes, while both.js was dropped only 20 days
  // ago and stays.
  expect(await start('third.js')).toBe('both.js third.js')
})
