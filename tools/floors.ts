/** The floors of the app from the ground up. A file may import from its own floor and from those before it. */
export const FLOORS = [
  'base',
  'calendar',
  'engine',
  'reading',
  'i18n',
  'cloud',
  'shell',
  'archive',
  'sync',
  'terms',
  'account',
  'notices',
  'documents',
  'chart',
  'notes',
  'records',
  'famous',
  'almanac',
  'learn',
  'quiz',
  'people',
  'match',
  'board',
  'reports',
  'daily',
  'ai',
  'home',
  'start',
]

/** Those of the cloud service. */
export const SERVICE_FLOORS = [
  'store',
  'post',
  'http',
  'records',
  'accounts',
  'sharing',
  'notices',
  'content',
  'readings',
  'ai',
]

/** What the service takes from the app: what travels between the two, and the pure knowledge of charts. */
export const SHARED = [
  'src/cloud/wire.ts',
  'src/cloud/routes.ts',
  'src/cloud/user_fields.ts',
  'src/base/',
  'src/calendar/',
  'src/engine/',
  'src/reading/',
  'src/i18n/tw/',
]
