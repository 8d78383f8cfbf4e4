/** What people who ask for an expert or for a name may enter. The app checks it before it sends, the service again. */

export const CONTACT_TYPES = ['wechat', 'phone', 'email'] as const
export type ContactType = (typeof CONTACT_TYPES)[number]

/** What a name is for. */
export const PURPOSES = ['baby', 'rename', 'business', 'artname', 'other'] as const

/** Characters at most. */
export const LONGEST = { contact: 120, question: 200, surname: 8, scene: 60, prefs: 500 } as const

/** The contact in its proper form; '' when it is none. */
export function qwXpCheck(type: ContactType, value: string): string {
  // Chinese keyboards type wide digits and brackets
  const typed = (type === 'phone' ? value.normalize('NFKC') : value).trim()
  if (type === 'wechat') return /^[\w-]{5,30}$/.test(typed) ? typed : ''
  if (type === 'phone') {
    const number = typed.replace(/[ ()-]/g, '')
    return /^\+?\d{6,20}$/.test(number) ? number : ''
  }
  return typed.length <= LONGEST.contact && /^[^\s@]{1,64}@[^\s@]{1,190}\.[a-z]{2,}$/i.test(typed) ? typed : ''
}

/** Up to four Chinese characters or letters; none is fine too. */
export function qwNmSurOk(surname: string): boolean {
  return /^([\u3400-\u9fff\uf900-\ufaff]{1,4}|[a-z][a-z'’-]{0,3})?$/i.test(surname)
}
