/** The second part of the app for who cannot wait for it. */
import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'

/** What a tap does that needs the second part: waits for it; false when it cannot be had, and then the user is told. */
export function tapWaits(load: () => Promise<unknown>): () => Promise<boolean> {
  return () =>
    load().then(
      () => true,
      () => {
        appToast(
          qnT('还没有加载完，请检查网络后再试一次', 'Not fully loaded yet. Check your connection and try again.'),
        )
        return false
      },
    )
}
