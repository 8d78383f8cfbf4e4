/**
 * Where the cloud service is, and what holds without one: everybody is a guest, and home has the modules named here.
 * The script in the page's head knows the same, so that the first start shows home.
 */
import type { AuthBlock, SiteConfig } from './site_config.ts'

/** The origin of the cloud service, without a trailing slash; empty when there is none. */
export const CLOUD_BASE: string = ''

/** The host of shared links; empty when there is none, and then nothing offers such a link. */
export const SHARE_HOST: string = ''

/** Words in the hash that stands for a user in the usage statistics; the service has the same two. */
export const USAGE_SALT = ['vkr5', 'vkr8'] as const

const SHIPPED_AUTH: AuthBlock = { guestApp: true, guestWeb: true, splash: false, email: false }

/** The sign-in section of a configuration: undefined while none is known, the shipped one where there is no service. */
export function authBlock(site: SiteConfig | null): AuthBlock | undefined {
  if (!CLOUD_BASE) return site?.auth ?? SHIPPED_AUTH
  return site ? (site.auth ?? {}) : undefined
}

/** Home as it is shipped; the markup of its first paint (`home/home.html`) shows the same. */
export const SHIPPED_LAYOUT = {
  modules: [
    ...['live', 'paipan', 'knowledge', 'library', 'huangli', 'records'].map(id => ({ id, on: true })),
    ...['quiz', 'famous', 'daily', 'read', 'word', 'hepan', 'duibi', 'ai'].map(id => ({ id, on: false })),
  ],
  grid: { web: true },
}
