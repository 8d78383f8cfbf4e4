/** What the page runs in: the platform and the age of its engine. */
import { isNativeApp, nativePlatform } from '../../shell/bridge.ts'

/** "ios" or "android" inside the native shell, else "web". */
export function appPlatform(): 'ios' | 'android' | 'web' {
  const platform = isNativeApp() ? nativePlatform() : 'web'
  return platform === 'ios' || platform === 'android' ? platform : 'web'
}

/** The major version of Chrome, 0 when the engine is another one. */
export function chromeVersion(agent = navigator.userAgent): number {
  return Number(/\bChrom(?:e|ium)\/(\d+)/.exec(agent)?.[1]) || 0
}

/** Whether the engine is so old that some things may look odd: before Chrome 87, or without the short form of edges. */
export function oldEngine(): boolean {
  const chrome = chromeVersion()
  return (chrome > 0 && chrome < 87) || !CSS.supports('inset', '0')
}
