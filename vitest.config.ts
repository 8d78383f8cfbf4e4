import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'

/** Style sheets are empty in tests, but for the one that goes with a text. */
const css = { include: /\/reading\.css/ }

const unit = {
  css,
  // some start a database, and the machine may be busy
  testTimeout: 90_000,
}
/** Sets the time zone, which only a process of its own can. */
const IN_ZONES = 'src/home/today/live_pillars.test.ts'

export default defineConfig({
  test: {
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
