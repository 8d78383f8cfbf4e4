/**
 * The season's drawing as it stands behind home. The script that runs before the first paint uses it too, with the
 * drawing that was shown last.
 */
import { byId } from '../../base/dom.ts'
import { local } from '../../base/storage.ts'

/**
 * In a square of 200 units. The width 0 stands for a filled shape. There are paths only, so that the same texts serve
 * markup and canvas.
 */
export type Drawing = readonly (readonly [path: string, width: number, opacity: number])[]

/** Its markup, in the colour of the text around it. What storage has kept may not be a drawing any more. */
export function drawingSvg(drawing: Drawing): string {
  const plain = (value: unknown) => String(value).replace(/[^\w .,-]/g, '')
  const shapes = drawing.map(([path, width, opacity]) => {
    const paint = width ? `fill="none" stroke-width="${plain(width)}"` : 'stroke="none"'
    return `<path ${paint} opacity="${plain(opacity)}" d="${plain(path)}"/>`
  })
  return `<svg viewBox="0 0 200 200" width="100%" height="100%" aria-hidden="true" focusable="false" fill="currentColor" stroke="currentColor" stroke-linecap="round" stroke-linejoin="round">${shapes.join('')}</svg>`
}

/** The key of each term's drawing, from 立春 on. */
export const MOTIFS =
  'liu rain tao yan tao ping he mai mai he feng ying feng mai lu gui ju fengye zhu xue xue mei mei mei'.split(' ')

/** The colour of each term's drawing; `--jq-mc` in tokens.css. */
export const DRAWING_INKS =
  '#7FA86A #8FB1B5 #E39AA8 #6E8F86 #E2B9B0 #9DBB7A #7DB59A #C9B964 #D1AE5C #6FB09A #D9A574 #C2BA5A #B7A483 #CFAE62 #A8BCC8 #E0B655 #D9A441 #D27A55 #8DA593 #B4C3D4 #A9BBCF #D2848A #C99AA6 #B7898B'.split(
    ' ',
  )

/** A drawing and its key. */
export interface SeasonArt {
  readonly m: string
  readonly d: Drawing
}

const KEY = 'qw_jq_art'

/** The drawing of a term, when it was the last one shown. */
export function keptArt(term: number): SeasonArt | null {
  const art = local.readJson(KEY) as SeasonArt | undefined
  return art?.m === MOTIFS[term] && Array.isArray(art?.d) && art.d.every(Array.isArray) ? art : null
}

export function keepArt(art: SeasonArt): void {
  local.writeJson(KEY, art)
}

/** Puts a drawing behind home, and a small one at the row of the five elements. */
export function drawHome({ m, d }: SeasonArt): void {
  const fill = (id: string, holder: string, where: InsertPosition, empty: string) => {
    if (!byId(id)) document.querySelector(holder)?.insertAdjacentHTML(where, empty)
    const layer = byId(id)
    if (!layer || layer.dataset.m === m) return
    layer.dataset.m = m
    for (const part of Array.from(layer.children)) part.innerHTML = drawingSvg(d)
  }
  fill(
    'jq-motif',
    '#screen-cover',
    'afterbegin',
    '<div class="jq-motif" id="jq-motif" aria-hidden="true"><div class="jq-m jq-m1"></div><div class="jq-m jq-m2"></div></div>',
  )
  fill(
    'jq-motif-w',
    '.wuxing-row',
    'beforeend',
    '<span class="jq-mwc" id="jq-motif-w" aria-hidden="true"><span class="jq-m jq-mw"></span></span>',
  )
}
