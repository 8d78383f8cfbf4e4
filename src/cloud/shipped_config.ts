/**
 * Where the cloud service is, and what holds without one: everybody is a guest, and of the home modules only those
 * are open whose subsystems exist. The script in the page's head knows the same, so that the first start shows home.
 */
import type { AuthBlock, SiteConfig } from './site_config.ts'

/** The origin of the cloud service, without a trailing slash; empty when there is none. */
export const CLOUD_BASE: string = ''

const SHIPPED_AUTH: AuthBlock = { guestApp: true, guestWeb: true, splash: false, email: false }

/** The sign-in section of a configuration; without a service the shipped one where none is given. */
export function authBlock(site: SiteConfig | null): AuthBlock | undefined {
  return site?.auth ?? (CLOUD_BASE ? undefined : SHIPPED_AUTH)
}

export const SHIPPED_LAYOUT = {
  modules: [
    { id: 'live', on: true },
    { id: 'paipan', on: true },
    { id: 'records', on: true },
    ...['quiz', 'knowledge', 'library', 'huangli', 'famous', 'daily', 'read', 'word'].map(id => ({
      id,
      on: false,
      off: true,
    })),
    ...['hepan', 'duibi', 'ai'].map(id => ({ id, on: false })),
  ],
}
