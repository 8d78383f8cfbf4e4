/** What was said before a question, as the model gets it. */
import { asRecord, asText } from '../../src/base/storage.ts'
import type { AiMessageSent } from '../../src/cloud/wire.ts'
import type { Field } from '../http/fields.ts'
import { refuse } from '../http/refusal.ts'
import type { Model, Tools } from '../http/route.ts'
import { LIMITS } from './access.ts'

const bad = () => refuse(400, 'bad_messages', '请求格式不对 · The messages are not valid')

/** The conversation that a device sends along; the question is the last of it. */
export const messages: Field<AiMessageSent[]> = value => {
  if (!Array.isArray(value) || !value.length) throw bad()
  const sent = value.map((entry): AiMessageSent => {
    const { role, content, rid, sig } = asRecord(entry)
    if ((role !== 'user' && role !== 'assistant') || typeof content !== 'string') throw bad()
    return { role, content, rid: asText(rid), sig: asText(sig) }
  })
  const question = sent[sent.length - 1]!
  if (question.role !== 'user' || !question.content.trim()) throw bad()
  if (question.content.length > LIMITS.maxInChars) throw refuse(400, 'too_long', '问题太长了 · Too long')
  return sent
}

/** The proof that an answer was given here. */
export function signature({ seal }: Pick<Tools, 'seal'>, usageId: string, answer: string): string {
  return seal(`answer ${usageId} ${answer}`)
}

type Said = Parameters<Model>[0][number]

/**
 * The latest exchanges within the limits. Only what carries our signature counts as said by the assistant; of an answer
 * that was stopped, which has none, the model hears from the user. Roles alternate, as some models insist on.
 */
export function history(tools: Pick<Tools, 'seal'>, sent: readonly AiMessageSent[]): Said[] {
  let from = Math.max(0, sent.length + 1 - 2 * LIMITS.maxTurns)
  const length = () => sent.slice(from, -1).reduce((sum, { content }) => sum + content.length, 0)
  while (length() > LIMITS.maxHistChars || sent[from]!.role !== 'user') from++
  const said: Said[] = []
  for (const { role, content, rid = '', sig } of sent.slice(from)) {
    const ours = role === 'assistant' && sig === signature(tools, rid, content)
    const next: Said = ours || role === 'user' ? { role, content } : { role: 'user', content: `（没说完：${content}）` }
    const last = said[said.length - 1]
    if (last?.role === next.role) said[said.length - 1] = { ...last, content: `${last.content}\n${next.content}` }
    else said.push(next)
  }
  return said
}
