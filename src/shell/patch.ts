/** Redrawing in place: only what differs is touched, so nothing flashes, and focus and scroll places stay. */
import type { Markup } from '../base/html.ts'
import { i18nWalk } from '../i18n/page.ts'

/**
 * Makes the inside of an element what the markup says. An element with `data-own` is drawn by somebody else once it
 * stands on the page: it keeps what is in it.
 */
export function patch(el: Element, markup: Markup): void {
  const next = document.createElement('div')
  next.innerHTML = markup.toString()
  i18nWalk(next)
  follow(el, next)
}

function follow(old: Element, next: Element): void {
  const there = Array.from(old.childNodes)
  const wanted = Array.from(next.childNodes)
  wanted.forEach((node, i) => {
    const now = there[i]
    if (!now) old.appendChild(node)
    else if (!now.isEqualNode(node)) update(now, node)
  })
  for (const extra of there.slice(wanted.length)) extra.remove()
}

function update(now: ChildNode, node: ChildNode): void {
  if (now instanceof Text && node instanceof Text) now.data = node.data
  else if (now instanceof Element && node instanceof Element && now.tagName === node.tagName && now.id === node.id) {
    for (const { name } of Array.from(now.attributes)) if (!node.hasAttribute(name)) now.removeAttribute(name)
    for (const { name, value } of Array.from(node.attributes)) {
      if (now.getAttribute(name) !== value) now.setAttribute(name, value)
    }
    if (!now.hasAttribute('data-own')) follow(now, node)
  } else now.replaceWith(node)
}
