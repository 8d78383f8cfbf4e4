/** What the legal pages say beside their text, and which policy the app asks consent for. */

/** The version of the privacy policy. A new one asks everybody again. */
export const QW_PRIVACY_VER = '2026-11b'

export const LEGAL = {
  /** The day from which both pages hold. */
  effective: '2026-12-22',
  /** An e-mail address for questions; empty while there is none, and then the pages say so. */
  contact: '',
}
