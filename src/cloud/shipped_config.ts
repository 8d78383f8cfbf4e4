/**
 * Where the cloud service is, and what holds without one: everybody is a guest, and home has the modules named here.
 * The script in the page's head knows the same, so that the first start shows home.
 */
import type { AuthBlock, SiteConfig } from './site_config.ts'

/**
 * The origin of the cloud service, without a trailing slash; empty when there is none. Whoever serves the page names it
 * on the page's root element: `data-cloud="https://cloud.example"`, or "/" when it is where the page came from.
 */
export const CLOUD_BASE = cloudBase(globalThis.document?.documentElement.dataset.cloud)

function cloudBase(named: string | undefined): string {
  return named ? new URL(named, window.location.href).origin : ''
}

/** The host of shared links; empty when there is none, and then nothing offers such a link. */
export const SHARE_HOST: string = ''

/** Words in the hash that stands for a user in the usage statistics; the service has the same two. */
export const USAGE_SALT = ['vkr5', 'vkr8'] as const

const SHIPPED_AUTH: AuthBlock = { guestApp: true, guestWeb: true, splash: false, email: false }

/** The sign-in section of a configuration; the shipped one while none is known, so that home opens without waiting. */
export function authBlock(site: SiteConfig | null): AuthBlock {
  return site?.auth ?? (site && CLOUD_BASE ? {} : SHIPPED_AUTH)
}

/** Home as it is shipped; the markup of its first paint (`home/home.html`) shows the same. */
export const SHIPPED_LAYOUT = {
  modules: [
    ...['live', 'paipan', 'knowledge', 'library', 'huangli', 'records'].map(id => ({ id, on: true })),
    ...['quiz', 'famous', 'daily', 'read', 'word', 'hepan', 'duibi', 'ai'].map(id => ({ id, on: false })),
  ],
  grid: { web: true },
}
