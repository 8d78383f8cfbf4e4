/** The floors of the app from the ground up. A file may import from its own floor and from those before it. */
export const FLOORS = [
  'base',
  'calendar',
  'engine',
  'i18n',
  'cloud',
  'shell',
  'archive',
  'chart',
  'records',
  'home',
  'start',
]
