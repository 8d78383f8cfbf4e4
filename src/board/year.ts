/** Moving the year: arrows that repeat while they are held, the rail, the wheel, and every year that can be tapped. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { wheelOpen } from '../chart/wheel/wheel.ts'
import { qnT } from '../i18n/lang.ts'
import { qwTrack } from '../shell/ports.ts'
import { appToast } from '../shell/toast.ts'
import { type Drag, onDrag, type Point } from './drag.ts'
import { drawRest, drawYear, holdRail } from './draw.ts'
import { yearsWide } from './page2.ts'
import { dbGoPage } from './pager.ts'
import { lifeOf } from './person.ts'
import { dbSaveSoon } from './saving.ts'
import { dbPopClose } from './sheets.ts'
import { DB, DB_Y0, DB_Y1, dbClampY, setYear } from './state.ts'
import { railRange } from './year_bar.ts'

let counting = 0
/** Counts a use once the year rests. */
function countUse(): void {
  clearTimeout(counting)
  counting = window.setTimeout(() => qwTrack.feature('duibi_cursor'), 1500)
}

/** Moves everybody to a year. Where it stands there already, only `always` draws again. */
function dbSetCursor(year: number, always = false): void {
  if (dbClampY(year) === DB.cursor && !always) return
  setYear(year)
  drawYear()
  dbSaveSoon()
  countUse()
}

const dbStepY = (by: number) => dbSetCursor(DB.cursor + by)

// ---- The arrows ----

const HOLD = 420
const AGAIN = 110
let repeat = 0
/** When a press has stepped: the click that ends it does not. */
let pressed = Number.NEGATIVE_INFINITY

function holdArrow(arrow: HTMLElement): Drag {
  const by = Number(arrow.dataset.step)
  const stop = () => clearInterval(repeat)
  const startAgain = () => {
    repeat = window.setInterval(() => dbStepY(by), AGAIN)
  }
  stop()
  dbStepY(by)
  repeat = window.setTimeout(startAgain, HOLD)
  return {
    // off the arrow it rests
    move({ x, y }) {
      const { left, right, top, bottom } = arrow.getBoundingClientRect()
      if (x < left || x > right || y < top || y > bottom) stop()
    },
    end() {
      stop()
      pressed = performance.now()
    },
  }
}

// ---- The rail ----

function dragRail(rail: HTMLElement, at: Point): Drag {
  const range = railRange()
  const [from, to] = range
  const { left, width } = rail.getBoundingClientRect()
  holdRail(range)
  let frame = 0
  const move = ({ x }: Point) => {
    const year = dbClampY(from + Math.floor(Math.min(1, Math.max(0, (x - left) / width)) * (to - from)))
    if (year === DB.cursor) return
    setYear(year)
    frame ||= requestAnimationFrame(() => {
      frame = 0
      drawYear()
    })
  }
  byId('screen-duibi')!.classList.add('still')
  move(at)
  return {
    move,
    end() {
      cancelAnimationFrame(frame)
      holdRail()
      byId('screen-duibi')!.classList.remove('still')
      drawYear()
      drawRest()
      dbSaveSoon()
      qwTrack.feature('duibi_cursor')
    },
  }
}

const KEYS: Readonly<Record<string, number>> = {
  ...{ ArrowLeft: -1, ArrowDown: -1, ArrowRight: 1, ArrowUp: 1, PageDown: -10, PageUp: 10 },
}

/** Starts what can be pressed in the bar. Called once. */
export function startYearBar(): void {
  const bar = byId('db-yb')!
  onDrag(bar, (at, target) => {
    const rail = target.closest<HTMLElement>('#db-rail')
    if (rail) return dragRail(rail, at)
    const arrow = target.closest<HTMLElement>('[data-step]')
    return arrow && holdArrow(arrow)
  })
  bar.addEventListener('keydown', event => {
    if (!(event.target instanceof Element) || event.target.id !== 'db-rail') return
    const ends: Record<string, number> = { Home: railRange()[0], End: railRange()[1] }
    const year = KEYS[event.key] ? DB.cursor + KEYS[event.key]! : ends[event.key]
    if (year === undefined) return
    event.preventDefault()
    dbSetCursor(year)
  })
}

// ---- The wheel, and luck pillars ----

function dbYearWheel(): void {
  const list = byId<HTMLSelectElement>('db-ysel')!
  if (!list.options.length) {
    const years = Array.from({ length: DB_Y1 - DB_Y0 + 1 }, (_, i) => DB_Y0 + i)
    setHtml(list, html`${years.map(year => html`<option>${year}</option>`)}`)
  }
  list.value = String(DB.cursor)
  wheelOpen(qnT('选择年份', 'Choose a year'), ['db-ysel'], null, { onDone: () => dbSetCursor(Number(list.value)) })
}

/** A luck pillar: the first tap marks its years, the second one shows them side by side. */
function dbDyTap(i: number, at: number): void {
  const person = DB.people[i]
  const step = person && lifeOf(person).luck[at]
  if (!step) return
  const { y: from } = step
  if (from === null) {
    appToast(qnT('这位没有出生时间，大运没有年份', 'No birth time, so this luck step has no years'))
    return
  }
  // the first of its years that can be looked at; nothing happens where there is none
  const year = dbClampY(from)
  if (year >= from && year <= from + 9) {
    if (DB.rng?.who === i && DB.rng.from === from && DB.cursor === year) {
      dbGoPage(1)
      return
    }
    DB.rng = { from, who: i }
    // eleven years also show the one before
    DB.w0 = yearsWide() > 10 ? from - 1 : from
    dbSetCursor(year, true)
    drawRest()
  }
}

actions('tap', {
  dbStepY: ({ dataset }) => performance.now() - pressed > 600 && dbStepY(Number(dataset.step)),
  dbYear({ dataset }) {
    dbPopClose()
    dbSetCursor(Number(dataset.year))
  },
  dbYearWheel,
  dbDyTap: ({ dataset }) => dbDyTap(Number(dataset.i), Number(dataset.at)),
})

/** Nothing repeats when the board is left. */
export function stopRepeat(): void {
  clearInterval(repeat)
}
