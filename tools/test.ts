/** Runs all checks and tests, also after one has failed, and ends with the counts. */
import { exec, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'

const RESULTS = '.cache/tests.json'
const CHECKS: [name: string, command: string][] = [
  ['types of the app', 'npx tsc -p .'],
  ['types of tests and tools', 'npx tsc -p tsconfig.tools.json'],
  ['lint and format', 'npx biome check --error-on-warnings --diagnostic-level=warn'],
  ['floors', 'node tools/run.mjs tools/check_floors.ts'],
  ['contrast of the colours', 'node tools/run.mjs tools/check_contrast.ts'],
  ['English texts', 'node tools/run.mjs tools/i18n_check.ts'],
]

let passed = 0
const failed: string[] = []

// each of them keeps one processor busy, so they run side by side
const checks = CHECKS.map(([name, command]) => {
  const result = new Promise<[ok: boolean, output: string]>(done =>
    exec(command, { maxBuffer: 1 << 26 }, (error, stdout, stderr) => done([!error, stdout + stderr])),
  )
  return { name, result }
})
for (const { name, result } of checks) {
  const [ok, output] = await result
  console.log(`\n== ${name}\n${output}`)
  if (ok) passed++
  else failed.push(name)
}

function run(name: string, command: string): boolean {
  console.log(`\n== ${name}`)
  const ok = spawnSync(command, { shell: true, stdio: ['ignore', 'inherit', 'inherit'] }).status === 0
  if (!ok) failed.push(name)
  return ok
}

mkdirSync('.cache', { recursive: true })
vitest('unit tests', '--project unit')
vitest('browser tests', '--project browser')

function vitest(name: string, which: string): void {
  rmSync(RESULTS, { force: true })
  const ok = run(name, `npx vitest run ${which} --reporter=default --reporter=json --outputFile.json=${RESULTS}`)
  if (!existsSync(RESULTS)) return
  const results = JSON.parse(readFileSync(RESULTS, 'utf8')) as { numPassedTests: number; numFailedTests: number }
  passed += results.numPassedTests
  if (ok || results.numFailedTests === 0) return
  failed.pop()
  for (let i = 0; i < results.numFailedTests; i++) failed.push(name)
}

const names = failed.filter((name, i) => failed.indexOf(name) === i)
console.log(names.length ? `\nfailed: ${names.join(', ')}` : '')
console.log(`tests: ${passed} passed, ${failed.length} failed`)
process.exit(failed.length ? 1 : 0)
