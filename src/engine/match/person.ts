/** One person's chart, as matching reads it. */
import { asText } from '../../base/storage.ts'
import { BRANCHES, type Branch, isBranch, isStem, type Stem } from '../../calendar/ganzhi.ts'
import { zodiac } from '../../calendar/lunar.ts'
import { GAN_WX, QN_WX, type Wx, ZHI_WX } from '../elements.ts'
import type { HePanInput, HePanPerson, WxCounts } from './types.ts'

/** The element that is counted most often; of equals the first. */
export function strongest(counts: WxCounts): Wx {
  return QN_WX.reduce((most, e) => (counts[e] > counts[most] ? e : most))
}

/** Throws when a pillar that counts is none. */
export function person({ key, name, gender, gz: given, hu }: HePanInput): HePanPerson {
  // Exactly four entries, whatever the length of the input, so that a place in `gz` is the same
  // pillar for everybody.
  const gz = Array.from({ length: 4 }, (_, i) => asText(given[i]))
  // An unknown hour stays in `gz` but is neither checked nor put into `g` and `z`, so nothing
  // derived from these sees it.
  const n = hu ? 3 : 4
  const g: Stem[] = []
  const z: Branch[] = []
  for (const pillar of gz.slice(0, n)) {
    const [stem = '', branch = ''] = pillar
    if (pillar.length !== 2 || !isStem(stem) || !isBranch(branch)) throw new Error(`四柱不合法：${gz.join(' ')}`)
    g.push(stem)
    z.push(branch)
  }
  const wx = Object.fromEntries(QN_WX.map(e => [e, 0])) as WxCounts
  // One stem and one branch per pillar: the counts add up to 8, or to 6 without the hour.
  for (const stem of g) wx[GAN_WX[stem]]++
  for (const branch of z) wx[ZHI_WX[branch]]++
  // The loop has pushed at least three pillars or thrown, so year (0) and day (2) exist in `g` and
  // `z`.
  const [yz, , dz] = z as [Branch, Branch, Branch]
  return {
    key,
    name: name || key,
    gender: gender ? 1 : 0,
    gz,
    hu: !!hu,
    n,
    g,
    z,
    dg: g[2]!,
    dz,
    yz,
    sx: zodiac(4 + BRANCHES.indexOf(yz)),
    wx,
    dom: strongest(wx),
    lack: QN_WX.filter(e => wx[e] === 0),
  }
}
