/**
 * The phone's own number, which its carrier verifies through the native plugin `QwFusion`: whether there is such a thing
 * here. What was found out last holds until something else is.
 */
import { byId } from '../../base/dom.ts'
import { asRecord, local } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { capPlugin, nativePlatform, type Plugin } from '../../shell/bridge.ts'
import { QW_APP } from '../../shell/mode.ts'
import { accountScreen, bindSheet, splashView } from '../ports.ts'
import { qwSplashSt } from '../splash/splash.ts'

const LAST = 'qw_fz_last'
const GIVE_UP = 5000

const last = asRecord(local.readJson(LAST))
/** Null before the first answer on this device. */
let on = typeof last.on === 'boolean' ? last.on : null
/** The app's package name, as the plugin tells it. */
export let pkg = on !== null && typeof last.pkg === 'string' ? last.pkg : ''

let checked = false
let probing = false
let began = 0

/** The plugin, on an Android phone that has it. */
export function qwFzPlug(): Plugin | null {
  const plugin = QW_APP && nativePlatform().toLowerCase() === 'android' ? capPlugin('QwFusion') : null
  return plugin?.start ? plugin : null
}

export const qwFzOn = () => on === true && !!qwFzPlug()
/** Whether the splash offers it: also before anybody knows, when the configuration says so. */
export const qwFzShow = () => !!qwFzPlug() && (on ?? QC.authCfg().fusion === true)
/** It is known that there is none. */
export const qwFzOff = () => on === false || !qwFzPlug()

/** Asks plugin and service; once a minute while the answer is no. */
export async function qwFzProbe(force = false): Promise<void> {
  if (!qwFzPlug() || probing) return
  if (!force && checked && (on || Date.now() - began < 60_000)) return
  probing = true
  began = Date.now()
  const late = new Promise<never>((_, fail) => setTimeout(() => fail(new Error('late')), GIVE_UP))
  try {
    const found = await Promise.race([find(), late])
    // the form offers it once it is certain, the splash also before
    const offered = () => `${qwFzShow()} ${qwFzOn()}`
    const before = offered()
    on = found
    checked = true
    local.writeJson(LAST, { pkg, on, t: Date.now() })
    if (offered() !== before) repaint()
  } catch {
    began = 0
  } finally {
    probing = false
  }
}

async function find(): Promise<boolean> {
  return !!(await findPkg()) && QC.fusionStatus(pkg)
}

/** The package name; empty when the phone has no such service. */
export async function findPkg(): Promise<string> {
  const { sdk, pkg: name } = asRecord(await qwFzPlug()?.available?.())
  if (sdk && typeof name === 'string' && name) pkg = name
  return sdk ? pkg : ''
}

function repaint(): void {
  if (qwSplashSt === 'on') splashView.paint()
  const button = bindSheet.isOpen() && byId('bp-fz')
  if (button) button.hidden = !qwFzOn()
  accountScreen.changed()
}
