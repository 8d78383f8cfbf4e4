/** Answers that somebody finds wrong or harmful. They go as a letter to the people behind the app. */
import { line, oneOf, text } from '../http/fields.ts'
import { refuse } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { HOUR } from '../http/times.ts'
import { sql } from '../store/sql.ts'
import { wordsOf } from './threads.ts'

const reason = oneOf('wrong', 'harmful', 'privacy', 'other')
const REASONS = { wrong: '内容错误', harmful: '有害或不当', privacy: '泄露隐私', other: '其他' }

export const reports: Route[] = [
  route('POST /ai/report', {
    by: 'user',
    takes: { usageId: line(40), reason, note: text(500), q: text(2000), a: text(6000) },
    limits: [{ times: 30, per: HOUR, by: 'user' }],
    async answer(call) {
      const { store, post, user, body } = call
      const turn = await store.one<{ words: string | null; reported: boolean }>(
        sql`select words, reported from ai_turns where id = ${body.usageId} and owner = ${user.id}`,
      )
      if (!turn) throw refuse(404, 'unavailable', '这条回答已不在了 · This answer is gone')
      if (turn.reported) throw refuse(409, 'already_reported', '已经举报过了 · Already reported')
      const [question, answer] = (turn.words && wordsOf(call, turn.words)) || [body.q, body.a]
      const told = [`原因：${REASONS[body.reason]}`, `编号：${body.usageId}`, `用户：${user.id}`, body.note]
      await post.send({
        to: post.desk,
        subject: '有人举报了小助理的一条回答',
        text: [told.filter(Boolean).join('\n'), `问：${question}`, `答：${answer}`].join('\n\n'),
      })
      await store.all(sql`update ai_turns set reported = true where id = ${body.usageId}`)
      return { ok: true }
    },
  }),
]
