/** Segmented controls: `data-seg` names the control, `data-v` the value of each button. */
import { all } from '../base/dom.ts'

/** Selects a value in every segmented control of that name; a value that no button carries leaves none selected. */
export function setSeg(name: string, value: unknown): void {
  for (const control of all('[data-seg]')) {
    if (control.dataset.seg !== name) continue
    for (const button of all('[data-v]', control)) button.classList.toggle('on', button.dataset.v === String(value))
  }
}
