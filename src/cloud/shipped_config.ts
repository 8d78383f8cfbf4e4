/**
 * Where the cloud service is, and what holds until it has said something else: everybody may use the app as a guest, and
 * home has the modules named here. The script in the page's head reads the same, so that the first start shows home.
 */
import { local } from '../base/storage.ts'
import type { AuthBlock, SiteConfig } from './site_config.ts'

/**
 * The origin of the cloud service, without a trailing slash; empty when there is none. Whoever serves the page names it
 * on the page's root element: `data-cloud="https://cloud.example"`, or "/" when it is where the page came from.
 */
export const CLOUD_BASE = cloudBase(globalThis.document?.documentElement.dataset.cloud)

/** The named service, unless a developer's page asks for another one. */
function cloudBase(named: string | undefined): string {
  if (typeof window === 'undefined') return ''
  const { QW_DEV, QW_DEV_BASE } = window as { QW_DEV?: unknown; QW_DEV_BASE?: unknown }
  const asked = String(QW_DEV_BASE)
  if (QW_DEV === true && /^https?:\/\/[a-z0-9.-]+(:\d{2,5})?\/?$/i.test(asked)) return asked.replace(/\/$/, '')
  const own = /^(localhost|127\.)/.test(window.location.hostname) && local.read('qc_base_dev')
  if (own && /^https?:\/\/(localhost|127\.)/.test(own)) return own.replace(/\/$/, '')
  return named ? new URL(named, window.location.href).origin : ''
}

/** The host of shared links; empty when there is none, and then nothing offers such a link. */
export const SHARE_HOST: string = ''

/** Origins beside the service itself that questions to the assistant may be sent to, without a trailing slash. */
export const AI_GW_OK: readonly string[] = []

/** Words in the hash that stands for a user in the usage statistics; the service has the same two. */
export const USAGE_SALT = ['vkr5', 'vkr8'] as const

/** Without a service there is nothing to sign in to. */
const SHIPPED_AUTH: AuthBlock = { guestApp: true, guestWeb: true }
const NO_SERVICE: AuthBlock = { ...SHIPPED_AUTH, splash: false, email: false }

/** The sign-in section of a configuration; the shipped one while none is known. */
export function authBlock(site: SiteConfig | null, base = CLOUD_BASE): AuthBlock {
  if (!base) return site?.auth ?? NO_SERVICE
  return site ? (site.auth ?? {}) : SHIPPED_AUTH
}

/** Home as it is shipped; the markup of its first paint (`home/home.html`) shows the same. */
export const SHIPPED_LAYOUT = {
  modules: [
    ...['live', 'paipan', 'quiz', 'knowledge', 'library', 'huangli', 'records'].map(id => ({ id, on: true })),
    ...['daily', 'read', 'word', 'hepan', 'duibi'].map(id => ({ id, on: true })),
    ...['famous', 'ai'].map(id => ({ id, on: false })),
  ],
  grid: { web: true },
}
