/** The two pages of the board: they follow a finger sideways, and the buttons above. */
import { byId, still } from '../base/dom.ts'
import { dragWay } from '../base/drag.ts'
import { qwTrack } from '../shell/ports.ts'
import { dbSegSync, drawBeforeMove, hasPage2 } from './draw.ts'
import { dbSaveSoon } from './saving.ts'
import { DB } from './state.ts'

const GLIDE = 240
let timer = 0

/** Shows a page. `dx`: how far a finger has drawn it in already. */
export function dbGoPage(page: 0 | 1, dx = 0): void {
  if (page === DB.page || (page && !hasPage2())) return
  drawBeforeMove()
  DB.page = page
  dbSegSync()
  glideFrom(`calc(${page ? '' : '-'}100% + ${dx}px)`)
  if (page) qwTrack.feature('duibi_page2')
  dbSaveSoon()
}

/** Both pages are in sight while they move. */
function place(dx: string): HTMLElement {
  const pages = byId('db-pages')!
  clearTimeout(timer)
  pages.classList.remove('glide')
  pages.classList.add('moving')
  pages.style.setProperty('--dx', dx)
  return pages
}

/** Lets the present page come to its place from where it is. */
function glideFrom(dx: string): void {
  const pages = place(dx)
  const rest = () => pages.classList.remove('moving', 'glide')
  if (still()) {
    rest()
    return
  }
  pages.getBoundingClientRect()
  pages.classList.add('glide')
  pages.style.setProperty('--dx', '0px')
  timer = window.setTimeout(rest, GLIDE)
}

/** The system's own way back begins at the edge. */
const EDGE = 20
const FAR_ENOUGH = 60

interface Swipe {
  x: number
  y: number
  dx: number
  goes: boolean
}

let swipe: Swipe | null = null

/** Starts listening for fingers. Called once. */
export function startPager(): void {
  const pages = byId('db-pages')!
  const passive = { passive: true }
  const end = () => {
    const { goes, dx } = swipe ?? { goes: false, dx: 0 }
    swipe = null
    if (!goes) return
    const to = dx < 0 ? 1 : 0
    if (Math.abs(dx) >= FAR_ENOUGH && to !== DB.page) dbGoPage(to, dx)
    else glideFrom(`${dx}px`)
  }
  pages.addEventListener(
    'touchstart',
    ({ touches }) => {
      end()
      const { clientX: x, clientY: y } = touches[0]!
      if (touches.length === 1 && x > EDGE && hasPage2()) swipe = { x, y, dx: 0, goes: false }
    },
    passive,
  )
  pages.addEventListener(
    'touchmove',
    ({ touches }) => {
      if (!swipe) return
      const [dx, dy] = [touches[0]!.clientX - swipe.x, touches[0]!.clientY - swipe.y]
      const way = swipe.goes ? 'sideways' : dragWay(dx, dy)
      if (way === 'page') swipe = null
      if (way !== 'sideways' || !swipe) return
      if (!swipe.goes) drawBeforeMove()
      const beyond = DB.page ? dx < 0 : dx > 0
      swipe = { ...swipe, goes: true, dx: beyond ? dx / 4 : dx }
      place(`${swipe.dx}px`)
    },
    passive,
  )
  pages.addEventListener('touchend', end)
  pages.addEventListener('touchcancel', end)
}
