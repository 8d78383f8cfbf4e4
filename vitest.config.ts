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
/** One sets the time zone, and those of the sync build the app for their devices: that needs a process of its own. */
const APART = [
  'src/home/today/live_pillars.test.ts',
  'src/sync/combos.test.ts',
  'src/sync/emptying.test.ts',
  'src/sync/histories.test.ts',
]

const UNITS = ['src', 'service', 'tools']
  .flatMap(folder => (readdirSync(folder, { recursive: true }) as string[]).map(name => `${folder}/${name}`))
  .filter(name => name.endsWith('.test.ts') && !APART.includes(name))
/** Those that have a document of their own, in which parts of the app remember things. */
const WITH_PAGE = UNITS.filter(name => readFileSync(name, 'utf8').includes('@vitest-environment'))

/** These take a minute and more: none of them is left for the end, when the other processors have nothing to do. */
const LONG = /births|untranslated|every_screen|sync|notes/

/** The long ones first, and unit tests beside them: alone at the end they would leave processors with nothing to do. */
class InOrder extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files)
    const place = ({ moduleId, project }: TestSpecification) =>
      LONG.test(moduleId.replace(/.*\//, '')) ? -1 : KINDS.indexOf(project.name)
    return sorted.toSorted((a, b) => place(a) - place(b))
  }
}
/** A process goes on with the next file only if it is of the same kind. */
const KINDS = ['unit', 'unit apart', 'unit with a page', 'browser']

export default defineConfig({
  test: {
    sequence: { sequencer: InOrder },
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
      { test: { ...unit, name: 'unit with a page', pool: 'vmThreads', include: WITH_PAGE } },
      { test: { ...unit, name: 'unit apart', include: APART } },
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
          testTimeout: 600_000,
          // the end of `npm test` names those that needed it
          retry: 1,
          hookTimeout: 60_000,
          // a message names all that was found
          chaiConfig: { truncateThreshold: 0 },
          expect: { poll: { timeout: 40_000 } },
        },
      },
    ],
  },
})
