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
          include: ['src/**/*.test.ts', 'service/**/*.test.ts', 'tools/**/*.test.ts'],
          exclude: [IN_ZONES],
        },
      },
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
