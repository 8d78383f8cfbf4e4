/** Whether the page is the app or a web page. */
import { asRecord, local } from '../base/storage.ts'
import { isNativeApp, nativePlatform } from './bridge.ts'

export const APP_VERSION = '1.54.0'

/** Whether the address carries `name=value` as a parameter. */
function asked(search: string, parameter: string): boolean {
  return new RegExp(`[?&]${parameter}\\b`).test(search)
}

/** Whether previews are allowed: on this machine, or while a preview link's permission lasts. */
function qwPvOk(): boolean {
  try {
    const { protocol, hostname } = window.location
    if (protocol === 'file:') return true
    if (/^(localhost|127\.\d+\.\d+\.\d+|\[::1\]|::1)$|\.localhost$/.test(hostname)) return true
    return Number(asRecord(local.readJson('qw_pv')).exp) > Date.now()
  } catch {
    return false
  }
}

function appMode(): boolean {
  const { search } = window.location
  if (asked(search, 'app=0')) return false
  return isNativeApp() || (asked(search, 'app=1') && qwPvOk())
}

function localHost(): boolean {
  if (isNativeApp()) return false
  const { protocol, hostname } = window.location
  return protocol === 'file:' || /^(localhost|127\.|0\.0\.0\.0|192\.168\.|10\.|\[?::1)/.test(hostname)
}

const page = typeof window !== 'undefined'
/** App mode: tab bar and phone manners. Wider than "runs in the native shell" (`isNativeApp`). */
export const QW_APP = page && appMode()
/** The address asked for app mode; the Me page then offers the way back. */
export const QW_APP_BY_URL = page && asked(window.location.search, 'app=1')
/** A development host. */
export const QW_LOCAL = page && localHost()

/** What the page runs in, as the cloud service tells it apart. */
export function _plat(): 'ios' | 'android' | 'appweb' | 'web' {
  if (isNativeApp()) return nativePlatform().toLowerCase() === 'ios' ? 'ios' : 'android'
  return QW_APP ? 'appweb' : 'web'
}
