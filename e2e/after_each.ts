/** After each browser test its pages are closed: they would go on drawing, and take time from the tests that follow. */
import { afterEach } from 'vitest'
import { closePages } from './browser.ts'

afterEach(async ({ task }) => {
  // tests that run side by side would close each other's
  if (!task.concurrent) await closePages()
})
