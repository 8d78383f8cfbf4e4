/**
 * The cloud client: who is signed in, and how the app is configured. Without a service (`QC.base` is empty) everybody
 * is a guest and the configuration shipped with the app holds.
 */
import { asRecord, local } from '../base/storage.ts'
import { qwNsKey } from './keys.ts'
import { received } from './ports.ts'
import { session } from './session.ts'
import { authBlock, CLOUD_BASE, SHIPPED_LAYOUT } from './shipped_config.ts'
import { type SiteConfig, siteConfig } from './site_config.ts'
import type { CloudUser } from './user.ts'

/** The home layout as the service sends it; home checks the values that it reads. */
export type HomeLayout = Record<string, unknown>

/** The sign-in settings that are in force. */
export interface AuthConfig {
  ver: number
  splash: boolean
  email: boolean
  guestApp: boolean
  guestWeb: boolean
  phoneVerify: 'none' | 'aliyun'
  requirePhone: boolean
}

// what was loaded holds also when the storage has no room for it
let siteHere: SiteConfig | null = null
let layoutHere: HomeLayout | null = null
let layoutLive: HomeLayout | null = null

export const QC = {
  base: CLOUD_BASE,

  loggedIn: () => session() !== null,

  /** The signed-in user. Not to be changed. */
  user: (): CloudUser | null => session()?.user ?? null,

  /** What goes with requests of the signed-in user; '' for a guest. */
  token: (): string => session()?.token ?? '',

  /** What the service said when it last mailed a code: whether an earlier one holds on, and when it sends another, in s. */
  lastOtp: null as { otpId: string; reused: boolean; retryAfter: number } | null,

  /** The signed-in user's name, never empty; empty for a guest. */
  nick(): string {
    const user = QC.user()
    return user ? user.nickname || '朋友' : ''
  },

  nsKey: qwNsKey,

  /** The site configuration as last received, or null. */
  siteCfg(): SiteConfig | null {
    return siteHere ?? storedSite.read()
  },

  authCfg(): AuthConfig {
    const phone = { phoneVerify: 'none', requirePhone: true } as const
    return { ver: 1, splash: true, email: true, guestApp: false, guestWeb: true, ...phone, ...authBlock(QC.siteCfg()) }
  },

  /** The home layout on screen: a draft when the address asks for one, else the published one. */
  layout(): HomeLayout | null {
    return layoutHere ?? storedLayout.read() ?? (QC.base ? null : SHIPPED_LAYOUT)
  },

  /** The published home layout; it alone decides what is taken down. */
  layoutLive(): HomeLayout | null {
    return layoutLive ?? storedLayout.read() ?? (QC._layoutPreview ? null : QC.layout())
  },

  /** Whether the layout on screen is a draft. */
  _layoutPreview: false,

  /** Fetches the site configuration. Never fails; what was known before stays when there is no answer. */
  async loadSiteCfg(refresh = false): Promise<void> {
    const records = await readRecords(SITE_KEYS)
    if (!records) return
    const source: Record<string, unknown> = {}
    for (const { key, enabled, pub } of records) if (enabled !== false) source[String(key)] = pub
    siteHere = siteConfig(source)
    local.writeJson('qw_site', siteHere)
    received.site(refresh)
  },

  /** Fetches the home layout. Never fails. */
  async loadLayout(): Promise<void> {
    const record = (await readRecords(['home']))?.[0]
    const { live, draft } = asRecord(record?.pub)
    const preview = /[?&]preview=layout\b/.test(window.location.search) && hasModules(draft)
    const layout = preview || !hasModules(live) ? draft : live
    if (hasModules(live)) layoutLive = live
    if (!hasModules(layout)) return
    layoutHere = layout
    QC._layoutPreview = preview
    if (!preview) local.writeJson('qw_layout', layout)
    received.layout()
  },
}

const SITE_KEYS = ['auth', 'brand', 'fab', 'langs', 'palette', 'picker', 'shell', 'share', 'shensha', 'release']

/** A cleaned reading of a stored JSON text, made anew only when the text has changed. */
function reading<T>(key: string, clean: (value: unknown) => T | null) {
  let from: string | null = null
  let value: T | null = null
  return {
    read(): T | null {
      const stored = local.read(key)
      if (stored !== from) {
        from = stored
        value = clean(local.readJson(key))
      }
      return value
    },
  }
}

const isRecord = (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value)
const storedSite = reading('qw_site', value => (isRecord(value) ? siteConfig(value) : null))
const storedLayout = reading('qw_layout', value => (hasModules(value) ? value : null))

function hasModules(layout: unknown): layout is HomeLayout {
  return Boolean(asRecord(layout).modules)
}

/** The configuration records of these keys, or null when the service has not answered. */
export async function readRecords(keys: string[]): Promise<Record<string, unknown>[] | null> {
  if (!QC.base) return null
  const filter = encodeURIComponent(keys.map(key => `key="${key}"`).join(' || '))
  try {
    const answer = await fetch(`${QC.base}/api/collections/app_config/records?perPage=50&filter=${filter}`)
    const items = answer.ok ? asRecord(await answer.json()).items : null
    return Array.isArray(items) ? items.map(asRecord) : null
  } catch {
    return null
  }
}
