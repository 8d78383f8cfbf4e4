/** The second part of the app for who cannot wait for it. */
import { notLoaded } from '../shell/part.ts'

/** What a tap does that needs the second part: waits for it; false when it cannot be had, and then the user is told. */
export function tapWaits(load: () => Promise<unknown>): () => Promise<boolean> {
  return () =>
    load().then(
      () => true,
      () => {
        notLoaded()
        return false
      },
    )
}
