/** Tells people whose phone has an old web view, once for each version of the app, that things may look odd. */
import { local } from '../../base/storage.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { APP_VERSION } from '../../shell/mode.ts'
import { appPlatform, chromeVersion, oldEngine } from './engine_info.ts'
import { screenFree } from './updates.ts'

const TOLD = 'qw_oldwv_tip'

/** Shows the warning where it is due, or always with `force`; whether it did. */
export async function qwOldEngineCheck(force = false): Promise<boolean> {
  const due = appPlatform() !== 'web' && oldEngine() && local.read(TOLD) !== APP_VERSION
  if (!due && !force) return false
  local.write(TOLD, APP_VERSION)
  await screenFree(119)
  const chrome = chromeVersion()
  void appDialog({
    type: 'warn',
    title: qnT('显示兼容提示', 'About display compatibility'),
    message: qnT(
      `检测到手机的系统网页组件较旧${chrome ? `（Chrome ${chrome}）` : ''}，青梧道已做兼容；如仍有显示问题，可在应用市场更新「华为 WebView」或「Android System WebView」`,
      `Your phone's system WebView is out of date${chrome ? ` (Chrome ${chrome})` : ''}. QingWu Dao has been adapted for it; if anything still looks wrong, update "HUAWEI WebView" or "Android System WebView" in your app store.`,
    ),
    buttons: [{ label: qnT('知道了', 'Got it'), value: true, primary: true }],
  })
  return true
}
