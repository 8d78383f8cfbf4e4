import { readdirSync, readFileSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'

/** Style sheets are empty in tests, but for the one that goes with a text. */
const css = { include: /\/reading\.css/ }

const unit = {
  css,
  // some start a database, and the machine may be busy
  testTimeout: 90_000,
}
/** Sets the time zone, which only a process of its own can. */
const IN_ZONES = 'src/home/today/live_pillars.test.ts'

const UNITS = ['src', 'service', 'tools']
  .flatMap(folder => (readdirSync(folder, { recursive: true }) as string[]).map(name => `${folder}/${name}`))
  .filter(name => name.endsWith('.test.ts') && name !== IN_ZONES)
/** Those that have a document of their own, in which parts of the app remember things. */
const WITH_PAGE = UNITS.filter(name => readFileSync(name, 'utf8').includes('@vitest-environment'))

/** These take a minute and more: none of them is left for the end, when the other processors have nothing to do. */
const LONG = /births|untranslated|every_screen|sync|axe|notes/

class LongFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files)
    const isLong = ({ moduleId }: TestSpecification) => LONG.test(moduleId.replace(/.*\//, ''))
    return [...sorted.filter(isLong), ...sorted.filter(file => !isLong(file))]
  }
}

export default defineConfig({
  test: {
    sequence: { sequencer: LongFirst },
    maxWorkers: availableParallelism(),
    projects: [
      {
        test: {
          ...unit,
          name: 'unit',
          pool: 'threads',
          // what several files read is read once
          isolate: false,
          include: UNITS.filter(name => !WITH_PAGE.includes(name)),
        },
      },
      { test: { ...unit, name: 'unit with a page', pool: 'threads', include: WITH_PAGE } },
      { test: { ...unit, name: 'unit in zones', include: [IN_ZONES] } },
      {
        test: {
          name: 'browser',
          css,
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/serve.ts',
          setupFiles: 'e2e/after_each.ts',
          // the driver and its connection to the browser serve all files of a worker
          isolate: false,
          // some visit every screen, and the machine may be busy
          testTimeout: 300_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 10_000 } },
        },
      },
    ],
  },
})
