/** What stands in the privacy policy and the terms of use beside their text. */
export const LEGAL = {
  /** The day from which both hold. */
  effective: '2026-12-22',
  /** An e-mail address for questions; empty while there is none, and then the pages say so. */
  contact: '',
}
