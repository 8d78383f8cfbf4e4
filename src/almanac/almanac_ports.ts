/** What the almanac asks of others. Until it is plugged in, nothing happens. */
import { port } from '../base/port.ts'

/** The notices of a signed-in user. */
export const notices = port({
  /** Whether they are on: they tell of solar terms too. */
  on: (): boolean => false,
})
