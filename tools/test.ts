/** Runs all checks and tests side by side, also after one has failed, and ends with the counts. */
import { exec, spawn } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { relative } from 'node:path'

const RESULTS = '.cache/tests.json'
const CHECKS: [name: string, command: string][] = [
  ['types of the app', 'npx tsc -p .'],
  ['types of the service, tests and tools', 'npx tsc -p tsconfig.tools.json'],
  ['lint and format', 'npx biome check --error-on-warnings --diagnostic-level=warn'],
  ['floors', 'node tools/run.mjs tools/check_floors.ts'],
  ['contrast of the colours', 'node tools/run.mjs tools/check_contrast.ts'],
]

let passed = 0
const failed: string[] = []
/** Tests that passed only when they were tried again. */
let again: string[] = []

/** What is read of the test runner's report. */
interface Results {
  numPassedTests?: number
  numFailedTests?: number
  testResults?: {
    name: string
    assertionResults: { fullName: string; status: string; failureMessages: string[] }[]
  }[]
}

/** Its output comes in one piece, for that of the tests goes on around it. */
function check([name, command]: (typeof CHECKS)[number]): Promise<void> {
  return new Promise(done =>
    exec(command, { maxBuffer: 1 << 26 }, (error, stdout, stderr) => {
      console.log(`\n== ${name}: ${error ? 'failed' : 'passed'}\n${stdout}${stderr}`)
      if (error) failed.push(name)
      else passed++
      done()
    }),
  )
}

/** Unit and browser tests in one run: while the last long ones of one kind go on, others take the free processors. */
async function tests(): Promise<void> {
  mkdirSync('.cache', { recursive: true })
  rmSync(RESULTS, { force: true })
  const command = `npx vitest run --reporter=default --reporter=json --outputFile.json=${RESULTS}`
  const run = spawn(command, { shell: true, stdio: ['ignore', 'inherit', 'inherit'] })
  const ok = await new Promise(done => run.on('close', code => done(code === 0)))
  const results: Results = existsSync(RESULTS) ? JSON.parse(readFileSync(RESULTS, 'utf8')) : {}
  const { numPassedTests = 0, numFailedTests = 0, testResults = [] } = results
  passed += numPassedTests
  again = testResults.flatMap(({ name, assertionResults }) =>
    assertionResults
      .filter(({ status, failureMessages }) => status === 'passed' && failureMessages.length)
      .map(
        ({ fullName, failureMessages }) =>
          `${relative('.', name)}, "${fullName}"\n${failureMessages[0]!.replace(/\n +at .*(node:|node_modules).*/g, '')}`,
      ),
  )
  // a file that cannot be loaded, or an error outside of the tests, fails none of them
  const failures = ok ? 0 : Math.max(1, numFailedTests)
  for (let i = 0; i < failures; i++) failed.push('tests')
}

await Promise.all([tests(), ...CHECKS.map(check)])

const names = failed.filter((name, i) => failed.indexOf(name) === i)
if (again.length) console.log(`\npassed only at the second try; look for the cause:\n${again.join('\n')}`)
console.log(names.length ? `\nfailed: ${names.join(', ')}` : '')
console.log(`tests: ${passed} passed, ${failed.length} failed`)
process.exit(failed.length ? 1 : 0)
