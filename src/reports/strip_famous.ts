/** Takes the chapter of famous people out of a reading: of its text, or of what is on the page. */
export function qwStripFamous<T extends string | Element>(target: T): T {
  if (typeof target !== 'string') {
    for (const card of Array.from(target.querySelectorAll('.bj-fm'))) {
      const chapter = card.closest('.bj-sec')
      ;(chapter && target.contains(chapter) ? chapter : card).remove()
    }
    return target
  }
  const holder = document.createElement('template')
  holder.innerHTML = target
  const inside = document.createElement('div')
  inside.append(holder.content)
  return qwStripFamous(inside).innerHTML as T
}
