/*
 * A mocked loader shows that a rejected load is forgotten, while a fulfilled one is kept.
 */
import { expect, test, vi } from 'vitest'
import { loadOnce } from './load_once.ts'

test('loads once, but again after a failure', async () => {
  const load = vi.fn<() => Promise<void>>().mockRejectedValueOnce(new Error('offline')).mockResolvedValue()
  const ready = loadOnce(load)
  await expect(ready()).rejects.toThrow('offline')
  // Both calls share one promise, so `load` ends at 2: one failure, one success.
  await Promise.all([ready(), ready()])
  await ready()
  expect(load).toHaveBeenCalledTimes(2)
})
