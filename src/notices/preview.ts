/** A pass in the address (`?pv=`) lets a guest see what is not published yet. */
import { dropParams, without } from '../base/address.ts'
import { local } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { qnT } from '../i18n/lang.ts'
import { QW_APP } from '../shell/mode.ts'
import { appToast } from '../shell/toast.ts'

export async function checkPass(): Promise<void> {
  const [, given = ''] = /[?&]pv=([^&#]+)/.exec(window.location.search) ?? []
  if (!given || !QC.base) return
  try {
    const { ok, exp } = await QC.previewCheck(decodeURIComponent(given))
    if (!ok) {
      dropParams('pv')
      appToast(qnT('预览链接无效或已过期', 'This preview link is invalid or has expired'))
      return
    }
    local.writeJson('qw_pv', { exp })
    // the page starts anew with what the pass shows
    if (QW_APP) dropParams('pv')
    else window.location.replace(without('pv'))
  } catch {
    dropParams('pv')
  }
}
