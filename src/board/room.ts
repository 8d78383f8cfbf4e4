/** How much stands side by side: with larger text it is less, so that there is room to read it. */
import { byId, textScale } from '../base/dom.ts'

/** How much larger the text is than the columns of a phone are made for. */
let crowd = 1

/** Takes the text size and the width as they are now. Asked once for each drawing, not with every year. */
export function measureRoom(): void {
  crowd = textScale() / Math.max(1, Math.min(window.innerWidth, 680) / 390)
  byId('screen-duibi')!.classList.toggle('large', crowd > 1.2)
}

/** How many of so many columns find room. */
export const roomFor = (columns: number): number => (crowd > 1.1 ? Math.max(4, Math.round(columns / crowd)) : columns)
