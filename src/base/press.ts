/** Presses of finger or mouse that are under way. */

let pressed = false

const track = (kind: string, on: boolean) =>
  document.addEventListener(
    kind,
    () => {
      pressed = on
    },
    true,
  )

if (typeof document !== 'undefined') {
  track('pointerdown', true)
  track('pointerup', false)
  track('pointercancel', false)
}

/**
 * Runs once what is being tapped has got its tap. A field that is left by a tap on something else must not change the page
 * before that: what was pressed would move away or be gone when it is let go.
 */
export function afterPress(run: () => void): void {
  const soon = () => setTimeout(run)
  if (pressed) document.addEventListener('pointerup', soon, { once: true })
  else soon()
}
