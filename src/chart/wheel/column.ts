/**
 * One wheel of the picker: rows that roll under a band by touch, mouse, trackpad or keys. It knows nothing of what they
 * mean. Only the rows in sight are in the page, so that five hundred years open as fast as twelve months.
 */
import { still } from '../../base/dom.ts'
import { type Markup, setHtml } from '../../base/html.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { i18nText } from '../../i18n/text.ts'
import { isNotch, limit, pulled, rowOfNumber, runOn, speedOf, WS_RH } from './wheel_rules.ts'

export interface WheelRow {
  value: string
  label: string
}

interface ColumnOptions {
  /** For assistive technology. */
  name: string
  endless: boolean
  draw: (label: string) => Markup
  /** The user is about to turn it. */
  onTake: () => void
  /** Another row has come under the band. */
  onRow: () => void
  /** A turn has ended. */
  onRest: () => void
}

/** What follows a finger or the mouse: its height on the page in px, the time in ms. */
interface Hand {
  move(y: number, time: number): void
  letGo(time: number): void
}

/** Seven rows are in sight, eight while they move. */
const CELLS = 8
/** Rows above the band. */
const ABOVE = 3
/** A jump over more rows starts that near to its end. */
const FAR = 12
const PAGE = 5

export class WheelColumn {
  readonly el = document.createElement('div')
  rows: readonly WheelRow[] = []
  private readonly list = document.createElement('div')
  private readonly cells = Array.from({ length: CELLS }, () => document.createElement('i'))
  /** The place that each cell shows. */
  private places: number[] = []
  /** The place that is marked as the chosen one. */
  private lit?: number
  /** The place under the band. Places are rows; an endless wheel counts on before the first and after the last. */
  private at = 0
  /** Where the present turn ends. */
  private goal = 0
  private frame = 0
  /** Waits for the end of a trackpad's turn. */
  private timer = 0
  /** The finger that is or was on it. */
  private hand: Hand = { move: () => {}, letGo: () => {} }
  /** A finger or the mouse is on it. */
  private held = false
  /** The hand has moved or stopped the wheel, so that its click is no tap on a row. */
  private turned = false
  private typed = { digits: '', at: 0 }

  constructor(private readonly options: ColumnOptions) {
    const { el, list, cells } = this
    el.className = 'ws-col'
    el.tabIndex = 0
    el.setAttribute('role', 'spinbutton')
    el.setAttribute('aria-label', options.name)
    el.setAttribute('aria-valuemin', '1')
    list.setAttribute('aria-hidden', 'true')
    list.append(...cells)
    el.append(list)
    // before the listeners that turn it
    for (const kind of ['touchstart', 'mousedown', 'wheel', 'keydown']) {
      el.addEventListener(kind, options.onTake, { passive: true })
    }
    const height = (event: TouchEvent) => event.targetTouches[0]!.clientY
    const start = (event: TouchEvent) => {
      this.hand = this.hold(height(event), event.timeStamp)
    }
    const move = (event: TouchEvent) => {
      if (event.cancelable) event.preventDefault()
      this.hand.move(height(event), event.timeStamp)
    }
    // all there from the start: older iOS lets only such listeners keep a touch from scrolling the page
    el.addEventListener('touchstart', start, { passive: true })
    el.addEventListener('touchmove', move, { passive: false })
    for (const end of ['touchend', 'touchcancel']) el.addEventListener(end, event => this.hand.letGo(event.timeStamp))
    el.addEventListener('mousedown', event => this.onMouse(event))
    el.addEventListener('click', event => this.onClick(event))
    el.addEventListener('wheel', event => this.onWheel(event), { passive: false })
    el.addEventListener('keydown', event => this.onKey(event))
  }

  /** The row under the band; while it runs on by itself, the one that it will come to. */
  get row(): number {
    return this.rowAt(Math.round(this.frame ? this.goal : this.at)) ?? 0
  }

  get shown(): WheelRow | undefined {
    return this.rows[this.row]
  }

  /** Whether it is being turned or still runs. */
  get moving(): boolean {
    return this.held || this.frame > 0 || this.timer > 0
  }

  fill(rows: readonly WheelRow[]): void {
    this.rows = rows
    this.places = []
    this.lit = undefined
    this.held = false
    this.el.setAttribute('aria-valuemax', String(rows.length))
  }

  /** Shows a row at once. */
  put(row: number): void {
    this.halt()
    this.at = row
    this.draw()
  }

  /** Rolls on by so many rows, as far as there are any. */
  roll(steps: number): void {
    if (!this.rows.length) return
    const goal = this.within(Math.round(this.frame ? this.goal : this.at) + steps)
    const way = limit(this.at - goal, -FAR, FAR)
    this.at = goal + way
    this.run(goal, Math.abs(way) > 2 ? 400 : 200)
  }

  /** Ends a turn at once, at the row where it would come to rest. */
  stop(): void {
    this.held = false
    if (this.rows.length) this.put(this.row)
  }

  /** A wheel that cannot be turned for now. */
  lock(on: boolean): void {
    this.el.tabIndex = on ? -1 : 0
    this.el.setAttribute('aria-disabled', String(on))
  }

  /** The last place; undefined for an endless wheel. A handful of rows has an end in any case. */
  private get last(): number | undefined {
    return this.options.endless && this.rows.length >= 5 ? undefined : Math.max(0, this.rows.length - 1)
  }

  private within(place: number): number {
    return this.last === undefined ? place : limit(place, 0, this.last)
  }

  private rowAt(place: number): number | undefined {
    if (this.last === undefined) return mod(place, this.rows.length)
    return this.rows[place] && place
  }

  private draw(): void {
    const top = Math.floor(this.at) - ABOVE
    for (let place = top; place < top + CELLS; place++) {
      const cell = this.cells[mod(place, CELLS)]!
      if (this.places[mod(place, CELLS)] !== place) {
        this.places[mod(place, CELLS)] = place
        const row = this.rows[this.rowAt(place) ?? -1]
        setHtml(cell, this.options.draw(row ? i18nText(row.label) : ''))
        cell.style.transform = `translateY(${place * WS_RH}px)`
      }
    }
    this.list.style.transform = `translateY(${(ABOVE - this.at) * WS_RH}px)`
    if (Math.round(this.at) !== this.lit) this.mark(Math.round(this.at))
  }

  private mark(place: number): void {
    this.lit = place
    this.cells.forEach((cell, i) => {
      cell.classList.toggle('on', i === mod(place, CELLS))
    })
    const row = this.rowAt(place) ?? 0
    this.el.setAttribute('aria-valuenow', String(row + 1))
    this.el.setAttribute('aria-valuetext', i18nText(this.rows[row]?.label ?? ''))
    this.options.onRow()
  }

  private halt(): void {
    clearTimeout(this.timer)
    cancelAnimationFrame(this.frame)
    this.timer = this.frame = 0
  }

  /** Runs to a place, ever slower. */
  private run(goal: number, ms: number): void {
    this.halt()
    this.goal = goal
    const way = goal - this.at
    const start = performance.now()
    const jumps = still()
    const step = (now: number) => {
      const left = jumps ? 0 : 1 - limit((now - start) / ms, 0, 1)
      this.at = goal - way * left ** 4
      this.draw()
      this.frame = left ? requestAnimationFrame(step) : 0
      if (left) return
      this.put(this.row)
      this.options.onRest()
    }
    this.frame = requestAnimationFrame(step)
  }

  private onMouse(down: MouseEvent): void {
    if (down.button) return
    const hand = this.hold(down.clientY, down.timeStamp)
    const move = (event: MouseEvent) => {
      if (event.buttons) hand.move(event.clientY, event.timeStamp)
      else end(event)
    }
    const end = (event: MouseEvent) => {
      window.removeEventListener('mousemove', move)
      window.removeEventListener('mouseup', end)
      hand.letGo(event.timeStamp)
    }
    window.addEventListener('mousemove', move)
    window.addEventListener('mouseup', end)
  }

  /** A hand is laid on the wheel: it pulls it along, and lets it run on. */
  private hold(y: number, at: number): Hand {
    this.turned = this.moving
    this.halt()
    this.held = true
    const from = this.at
    let moves = [{ y, at }]
    return {
      move: (now: number, time: number) => {
        if (!this.held || (!this.turned && Math.abs(now - y) < 4)) return
        this.turned = true
        moves = [...moves.slice(-9), { y: now, at: time }]
        this.at = pulled(from + (y - now) / WS_RH, this.last)
        this.draw()
      },
      letGo: (time: number) => {
        if (!this.held) return
        this.held = false
        if (!this.turned) return
        const { goal, ms } = runOn(this.at, -speedOf(moves, time) / WS_RH, this.last)
        this.run(goal, ms)
      },
    }
  }

  private onClick(event: MouseEvent): void {
    if (this.turned) return
    const { top, height } = this.el.getBoundingClientRect()
    this.roll(Math.round((event.clientY - top - height / 2) / WS_RH))
  }

  private onWheel(event: WheelEvent): void {
    if (event.ctrlKey || !this.rows.length) return
    event.preventDefault()
    if (isNotch(event)) {
      this.roll(Math.sign(event.deltaY))
      return
    }
    this.halt()
    this.at = this.within(this.at + event.deltaY / WS_RH)
    this.draw()
    // a slow mouse reports a tenth of a row, and means a whole one
    const goal = this.within(Math.round(this.at + 0.4 * Math.sign(event.deltaY)))
    this.timer = window.setTimeout(() => this.run(goal, 200), 120)
  }

  private onKey(event: KeyboardEvent): void {
    if (event.ctrlKey || event.altKey || event.metaKey) return
    const steps = this.stepsOf(event)
    if (steps === undefined) return
    event.preventDefault()
    this.roll(steps)
  }

  private stepsOf({ key, timeStamp }: KeyboardEvent): number | undefined {
    if (key === 'ArrowUp') return -1
    if (key === 'ArrowDown') return 1
    if (key === 'PageUp') return -PAGE
    if (key === 'PageDown') return PAGE
    if (key === 'Home') return -this.row
    if (key === 'End') return this.rows.length - 1 - this.row
    if (!/^\d$/.test(key)) return undefined
    const values = this.rows.map(row => row.value)
    const before = timeStamp - this.typed.at < 1000 ? this.typed.digits : ''
    const digits = rowOfNumber(values, before + key) < 0 ? key : before + key
    this.typed = { digits, at: timeStamp }
    const row = rowOfNumber(values, digits)
    return row < 0 ? undefined : row - this.row
  }
}
