/** Who signs the last page of a reading. */
import { qwBrand } from '../i18n/brand.ts'
import { qnT } from '../i18n/lang.ts'

export function qwBnSig(): string {
  const { M, N } = qwBrand()
  const at = qnT(0, 2)
  return [M[at].replace(/\s*·?\s*出品$|^by\s+/i, ''), N[at]].filter(Boolean).join(' · ')
}
