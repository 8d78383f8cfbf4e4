/** The faces of the assistant on the floating button, flat on a grid of 40 units. */
import { html, type Markup, raw } from '../base/html.ts'

/**
 * Gives plain text, not Markup, since it is joined into the drawings below, which pass through raw
 * as a whole.
 */
const EYE = (x: number, y: number, r = 1.3) => `<circle class="av-eye" cx="${x}" cy="${y}" r="${r}"/>`
/**
 * Has to come first in each drawing: SVG paints in document order, and a later disc would cover
 * the figure. A radius of 19 around 20 leaves one unit free at each edge of the grid.
 */
const GROUND = '<circle class="av-ground" cx="20" cy="20" r="19"/>'

/** By the names that the service may give. */
const QW_FAB_AV: Readonly<Record<string, string>> = {
  // a small bird from the side
  xiaocheng: `${GROUND}<path class="av-body" d="M8.4 25.6 14 21.4l3 5.4Z"/><path class="av-body" d="M12.6 24.4c0-4.6 3.8-7.6 8.6-7.6 4.6 0 7.6 2.6 7.6 6.6 0 4.4-3.6 7.4-8.2 7.4-4.8 0-8-2.6-8-6.4Z"/><circle class="av-body" cx="24.6" cy="15.6" r="5.8"/><path class="av-deep" d="M15.2 23.4c3.6-1.4 6.8-.4 8.2 2.2-2.6 2.4-6.4 2-8.2-2.2Z"/><circle class="av-gold" cx="23.6" cy="9.4" r="1.6"/><path class="av-gold" d="m29.8 14.6 4.4 1.5-4.3 1.7Z"/>${EYE(26.3, 14.4)}<circle class="av-cheek" cx="24" cy="18" r="1.4"/><path class="av-line" d="M26.7 18.5q1.1.8 2.2.1"/><path class="av-feet" d="M19 30.6v2.8M22.6 30.6v2.8"/>`,
  zhuque: `${GROUND}<path class="av-gold" d="M22.4 10.6c-2.4-1.6-2.6-4-1-6 .4 1.4 1.2 2 2.2 2.2-.2-1.2.2-2.4 1.4-3.4.2 2 2.4 3 2 5.2-.2 1.2-1 2-2 2.4Z"/><path class="av-deep" d="M14.4 23.6C10 23.2 7 25.4 5.6 29c3 .2 4.6-.4 5.8-1.4-.8 1.8-.8 3.4-.2 5.2 3.2-1 5.4-3.4 6.2-6.8Z"/><path class="av-body" d="M13 23.8c0-4.4 3.6-7.4 8.2-7.4 4.4 0 7.4 2.6 7.4 6.6 0 4.4-3.4 7.4-7.8 7.4S13 27.8 13 23.8Z"/><circle class="av-body" cx="24.4" cy="15.4" r="5.4"/><path class="av-gold" d="m29.2 14.2 4.6 1-3.9 2.4Z"/>${EYE(26, 14.4)}<path class="av-feet" d="M19.4 30.2v2.9M22.8 30.2v2.9"/>`,
  fox: `${GROUND}<path class="av-body" d="M8.6 8.4 16 12.6h8l7.4-4.2c1 4.4.8 8-.6 11.2C29 25.4 24.6 30 20 32.4 15.4 30 11 25.4 9.2 19.6c-1.4-3.2-1.6-6.8-.6-11.2Z"/><path class="av-deep" d="m10.6 11.6 3.6 2.2-2.8 2.8ZM29.4 11.6l-3.6 2.2 2.8 2.8Z"/><path class="av-white" d="M20 21.4c2.4 0 5.4-1.2 8.6-.8C26.8 25.6 23.6 29.6 20 31.6c-3.6-2-6.8-6-8.6-11 3.2-.4 6.2.8 8.6.8Z"/>${EYE(15.4, 18.6)}${EYE(24.6, 18.6)}<ellipse class="av-ink" cx="20" cy="27.6" rx="1.8" ry="1.3"/>`,
}

/**
 * Must be a key of QW_FAB_AV, because avatarId returns it unchecked and qwFabAvSvg relies on
 * finding a drawing.
 */
const DEFAULT_AVATAR = 'xiaocheng'

/** The id when there is such a face, else that of the default one. */
export function avatarId(id: unknown): string {
  // Looks at own keys only. With the in operator, an id such as "toString" would be found on the
  // prototype, and a function would reach raw in place of a drawing.
  return typeof id === 'string' && Object.keys(QW_FAB_AV).includes(id) ? id : DEFAULT_AVATAR
}

/**
 * The id only selects a drawing and is never written into the markup, so raw gets nothing but the
 * constants above. The picture is hidden from screen readers; whatever holds it has to carry the
 * name.
 */
export function qwFabAvSvg(id: unknown): Markup {
  return html`<svg class="av" viewBox="0 0 40 40" aria-hidden="true" focusable="false">${raw(QW_FAB_AV[avatarId(id)]!)}</svg>`
}
