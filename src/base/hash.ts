/** The text hash behind rollout shares, pseudonymous ids and daily picks. */

/** 32-bit FNV-1a over the UTF-16 units of the text, unsigned. */
export function qwHash(value: unknown): number {
  const text = String(value)
  let hash = 0x811c9dc5
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193)
  return hash >>> 0
}
