/** Server-sent events, read while they arrive. */
import { parseJson } from './storage.ts'

/** What one response has left unread. */
export interface EventStream {
  tail: string
}

/**
 * Takes a piece of the response, cut anywhere, and hands on every event that is whole: its name and its data, which are
 * JSON; others are passed over. An empty line at the end delivers a last event without one.
 */
export function readEvents(stream: EventStream, text: string, each: (name: string, data: unknown) => void): void {
  const blocks = (stream.tail + text).split(/\r?\n\r?\n/)
  stream.tail = blocks.pop()!
  for (const block of blocks) {
    let name = 'message'
    const lines: string[] = []
    for (const line of block.split(/\r?\n/)) {
      const [, field, value = ''] = /^([^:]+)(?:: ?([\s\S]*))?$/.exec(line) ?? []
      if (field === 'event') name = value
      if (field === 'data') lines.push(value)
    }
    const data = parseJson(lines.join('\n'))
    if (data !== undefined) each(name, data)
  }
}
