/** Measures what a reader sees: every text of the page against the ground that it stands on. */
import type { Page } from 'playwright-core'

/** Texts with less than 4.5:1 in any of the 24 seasonal looks, by day or by night, and the worst of each. */
export function paleTexts(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    type Colour = [r: number, g: number, b: number, alpha: number]
    const read = (css: string): Colour => {
      const [r = 0, g = 0, b = 0, alpha = 1] = (css.match(/[\d.]+/g) ?? []).map(Number)
      return [r, g, b, alpha]
    }
    const over = (top: Colour, ground: Colour): Colour => {
      const mixed = [0, 1, 2].map(i => top[i]! * top[3] + ground[i]! * (1 - top[3]))
      return [mixed[0]!, mixed[1]!, mixed[2]!, 1]
    }
    const luminance = (colour: Colour) => {
      const [r, g, b] = colour.slice(0, 3).map(part => {
        const share = part / 255
        return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
      })
      return 0.2126 * r! + 0.7152 * g! + 0.0722 * b!
    }
    /** An element's ground and how much of it shows, from those around it; made anew for each look. */
    let grounds = new Map<Element | null, [ground: Colour, opacity: number]>()
    const groundOf = (el: Element | null): [ground: Colour, opacity: number] => {
      let found = grounds.get(el)
      if (!found) {
        const [below, share] = el ? groundOf(el.parentElement) : [[255, 255, 255, 1] as Colour, 1]
        const { backgroundColor, opacity } = el ? getComputedStyle(el) : { backgroundColor: '', opacity: 1 }
        found = [backgroundColor ? over(read(backgroundColor), below) : below, share * Number(opacity)]
        grounds.set(el, found)
      }
      return found
    }
    const ratio = (el: Element) => {
      const [ground, opacity] = groundOf(el)
      const ink = read(getComputedStyle(el).color)
      ink[3] *= opacity
      const [dark, light] = [luminance(over(ink, ground)), luminance(ground)].sort((a, b) => a - b)
      return (light! + 0.05) / (dark! + 0.05)
    }

    const style = document.createElement('style')
    style.textContent = '* { transition:none !important; animation:none !important }'
    document.head.append(style)
    const texts = new Set<Element>()
    const walk = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    while (walk.nextNode()) {
      const el = walk.currentNode.parentElement!
      // the floating button has its place also while it is away
      const isSeen = el.getClientRects().length > 0 && getComputedStyle(el).visibility !== 'hidden'
      if (walk.currentNode.nodeValue!.trim() && isSeen && !el.closest(':disabled')) texts.add(el)
    }
    const root = document.documentElement
    const worst = new Map<Element, [ratio: number, look: string]>()
    root.dataset.palette = 'jieqi'
    for (const theme of ['paper', 'dark']) {
      root.dataset.theme = theme
      for (let term = 0; term < 24; term++) {
        root.dataset.jq = String(term)
        grounds = new Map()
        for (const el of texts) {
          const here = ratio(el)
          if (here < Math.min(4.495, worst.get(el)?.[0] ?? 21)) worst.set(el, [here, `${theme} ${term}`])
        }
      }
    }
    return Array.from(worst, ([el, [here, look]]) => {
      const where = el.closest('[id]')?.id
      return `${here.toFixed(2)} in ${look}: ${where} ${el.className} ${el.textContent!.trim().slice(0, 20)}`
    })
  })
}
