/** QR codes on pictures to share. They lead to the app's own share pages and nowhere else. */
import { encode } from 'uqr'
import { guard } from '../../base/guard.ts'
import { QC } from '../../cloud/client.ts'
import { qwShareHost } from '../../cloud/share_host.ts'
import { SHARE_HOST } from '../../cloud/shipped_config.ts'
import { qwShareFallback } from '../sharing/share_links.ts'
import { type Ctx, GREY, INK, line, roundRect, SANS } from './drawing.ts'

type Modules = readonly (readonly boolean[])[]

/** Where a picture leads when nothing else is known; empty when the app has no share pages. */
const QW_SHARE_URL = SHARE_HOST && `https://${SHARE_HOST}/`

export const QWQR = {
  /** The modules of a code, row by row, without a quiet zone; null for more than 84 bytes of UTF-8. */
  make(text: string): Modules | null {
    const bytes = Array.from(new TextEncoder().encode(text))
    if (bytes.length > 84) return null
    let best: Modules | null = null
    let least = Infinity
    for (let maskPattern = 0; maskPattern < 8; maskPattern++) {
      const { data } = encode(bytes, { ecc: 'M', maxVersion: 5, border: 0, maskPattern })
      const score = penalty(data)
      if (score < least) [best, least] = [data, score]
    }
    return best
  },
}

/**
 * How hard a code is on a reader's eye, by the standard's four rules, counted inside the symbol only: the same address
 * then gives the same code on every device and with every version of the encoder.
 */
function penalty(rows: Modules): number {
  const text = (modules: readonly boolean[]) => modules.map(Number).join('')
  const lines = [...rows.map(text), ...rows.map((_, c) => text(rows.map(row => row[c]!)))]
  let score = 0
  for (const modules of lines) {
    for (const run of modules.match(/0{5,}|1{5,}/g) ?? []) score += run.length - 2
    score += 40 * (modules.match(/(?=10111010000|00001011101)/g) ?? []).length
  }
  for (let r = 1; r < rows.length; r++) {
    for (let c = 1; c < rows.length; c++) {
      const [above, here] = [rows[r - 1]!, rows[r]!]
      if (here[c] === here[c - 1] && here[c] === above[c] && here[c] === above[c - 1]) score += 3
    }
  }
  const dark = rows.reduce((sum, row) => sum + row.filter(Boolean).length, 0)
  return score + 10 * Math.floor(Math.abs((dark * 100) / rows.length ** 2 - 50) / 5)
}

/** The address when it leads to a share page of ours, else the user's own landing page. */
export function qwQrSafe(text: unknown): string {
  const address = text == null ? '' : String(text)
  if (isOurs(address)) return address
  const landing = guard('share landing', qwShareFallback, '')
  return isOurs(landing) ? landing : QW_SHARE_URL
}

function isOurs(address: string): boolean {
  if (/\s/.test(address)) return false
  const host = /^https:\/\/([A-Za-z0-9.-]+)(?:\/|$)/.exec(address)?.[1]?.toLowerCase()
  if (SHARE_HOST && (host === SHARE_HOST || host?.endsWith(`.${SHARE_HOST}`))) return true
  if (host && host === guard('share host', qwShareHost, '')) return true
  return QC.base !== '' && address.startsWith(`${QC.base}/`)
}

/** Draws the code of an address, `size` wide, and a line under it; false when there is none to draw. */
export function qwDrawQR(
  ctx: Ctx,
  x: number,
  y: number,
  size: number,
  text: unknown,
  caption = '',
  plate?: readonly [rim: number, round: number],
): boolean {
  const address = qwQrSafe(text)
  const rows = address ? QWQR.make(address) : null
  if (!rows) return false
  const module = size / rows.length
  const [rim, round] = plate ?? [Math.max(3, Math.round(0.6 * module)), 6]
  ctx.save()
  roundRect(ctx, x - rim, y - rim, size + 2 * rim, size + 2 * rim, round)
  ctx.fillStyle = '#FFFFFF'
  ctx.fill()
  ctx.lineWidth = 1
  ctx.strokeStyle = 'rgba(46,43,38,.14)'
  ctx.stroke()
  // modules begin and end at whole pixels: without that hairlines part them, and wider ones swell until readers fail
  const scale = ctx.getTransform().a
  const pixel = (at: number) => Math.round(at * scale) / scale
  ctx.fillStyle = INK
  rows.forEach((row, r) => {
    const [top, bottom] = [pixel(y + r * module), pixel(y + (r + 1) * module)]
    row.forEach((dark, c) => {
      const left = pixel(x + c * module)
      if (dark) ctx.fillRect(left, top, pixel(x + (c + 1) * module) - left, bottom - top)
    })
  })
  if (caption) line(ctx, caption, x + size / 2, y + size + rim + 16, `11px ${SANS}`, GREY, 'center')
  ctx.restore()
  return true
}
