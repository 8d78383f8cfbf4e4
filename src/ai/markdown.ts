/**
 * The few marks that an answer may use: **bold**, list items, numbered ones, paragraphs. An answer is outside text:
 * everything else in it stays text.
 */
import { html, type Markup } from '../base/html.ts'

const ITEM = /^\s*[-•*·]\s+(\S.*)$/
const NUMBERED = /^\s*\d+[.、)]\s*(\S.*)$/

const words = (line: string): Markup =>
  html`${line.split(/\*\*([^*]+)\*\*/).map((part, i) => (i % 2 ? html`<b>${part}</b>` : part))}`

/** The answer as elements that follow each other, each as its own markup: while it grows only the last ones change. */
export function qwAiMd(text: string): string[] {
  const blocks: string[] = []
  let list: { tag: 'ul' | 'ol'; items: Markup[] } | undefined
  const close = () => {
    if (list?.tag === 'ul') blocks.push(String(html`<ul>${list.items}</ul>`))
    if (list?.tag === 'ol') blocks.push(String(html`<ol>${list.items}</ol>`))
    list = undefined
  }
  for (const line of text.split(/\r?\n/)) {
    const item = ITEM.exec(line)
    const found = item ?? NUMBERED.exec(line)
    if (!found) {
      close()
      if (line.trim()) blocks.push(String(html`<p>${words(line)}</p>`))
      continue
    }
    const tag = item ? 'ul' : 'ol'
    if (list?.tag !== tag) close()
    list ??= { tag, items: [] }
    list.items.push(html`<li>${words(found[1]!)}</li>`)
  }
  close()
  return blocks
}

/** The text of an answer that still grows, without the marks that it has only begun; bold begins at once. */
export function asYet(text: string): string {
  const line = text.slice(text.lastIndexOf('\n') + 1)
  const whole = text.slice(0, text.length - line.length)
  // one that would have closed a bold word is put back below
  const said = line.replace(/\*+$/, '')
  if (/^\s*([-•·]|\d+[.、)]?)?\s*$/.test(said)) return whole
  return whole + said + (said.split('**').length % 2 ? '' : '**')
}
