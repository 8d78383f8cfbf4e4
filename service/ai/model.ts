/**
 * The model behind the assistant: any server with the chat-completions interface, which hosted and local ones share.
 * Only the fields that all of them know are sent.
 */
import { readEvents } from '../../src/base/events.ts'
import { asRecord, asText, parseJson } from '../../src/base/storage.ts'
import type { Model } from '../http/route.ts'
import { MINUTE } from '../http/times.ts'

export interface ModelServer {
  /** Up to where `/chat/completions` follows. */
  url: string
  key?: string
  model?: string
}

/** Why there is no answer, or none any more, as the app knows it. */
export class ModelFault extends Error {
  constructor(
    readonly code: 'unavailable' | 'provider_error' | 'timeout' | 'content_risk',
    why: string,
  ) {
    super(`model server: ${why}`)
  }
}

/** How long it may say nothing. */
const SILENCE = MINUTE

export function openModel({ url, key, model }: ModelServer): Model {
  const address = `${url.replace(/\/+$/, '').replace(/\/chat\/completions$/, '')}/chat/completions`
  const headers = { 'Content-Type': 'application/json', ...(key && { Authorization: `Bearer ${key}` }) }
  return async function* ask(messages, stop) {
    const silence = new AbortController()
    const wait = () => setTimeout(() => silence.abort(), SILENCE)
    let timer = wait()
    const heard = () => {
      clearTimeout(timer)
      timer = wait()
    }
    try {
      const body = JSON.stringify({ ...(model && { model }), messages, stream: true })
      const signal = AbortSignal.any([stop, silence.signal])
      const answer = await fetch(address, { method: 'POST', headers, body, signal })
      // some servers repeat the key that they refuse
      if (!answer.ok) throw refusal(answer.status, (await answer.text()).replaceAll(key || '\0', '…'))
      const streams = answer.headers.get('Content-Type')?.includes('event-stream')
      yield* aloud(streams ? pieces(answer, heard) : [said(parseJson(await answer.text()), 'message')])
    } catch (error) {
      if (stop.aborted || error instanceof ModelFault) throw error
      if (silence.signal.aborted) throw new ModelFault('timeout', 'it says nothing')
      throw new ModelFault('provider_error', String((error as Error).cause ?? error))
    } finally {
      clearTimeout(timer)
    }
  }
}

async function* pieces(answer: Response, heard: () => void): AsyncGenerator<string> {
  const stream = { tail: '' }
  const decoder = new TextDecoder()
  let found: unknown[] = []
  const read = (text: string) => {
    found = []
    readEvents(stream, text, (_, data) => found.push(data))
  }
  for await (const bytes of answer.body!) {
    heard()
    read(decoder.decode(bytes, { stream: true }))
    for (const event of found) yield said(event, 'delta')
  }
  read(`${decoder.decode()}\n\n`)
  for (const event of found) yield said(event, 'delta')
}

/** Leaves out what a model thinks before it speaks, where its server does not part the two. */
async function* aloud(all: AsyncIterable<string> | string[]): AsyncGenerator<string> {
  let kept = ''
  let speaks = false
  for await (const piece of all) {
    if (speaks) {
      yield piece
      continue
    }
    kept += piece
    const words = kept.replace(/^\s*<think>[\s\S]*?<\/think>/, '').trimStart()
    speaks = words !== '' && !'<think>'.startsWith(words.slice(0, 7))
    if (speaks) yield words
  }
}

/** The text of an event, or of a whole answer. */
function said(event: unknown, part: 'delta' | 'message'): string {
  const { error, choices } = asRecord(event)
  if (error) throw new ModelFault('provider_error', JSON.stringify(error))
  const choice = asRecord((choices as unknown[] | undefined)?.[0])
  if (choice.finish_reason === 'content_filter') throw new ModelFault('content_risk', 'filtered')
  return asText(asRecord(choice[part]).content)
}

function refusal(status: number, body: string): ModelFault {
  if (status === 400 && /content_filter|content_policy/.test(body)) return new ModelFault('content_risk', 'filtered')
  // a wrong key, a wrong address, a model that it does not have: nothing that asking again would help
  const code = [400, 401, 403, 404].includes(status) ? 'unavailable' : 'provider_error'
  return new ModelFault(code, `${status} ${body.slice(0, 300)}`)
}
