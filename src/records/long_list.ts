/**
 * A list of thousands of rows, of which only those near the window are in the page. They are drawn in portions; what stands
 * above and below them is kept free by two empty elements.
 */
import { html, type Markup, setHtml } from '../base/html.ts'

export interface ListGroup<T> {
  /** What the group is found by (`data-group`). */
  key: string
  /** Stands above the group while its rows pass below it. */
  head?: Markup
  items: readonly T[]
}

export interface ListRows<T> {
  id(item: T): string
  draw(item: T): Markup
  /** How high a row is that nobody has seen yet, in px. */
  height(item: T): number
}

interface Section {
  key: string
  head: string
  items: readonly unknown[]
  idOf(item: unknown): string
  draw(part: readonly unknown[]): Markup
  el: HTMLElement
  above: HTMLElement
  below: HTMLElement
  /** The height of each portion: as it was when it was in the page, else as it is expected. */
  heights: number[]
  /** The portions that are in the page, and the number of the first. */
  shown: Portion[]
  from: number
}

interface Portion {
  el: HTMLElement
  /** What it was drawn from. */
  markup: string
}

/** Height of a group's head. */
const HEAD = 31
/** Rows of a portion. */
const PORTION = 5
/** So many portions may stay on either side when the page has moved on. */
const KEPT = 8

let sections: Section[] = []
let rest = 0

/**
 * Replaces the list. Groups that hold the same items as before stay in the page, and only what looks different in them is
 * drawn again. With `sameRows` every row looks as it did, so that those which keep their places need not be drawn again.
 */
export function drawList<T>(
  box: HTMLElement,
  groups: readonly ListGroup<T>[],
  rows: ListRows<T>,
  sameRows = false,
): void {
  const old = sections
  for (const section of old) measure(section)
  const top = box.getBoundingClientRect().top
  const [before, now] = [old[0], groups[0]]
  const plain = old.length === 1 && groups.length === 1 && !before!.head && !now!.head && before!.el.isConnected
  if (sameRows && plain) change(before!, now!, rows)
  else {
    sections = groups.map(group => {
      const section = sectionOf(group, rows)
      const was = old.find(({ key }) => key === group.key)
      if (was && holdsSame(was, section)) return renewed(was, section)
      if (was?.items.length === group.items.length) section.heights = was.heights
      keepFree(section)
      return section
    })
    const stays = sections.length === box.childNodes.length && sections.every(({ el }, i) => el === box.childNodes[i])
    if (!stays) {
      box.textContent = ''
      box.append(...sections.map(({ el }) => el))
    }
  }
  // first what is seen, so that the list follows every key of a search
  drawFrom(top)
  clearTimeout(rest)
  rest = window.setTimeout(() => drawNear(), 200)
}

const holdsSame = (a: Section, b: Section) =>
  a.head === b.head &&
  a.items.length === b.items.length &&
  a.items.every((item, i) => a.idOf(item) === b.idOf(b.items[i]))

/** A group that stays, with what its items say now. */
function renewed(section: Section, { items, idOf, draw }: Section): Section {
  Object.assign(section, { items, idOf, draw })
  section.shown.forEach((portion, i) => {
    const now = portionOf(section, section.from + i)
    if (String(now) === portion.markup) return
    portion.markup = String(now)
    setHtml(portion.el, now)
  })
  return section
}

const portionOf = ({ items, draw }: Section, i: number) => draw(items.slice(i * PORTION, (i + 1) * PORTION))

/** Where the row of an item stands or will stand in the window; undefined when it is not in the list. */
export function rowTop(id: string): number | undefined {
  for (const { items, idOf, heights, above, shown, from } of sections) {
    const i = items.findIndex(item => idOf(item) === id)
    if (i < 0) continue
    const [portion, row] = [Math.floor(i / PORTION), i % PORTION]
    const drawn = shown[portion - from]?.el.children[row]
    if (drawn) return drawn.getBoundingClientRect().top
    return above.getBoundingClientRect().top + sum(heights.slice(0, portion)) + (heights[portion]! * row) / PORTION
  }
  return undefined
}

/** Draws what is seen of a list that begins there, without asking the page where its parts are. */
function drawFrom(top: number): void {
  // whoever types on a phone sees half of the page
  const bottom = Math.min(window.innerHeight, window.visualViewport?.height ?? window.innerHeight)
  let y = top
  for (const section of sections) {
    if (section.head) y += HEAD
    const [from, to] = rangeOf(section.heights, -y, bottom - y)
    drawRange(section, from, to, true)
    y += sum(section.heights)
  }
}

function sectionOf<T>({ key, head = html``, items }: ListGroup<T>, rows: ListRows<T>): Section {
  const el = document.createElement('section')
  el.dataset.group = key
  setHtml(el, head)
  const [above, below] = [document.createElement('div'), document.createElement('div')]
  el.append(above, below)
  const draw = (part: readonly unknown[]) => html`${(part as readonly T[]).map(rows.draw)}`
  const idOf = rows.id as (item: unknown) => string
  const heights = heightsOf(items, rows)
  return { key, head: String(head), items, idOf, draw, el, above, below, heights, shown: [], from: 0 }
}

function heightsOf<T>(items: readonly T[], { height }: ListRows<T>): number[] {
  const heights: number[] = []
  items.forEach((item, i) => {
    const portion = Math.floor(i / PORTION)
    heights[portion] = (heights[portion] ?? 0) + height(item)
  })
  return heights
}

/** Gives a group other rows. As far as they begin with the same ones these stay in the page. */
function change<T>(section: Section, { items }: ListGroup<T>, rows: ListRows<T>): void {
  const { items: old, shown, from, heights } = section
  let same = 0
  while (same < items.length && items[same] === old[same]) same++
  // a portion that was not full may have got more
  const full = same === old.length && same === items.length ? heights.length : Math.floor(same / PORTION)
  for (const { el } of shown.splice(Math.max(0, full - from))) el.remove()
  section.items = items
  section.heights = [...heights.slice(0, full), ...heightsOf(items.slice(full * PORTION), rows)]
  if (!shown.length) section.from = 0
  keepFree(section)
}

/** Takes in the heights of the portions that are in the page. */
function measure({ shown, from, heights }: Section): void {
  shown.forEach(({ el }, i) => {
    heights[from + i] = el.offsetHeight || heights[from + i]!
  })
}

const sum = (heights: readonly number[]) => heights.reduce((all, height) => all + height, 0)

function keepFree({ above, below, heights, shown, from }: Section): void {
  above.style.height = `${sum(heights.slice(0, from))}px`
  below.style.height = `${sum(heights.slice(from + shown.length))}px`
}

/** Draws what is at most a window away; false when all of that was there. Called on every scroll. */
export function drawNear(): boolean {
  const { innerHeight } = window
  const near = sections
    .map(section => ({ section, box: section.above.getBoundingClientRect() }))
    // on a hidden screen nothing has a width
    .filter(({ box }) => box.width > 0)
    .map(({ section, box }) => ({
      section,
      range: rangeOf(section.heights, -innerHeight - box.top, 2 * innerHeight - box.top),
    }))
  return near.filter(({ section, range }) => drawRange(section, ...range)).length > 0
}

/** The portions that lie between two heights of their group: the first, and the one after the last. */
function rangeOf(heights: readonly number[], top: number, bottom: number): [from: number, to: number] {
  let [from, to, y] = [0, 0, 0]
  for (const height of heights) {
    if (y >= bottom) break
    y += height
    to++
    if (y <= top) from = to
  }
  return [from, to]
}

/**
 * Brings these portions into the page, and takes those out that are far from them. Those that are there are measured before,
 * unless that was just done: after a change the page would have to be laid out for it.
 */
function drawRange(section: Section, from: number, to: number, measured = false): boolean {
  const { shown } = section
  const end = section.from + shown.length
  if (from >= section.from && to <= end && shown.length <= to - from + 2 * KEPT) return false
  if (from === to && !shown.length) return false
  if (!measured) measure(section)
  // what is kept must join what is asked for
  const joins = from <= end && to >= section.from && from < to
  const keepFrom = joins ? Math.max(section.from, from - KEPT) : end
  const keepTo = joins ? Math.min(end, to + KEPT) : end
  for (const { el } of shown.splice(Math.max(0, keepTo - section.from))) el.remove()
  for (const { el } of shown.splice(0, keepFrom - section.from)) el.remove()
  section.from = shown.length ? keepFrom : from
  let drawn = false
  const add = (i: number, before: Element): Portion => {
    const el = document.createElement('ul')
    const markup = portionOf(section, i)
    setHtml(el, markup)
    section.el.insertBefore(el, before)
    drawn = true
    return { el, markup: String(markup) }
  }
  while (section.from > from) shown.unshift(add(--section.from, shown[0]?.el ?? section.below))
  while (section.from + shown.length < to) shown.push(add(section.from + shown.length, section.below))
  keepFree(section)
  return drawn
}
