/** Loads the second part of the app, again after a failure: a phone may be offline when the first part comes from its cache. */

import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'

/** A function that settles when the second part is there. `load` is called again only after it has failed. */
export function lateLoader(load: () => Promise<unknown>): () => Promise<void> {
  let loading: Promise<void> | undefined
  return () => {
    loading ??= load().then(
      () => {},
      error => {
        loading = undefined
        throw error
      },
    )
    return loading
  }
}

/** What a tap does that needs the second part: waits for it; false when it cannot be had, and then the user is told. */
export function tapWaits(load: () => Promise<void>): () => Promise<boolean> {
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
