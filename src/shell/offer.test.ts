// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { appOffer } from './offer.ts'

test('an offer has its time while the page can be seen, and again when somebody comes back to it', async () => {
  vi.useFakeTimers()
  const seen = vi.spyOn(document, 'visibilityState', 'get')
  const turn = (state: DocumentVisibilityState) => {
    seen.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  const answer = vi.fn()
  void appOffer('2 条记录', '放回').then(answer)
  // These 15 of the 20 seconds are lost when the page is hidden: coming back starts the full time
  // again, not the remaining 5. So 15 seconds after the return nothing has happened, and the 5
  // after that complete it.
  await vi.advanceTimersByTimeAsync(15_000)
  turn('hidden')
  await vi.advanceTimersByTimeAsync(60_000)
  turn('visible')
  await vi.advanceTimersByTimeAsync(15_000)
  expect(answer).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5000)
  expect(answer).toHaveBeenCalledWith('passed')
  vi.useRealTimers()
})
