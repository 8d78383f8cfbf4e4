/** What users write to the people behind the app: kept, and sent on as a letter with a receipt to the user. */
import { line, text } from '../http/fields.ts'
import { countDown, countUp } from '../http/limits.ts'
import { refuse } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { DAY, HOUR, MINUTE } from '../http/times.ts'
import { received } from '../post/letters.ts'
import { randomText, randomToken } from '../store/seal.ts'
import { sql } from '../store/sql.ts'

/** Whoever writes needs longer than this, and programs don't wait. */
const YOUNGEST = 3000
const OLDEST = 20 * MINUTE
const A_DAY = 10

export const feedback: Route[] = [
  route('GET /feedback/token', {
    by: 'user',
    limits: [{ times: 120, per: HOUR, by: 'user' }],
    async answer({ seal, now, user }) {
      const made = `${now()}.${randomToken()}`
      return { tok: `${made}.${seal(`feedback ${made} ${user.id}`)}` }
    },
  }),

  route('POST /feedback', {
    by: 'user',
    takes: {
      text: text(2000),
      tok: line(300),
      hp: text(200),
      page: line(40),
      ver: line(20),
      lang: line(8),
      plat: line(12),
    },
    once: { content: ({ text }) => [text.trim()], lasts: DAY },
    async answer({ store, seal, now, user, body, post }) {
      const { tok, hp, page, ver, lang, plat } = body
      const [made = '', secret = '', sign = ''] = tok.split('.')
      const age = now() - Number(made)
      const form = `feedback ${secret}`
      if (hp || sign !== seal(`feedback ${made}.${secret} ${user.id}`) || age > OLDEST)
        throw refuse(400, 'bad_token', '请再发送一次 · Please send once more')
      if (age < YOUNGEST) throw refuse(400, 'too_fast', '提交太快了 · Too fast')
      const said = body.text.trim()
      if (said.length < 10) throw refuse(400, 'too_short', '内容太短 · Too short')
      if (said.length > 500) throw refuse(400, 'too_long', '最多 500 字 · Up to 500 characters')
      if ((await countUp(store, form, OLDEST, now())).times > 1)
        throw refuse(400, 'bad_token', '请再发送一次 · Please send once more')
      const { times } = await countUp(store, `feedback by ${user.id}`, DAY, now())
      if (times > A_DAY) {
        // the form stays good: some apps send it once more before they say why
        await countDown(store, form)
        throw refuse(429, 'quota', '今天提交得有点多了 · Too many submissions for now')
      }

      const day = new Date(now()).toISOString().slice(0, 10).replaceAll('-', '')
      const about = `${page} · v${ver} · ${lang} · ${plat}`
      const keep = (ticket: string) =>
        store.one<{ ticket: string }>(sql`
          insert into feedback values (${ticket}, ${user.id}, ${now()}, ${said}, ${about})
          on conflict do nothing returning ticket`)
      let kept: { ticket: string } | undefined
      // a number that is taken makes the next one longer
      for (let digits = 4; !kept; digits++) kept = await keep(`${day}-${randomText(digits, '23456789')}`)
      const { ticket } = kept
      const told = `${said}\n\n${about}\n用户：${user.id} ${user.email}`
      // it is kept: a letter that fails is no reason to write it once more
      const send = (letter: Parameters<typeof post.send>[0]) =>
        post.send(letter).then(
          () => true,
          error => {
            console.error('feedback:', error.message)
            return false
          },
        )
      await send({ to: post.desk, subject: `意见反馈 ${ticket}`, text: told })
      const receipt = user.email && user.verified && !user.email_opt_out
      return { ok: true, ticket, mailed_user: !!receipt && (await send(received(user.email, user.lang, ticket, said))) }
    },
  }),

  // Who has looked for the people behind the app, and how far they came.
  route('POST /support/lead', {
    by: 'user',
    takes: { ctx: line(12), act: line(12), plat: line(12), ver: line(24) },
    limits: [{ times: 60, per: DAY, by: 'user' }],
    async answer({ store, user, now, body: { ctx, act, plat, ver } }) {
      await store.all(sql`insert into support_leads values (${user.id}, ${now()}, ${ctx}, ${act}, ${plat}, ${ver})`)
      return { ok: true }
    },
  }),
]
