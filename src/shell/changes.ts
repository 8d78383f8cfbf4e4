/** What follows a change of the configuration or of the signed-in user. */
import { guard } from '../base/guard.ts'
import { asRecord } from '../base/storage.ts'
import { QC } from '../cloud/client.ts'
import { capPlugin } from './bridge.ts'
import { perUser } from './ports.ts'

/** Whether the screen may turn, as last told to the shell. */
let sent: boolean | undefined

/** Tells the native shell whether the screen may turn with the phone. */
export function qwShellApply(): void {
  guard('screen rotation', () => {
    const plugin = capPlugin('QwShell')
    if (!plugin?.setRotate) return
    const on = asRecord(asRecord(QC.siteCfg()).shell).rotate === true
    if (on === sent) return
    sent = on
    return plugin.setRotate({ on })
  })
}

/** Reads anew what every user has their own of. Called after somebody else has signed in, before screens are redrawn. */
export function qwNsChanged(): void {
  guard('records order', perUser.reloadRecSort)
  guard('case number', perUser.resetCaseSeqHint)
  guard('open notes', perUser.qnUserChanged)
  guard('note fields', perUser.qnPrefsSync)
}
