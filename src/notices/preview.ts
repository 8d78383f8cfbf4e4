/** A pass in the address (`?pv=`) lets a guest see what is not published yet. */
import { local } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { QW_APP } from '../shell/mode.ts'
import { appToast } from '../shell/toast.ts'
import { without } from './address.ts'

export async function checkPass(): Promise<void> {
  const [, given = ''] = /[?&]pv=([^&#]+)/.exec(window.location.search) ?? []
  if (!given || !QC.base) return
  const drop = () => history.replaceState(history.state, '', without('pv'))
  try {
    const { ok, exp } = await QC.previewCheck(decodeURIComponent(given))
    if (!ok) {
      drop()
      appToast(qnT('预览链接无效或已过期', 'This preview link is invalid or has expired'))
      return
    }
    local.writeJson('qw_pv', { exp })
    // the page starts anew with what the pass shows
    if (QW_APP) drop()
    else window.location.replace(without('pv'))
  } catch {
    drop()
  }
}
