/** The text hash behind rollout shares, pseudonymous ids and daily picks. */

/** 32-bit FNV-1a over the UTF-16 units of the text, unsigned. */
export function qwHash(value: unknown): number {
  const text = String(value)
  let hash = 0x811c9dc5
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193)
  return hash >>> 0
}

/** 64-bit FNV-1a over the UTF-8 bytes of the text, as 16 hexadecimal digits. */
export function qwFnv64(text = ''): string {
  let [high, low] = [0xcbf29ce4, 0x84222325]
  for (const byte of new TextEncoder().encode(wellFormed(text))) {
    low = (low ^ byte) >>> 0
    // times 2^40 + 0x1b3, in two halves that numbers hold exactly
    const product = low * 0x1b3
    high = (high * 0x1b3 + Math.floor(product / 2 ** 32) + low * 2 ** 8) % 2 ** 32
    low = product % 2 ** 32
  }
  return [high, low].map(half => half.toString(16).padStart(8, '0')).join('')
}

/** A text with half a character in it has no bytes: then "?" stands for every half, also those of whole ones. */
function wellFormed(text: string): string {
  try {
    encodeURIComponent(text)
    return text
  } catch {
    return text.replace(/[\uD800-\uDFFF]/g, '?')
  }
}
