/**
 * One wheel of the picker: rows that roll under a band. It knows nothing of what they mean. Fingers and trackpads use
 * the browser's own scrolling with its snapping, the one thing that stays smooth on old phones; mouse and keys are
 * added here.
 */
import { html, type Markup, raw, setHtml } from '../../base/html.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { i18nText } from '../../i18n/text.ts'
import { copiesOf, homePlace, isNotch, landing, limit, rowOfNumber, SLOWING, WS_RH } from './wheel_rules.ts'

export interface WheelRow {
  value: string
  label: string
}

interface ColumnOptions {
  /** For assistive technology. */
  name: string
  endless: boolean
  draw: (label: string) => Markup | string
  /** Another row has come under the band. */
  onRow: () => void
  /** A turn has ended. */
  onRest: () => void
}

/** Browsers that do not tell the end of a turn: it has ended after so many ms without movement. */
const PAUSE = 250
/** The slowing of a step by key, notch or tap. */
const STEP = 70
/** A jump over more rows starts that near to its end. */
const FAR = 10
const PAGE = 5

export class WheelColumn {
  readonly el = document.createElement('div')
  rows: readonly WheelRow[] = []
  private readonly list = document.createElement('div')
  private copies = 1
  /** The row that is drawn as the chosen one. */
  private lit: Element | undefined
  /** A finger or the mouse is on it. */
  private held = false
  private dragged = false
  /** Waits for the end of a turn. */
  private timer = 0
  /** The next frame of a turn that we make ourselves, and where that ends. */
  private frame = 0
  private goal = 0
  /** Where it was last put; a scroll event from there is our own. */
  private rest = 0
  private typed = { digits: '', at: 0 }

  constructor(private readonly options: ColumnOptions) {
    const { el, list } = this
    el.className = 'ws-col'
    el.tabIndex = 0
    el.setAttribute('role', 'spinbutton')
    el.setAttribute('aria-label', options.name)
    list.setAttribute('aria-hidden', 'true')
    el.append(list)
    const passive = { passive: true }
    el.addEventListener('touchstart', () => this.hold(), passive)
    for (const end of ['touchend', 'touchcancel']) el.addEventListener(end, () => this.release(), passive)
    el.addEventListener('scroll', () => this.onScroll(), passive)
    el.addEventListener('scrollend', () => this.timer && this.settle())
    el.addEventListener('mousedown', event => !event.button && this.drag(event))
    el.addEventListener('click', event => !this.dragged && this.onTap(event))
    el.addEventListener('wheel', event => this.onWheel(event), { passive: false })
    el.addEventListener('keydown', event => this.onKey(event))
  }

  /** The row under the band; of a turn that we make ourselves, the one at its end. */
  get row(): number {
    return this.rows.length ? mod(this.place, this.rows.length) : 0
  }

  get shown(): WheelRow | undefined {
    return this.rows[this.row]
  }

  /** Whether the user is turning it. */
  get moving(): boolean {
    return this.held || this.timer > 0 || this.frame > 0 || !this.atRest()
  }

  fill(rows: readonly WheelRow[]): void {
    this.rows = rows
    this.copies = copiesOf(rows.length, this.options.endless)
    this.lit = undefined
    const once = rows.map(row => html`<i>${this.options.draw(row.label)}</i>`).join('')
    setHtml(this.list, raw(once.repeat(this.copies)))
    this.el.setAttribute('aria-valuemin', '1')
    this.el.setAttribute('aria-valuemax', String(rows.length))
  }

  /** Shows a row at once; in an endless wheel the one in the middle, so that there is way left on both sides. */
  put(row: number): void {
    this.halt()
    this.rest = homePlace(row, this.rows.length, this.copies) * WS_RH
    if (!this.atRest()) this.el.scrollTop = this.rest
    this.paint()
  }

  /** Rolls on by so many rows, as far as there are any. */
  roll(steps: number): void {
    const { place, row, rows, copies } = this
    if (!rows.length || !steps) return
    const home = homePlace(row, rows.length, copies)
    const goal = limit(home + steps, 0, rows.length * copies - 1) * WS_RH
    const from = this.el.scrollTop + (home - place) * WS_RH
    this.glide(goal, STEP, goal + limit(from - goal, -FAR * WS_RH, FAR * WS_RH))
  }

  /** Ends every turn where it stands, our own ones at their end. */
  stop(): void {
    if (this.frame) this.el.scrollTop = this.goal
    this.held = false
    this.halt()
  }

  /** A wheel that cannot be turned for now. */
  lock(on: boolean): void {
    this.el.tabIndex = on ? -1 : 0
    this.el.setAttribute('aria-disabled', String(on))
  }

  private get place(): number {
    return this.placeAt(this.frame ? this.goal : this.el.scrollTop)
  }

  private placeAt(offset: number): number {
    return limit(Math.round(offset / WS_RH), 0, Math.max(0, this.rows.length * this.copies - 1))
  }

  private atRest(): boolean {
    return Math.abs(this.el.scrollTop - this.rest) <= 1
  }

  private paint(): void {
    const place = this.placeAt(this.el.scrollTop)
    const item = this.list.children[place]
    if (item === this.lit) return
    this.lit?.classList.remove('on')
    item?.classList.add('on')
    this.lit = item
    const row = mod(place, this.rows.length)
    this.el.setAttribute('aria-valuenow', String(row + 1))
    this.el.setAttribute('aria-valuetext', i18nText(this.rows[row]?.label ?? ''))
    this.options.onRow()
  }

  private onScroll(): void {
    this.paint()
    const ours = this.frame > 0 || (!this.timer && this.atRest())
    if (!this.held && !ours) this.pause()
  }

  private hold(): void {
    this.halt()
    this.held = true
  }

  private release(): void {
    this.held = false
    this.pause()
  }

  private pause(): void {
    clearTimeout(this.timer)
    this.timer = window.setTimeout(() => this.settle(), PAUSE)
  }

  private settle(): void {
    if (this.held || !this.el.isConnected) return
    this.put(this.row)
    this.options.onRest()
  }

  private halt(): void {
    clearTimeout(this.timer)
    cancelAnimationFrame(this.frame)
    this.timer = this.frame = 0
    this.el.classList.remove('free')
  }

  /** Rolls to an offset, ever slower. */
  private glide(goal: number, slowing: number, from = this.el.scrollTop): void {
    this.halt()
    this.goal = goal
    this.el.classList.add('free')
    const start = performance.now()
    const still = matchMedia('(prefers-reduced-motion: reduce)').matches
    const step = (now: number) => {
      const left = still ? 0 : (from - goal) * Math.exp(-Math.max(0, now - start) / slowing)
      const ended = Math.abs(left) < 1
      this.el.scrollTop = ended ? goal : goal + left
      this.frame = ended ? 0 : requestAnimationFrame(step)
      if (ended) this.settle()
    }
    this.frame = requestAnimationFrame(step)
  }

  /** The mouse pulls the wheel along and lets it run on. */
  private drag(down: MouseEvent): void {
    this.hold()
    this.dragged = false
    const top = this.el.scrollTop
    let last = down
    let speed = 0
    const move = (event: MouseEvent) => {
      if (!event.buttons) return end(event)
      if (!this.dragged && Math.abs(event.clientY - down.clientY) < 4) return
      this.dragged = true
      this.el.classList.add('free')
      this.el.scrollTop = top + down.clientY - event.clientY
      speed = (last.clientY - event.clientY) / Math.max(1, event.timeStamp - last.timeStamp)
      last = event
    }
    const end = (event: MouseEvent) => {
      window.removeEventListener('mousemove', move)
      window.removeEventListener('mouseup', end)
      if (!this.held) return
      this.release()
      // a mouse that has stood still throws nothing
      if (event.timeStamp - last.timeStamp > 60) speed = 0
      const place = landing(this.el.scrollTop, speed, this.rows.length * this.copies)
      if (this.dragged) this.glide(place * WS_RH, SLOWING)
    }
    window.addEventListener('mousemove', move)
    window.addEventListener('mouseup', end)
  }

  private onTap(event: MouseEvent): void {
    const middle = this.el.getBoundingClientRect().top + this.el.clientHeight / 2
    this.roll(Math.round((event.clientY - middle) / WS_RH))
  }

  private onWheel(event: WheelEvent): void {
    if (event.ctrlKey || !isNotch(event)) return
    event.preventDefault()
    this.roll(Math.sign(event.deltaY))
  }

  private onKey(event: KeyboardEvent): void {
    if (event.ctrlKey || event.altKey || event.metaKey || this.el.getAttribute('aria-disabled') === 'true') return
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
