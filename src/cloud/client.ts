/**
 * The part of the cloud client that home needs before its first paint: who is signed in, and how the app is configured,
 * as far as the device knows. `qc.ts` adds everything that asks the service. Without a service (`QC.base` is empty)
 * everybody is a guest and the configuration shipped with the app holds.
 */
import { asRecord } from '../base/storage.ts'
import { configCopy } from './config_copy.ts'
import { qwNsKey } from './keys.ts'
import { session } from './session.ts'
import { CLOUD_BASE, SHIPPED_LAYOUT } from './shipped_config.ts'
import type { SiteConfig } from './site_config.ts'
import type { CloudUser } from './user.ts'
import type { AiAccessStatus } from './wire.ts'

/** The home layout as the service sends it; home checks the values that it reads. */
export type HomeLayout = Record<string, unknown>

/** It was clean when it was stored, and is cleaned again (`config.ts`) once that is loaded: versions differ. */
export const site = configCopy('qw_site', value => {
  const blocks = asRecord(value)
  return blocks === value ? (blocks as SiteConfig) : null
})
export const layouts = configCopy('qw_layout', value => (hasModules(value) ? value : null))

export function hasModules(layout: unknown): layout is HomeLayout {
  return Boolean(asRecord(layout).modules)
}

export const QC = {
  /** The origin of the service, without a trailing slash; empty when there is none. */
  base: CLOUD_BASE,

  loggedIn: () => session() !== null,

  /** The signed-in user. Not to be changed. */
  user: (): CloudUser | null => session()?.user ?? null,

  /** What goes with requests of the signed-in user; '' for a guest. */
  token: (): string => session()?.token ?? '',

  nsKey: qwNsKey,

  /** The site configuration as last received, or null. */
  siteCfg: (): SiteConfig | null => site.read(),

  /** The home layout on screen: a draft when the address asks for one, else the published one. */
  layout: (): HomeLayout => layouts.read() ?? SHIPPED_LAYOUT,

  /** The published home layout; it alone decides what is taken down. */
  layoutLive: (): HomeLayout | null => QC._layoutLive ?? layouts.stored() ?? (QC._layoutPreview ? null : QC.layout()),

  _layoutLive: null as HomeLayout | null,

  /** Whether the layout on screen is a draft. */
  _layoutPreview: false,

  /** When a layout was last asked for, in ms. */
  _layoutAt: 0,

  /** Settles when it is known whether usage is counted. */
  _telemetryP: Promise.resolve() as Promise<void>,

  /** Whether a user may ask the assistant: who, what was said, and when, in ms. */
  _aiQ: null as { at: number; uid: string; v: AiAccessStatus } | null,

  /** What the service said when it last mailed a code: whether an earlier one holds on, and when it sends another, in s. */
  lastOtp: null as { otpId: string; reused: boolean; retryAfter: number } | null,
}
