/** What the legal pages say beside their text, and which policy the app asks consent for. */

/** The version of the privacy policy. A new one asks everybody again. */
export const QW_PRIVACY_VER = '2026-11b'

/** The day from which both pages hold. */
export const EFFECTIVE = '2026-12-24'

/** An e-mail address for questions; empty while there is none, and then the pages say so. */
export const contact = () => (typeof OFFERED_BY === 'undefined' ? '' : OFFERED_BY.contact)
