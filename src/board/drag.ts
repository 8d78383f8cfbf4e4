/** Pressing something and moving it: finger and mouse alike. iOS 12 knows no other events. */

export interface Point {
  x: number
  y: number
}

export interface Drag {
  move(to: Point): void
  /** Let go, or interrupted. */
  end(): void
}

/** Asks `begin` at each press on an element; null leaves the press alone. The page is not scrolled by what is dragged. */
export function onDrag(el: HTMLElement, begin: (at: Point, target: Element) => Drag | null): void {
  const pointOf = ({ clientX, clientY }: { clientX: number; clientY: number }): Point => ({ x: clientX, y: clientY })
  let drag: Drag | null = null
  const end = () => {
    drag?.end()
    drag = null
  }
  const touched = (event: TouchEvent) => {
    end()
    const [touch, more] = Array.from(event.touches)
    if (touch && !more && event.target instanceof Element) drag = begin(pointOf(touch), event.target)
    // no scrolling, and no mouse that repeats the finger
    if (drag && event.cancelable) event.preventDefault()
  }
  el.addEventListener('touchstart', touched, { passive: false })
  el.addEventListener('touchmove', ({ touches }) => drag?.move(pointOf(touches[0]!)), { passive: true })
  el.addEventListener('touchend', end)
  el.addEventListener('touchcancel', end)

  const moved = (event: MouseEvent) => drag?.move(pointOf(event))
  const released = () => {
    window.removeEventListener('mousemove', moved)
    window.removeEventListener('mouseup', released)
    end()
  }
  el.addEventListener('mousedown', event => {
    if (event.button !== 0 || !(event.target instanceof Element)) return
    drag = begin(pointOf(event), event.target)
    if (!drag) return
    event.preventDefault()
    window.addEventListener('mousemove', moved)
    window.addEventListener('mouseup', released)
  })
}
