/** The native shell around the page, as Capacitor publishes it. In a browser there is none. */
import { asRecord } from '../base/storage.ts'

/** What a plugin offers; callers test for a method before they call it. */
export type Plugin = Record<string, ((options?: unknown) => unknown) | undefined>

interface Bridge {
  isNativePlatform?(): boolean
  getPlatform?(): string
  Plugins?: unknown
  /** What the shell can do, where it says so. */
  PluginHeaders?: readonly { name?: string; methods?: readonly { name?: string }[] }[]
}

function bridge(): Bridge | undefined {
  return (window as unknown as { Capacitor?: Bridge }).Capacitor
}

/** Whether the page runs inside the native shell. */
export function isNativeApp(): boolean {
  try {
    return bridge()?.isNativePlatform?.() === true
  } catch {
    return false
  }
}

/** The operating system under the native shell ("ios", "android"), else "web". */
export function nativePlatform(): string {
  try {
    return bridge()?.getPlatform?.() ?? 'web'
  } catch {
    return 'web'
  }
}

/** The native plugin of that name, or null. */
export function capPlugin(name: string): Plugin | null {
  try {
    return (asRecord(bridge()?.Plugins)[name] as Plugin | undefined) ?? null
  } catch {
    return null
  }
}

/** Whether the shell lists a plugin with a method; null when it publishes no list. */
export function qwNativeHas(plugin: string, method: string): boolean | null {
  try {
    const list = bridge()?.PluginHeaders
    if (!list?.length) return null
    return list.some(entry => entry.name === plugin && entry.methods?.some(known => known.name === method) === true)
  } catch {
    return null
  }
}
