/** Segmented controls: `data-seg` names the control, `data-v` the value of each button. */
import { all } from '../base/dom.ts'

/** Selects a value in every segmented control of that name; a value that no button carries leaves none selected. */
export function setSeg(name: string, value: unknown): void {
  for (const control of all('[data-seg]')) {
    if (control.dataset.seg !== name) continue
    for (const button of all('[data-v]', control)) {
      const on = button.dataset.v === String(value)
      button.classList.toggle('on', on)
      if (button.hasAttribute('aria-pressed')) button.setAttribute('aria-pressed', String(on))
    }
  }
}

/** The value selected in the segmented control of that name, null when there is none. */
export function segVal(name: string): string | null {
  return document.querySelector<HTMLElement>(`[data-seg="${name}"] [data-v].on`)?.dataset.v ?? null
}
