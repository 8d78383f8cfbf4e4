/** The floors of the app from the ground up. A file may import from its own floor and from those before it. */
export const FLOORS = [
  'base',
  'calendar',
  'engine',
  'i18n',
  'cloud',
  'shell',
  'archive',
  'sync',
  'terms',
  'account',
  'chart',
  'notes',
  'records',
  'almanac',
  'learn',
  'quiz',
  'home',
  'start',
]

/** Those of the cloud service. It knows of the app only what travels between the two. */
export const SERVICE_FLOORS = ['store', 'post', 'http', 'records', 'accounts']
export const SHARED = 'src/cloud/wire.ts'
