/** Charts that the phone's own store brings back: nothing may write into the list before. */
import { ppHydrateFromNative } from '../archive/native_copy.ts'
import { guard } from '../base/guard.ts'
import { loadOnce } from '../base/load_once.ts'
import { pause } from '../base/pause.ts'

/** Settles when the chart store is complete, after 4 s at the latest: the phone may never answer. */
export const chartsReady = loadOnce(() =>
  Promise.race([Promise.resolve(guard('chart store', ppHydrateFromNative)).catch(() => {}), pause(4000)]),
)
