/** Tells the user that the device did not store something. */
import { writeError } from '../base/storage.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { isNativeApp } from '../shell/bridge.ts'
import { appDialog } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { ppStoreFull } from './list_store.ts'

let warnedAt = 0
let saidAt = Number.NEGATIVE_INFINITY
let unasked = false

/** Runs a write of the app's own, such as what a sync has brought: when the device refuses it, nobody has lost a change. */
export function byItself<T>(write: () => T): T {
  const before = unasked
  unasked = true
  try {
    return write()
  } finally {
    unasked = before
  }
}

/** Says at most once in 10 minutes that there is no room for what the app brings up to date by itself. */
function warnOfRoom(): void {
  if (Date.now() - saidAt < 600_000) return
  saidAt = Date.now()
  appToast(
    qnT(
      '本机存储已满，云端的新内容放不下。删掉不用的记录后会自动补上',
      'Storage full: there is no room for what is new in the cloud. It follows once you delete records you no longer need',
    ),
    4200,
  )
}

/**
 * Tells the user about a failed write. What is to be done stands in a dialog, at most once in 30 s; in between, and in the
 * native app where nothing can be done, a toast says it. `full` says whether the last failure was a full storage.
 */
export function ppStoreWarn(error: unknown = writeError()): void {
  const full = ppStoreFull(error)
  ppStoreWarn.full = full
  if (unasked) {
    if (full) warnOfRoom()
    return
  }
  const again = Date.now() - warnedAt < 30_000
  if (again || (!full && isNativeApp())) {
    appToast(
      full
        ? qnT('本机存储已满，这次改动没有存进本机', 'Storage full: this change was not saved')
        : qnT(
            '这次改动没有保存，请再试一次；还不行就重新打开应用',
            'This change was not saved. Please try again, or reopen the app',
          ),
    )
    return
  }
  warnedAt = Date.now()
  if (!full) {
    window.alert(qwL3('本地存储不可用（可能是无痕模式）。', 'Local storage is unavailable (maybe private browsing).'))
    return
  }
  void appDialog({
    type: 'warn',
    title: qnT('本机存储已满', 'Storage full'),
    message: qnT(
      '本机存储已满，最近的改动没有存进本机。请清空回收站或删掉不用的记录后再试。',
      'Local storage is full; your latest changes were not saved on this device. Empty the trash or delete records you no longer need, then try again.',
    ),
  })
}
ppStoreWarn.full = undefined as boolean | undefined
