/** Numbers as the splash takes them: a calling code from a short list, and what is typed behind it. */

/** The calling codes on offer. */
export const QW_CC: readonly string[] = '86 852 853 886 1 44 81 82 65 60 61 64 49 33'.split(' ')

/** The number in international form; empty when it can't be one. */
export function qwE164(cc: string, typed: string): string {
  let number = typed.replace(/[\s\-()（）]/g, '').replace(/^00(?=\d)/, '+')
  if (!number) return ''
  if (!number.startsWith('+')) number = `+${cc || '86'}${number.replace(/^0+(?=\d{7})/, '')}`
  const right = number.startsWith('+86') ? /^\+861\d{10}$/ : /^\+\d{7,15}$/
  return right.test(number) ? number : ''
}

/** A stored number as calling code and the rest, to begin the fields with; null when it is none. */
export function qwCcSplit(stored: string): { cc: string; nat: string } | null {
  const number = stored.replace(/[\s\-()]/g, '')
  if (/^\d{6,20}$/.test(number)) return { cc: '86', nat: number }
  if (!/^\+\d{6,15}$/.test(number)) return null
  // the longest that fits
  const cc = [...QW_CC].sort((a, b) => b.length - a.length).find(code => number.startsWith(`+${code}`))
  return cc ? { cc, nat: number.slice(cc.length + 1) } : { cc: '86', nat: number }
}
