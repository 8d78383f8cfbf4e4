/** Sends a file that the app has made to an e-mail address: a reading as PDF, or saved charts as CSV. */
import { createHash } from 'node:crypto'
import { isEmail } from '../accounts/checks.ts'
import { type Field, line, oneOf } from '../http/fields.ts'
import { countDown, countUp } from '../http/limits.ts'
import { Refusal, refuse } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { DAY, HOUR } from '../http/times.ts'
import { exported } from '../post/letters.ts'
import { sql } from '../store/sql.ts'

const MB = 1024 * 1024
const FILES = {
  report_pdf: { name: 'qingwu-reading', ending: '.pdf', type: 'application/pdf', most: 6 * MB, begins: '%PDF-' },
  records_csv: { name: 'qingwu-charts', ending: '.csv', type: 'text/csv', most: 3 * MB, begins: '' },
}
const kind = oneOf('report_pdf', 'records_csv')
const file: Field<Blob> = value => (value instanceof Blob ? value : new Blob())

const hashOf = async (blob: Blob) =>
  createHash('sha256')
    .update(Buffer.from(await blob.arrayBuffer()))
    .digest('hex')

const A_DAY = { user: 10, address: 5 }

export const mailExport: Route[] = [
  route('POST /mail/export', {
    by: 'user',
    upload: 7 * MB,
    takes: {
      kind,
      name: line(200),
      to: line(300),
      file,
    },
    // who sends it later again wants it to arrive again
    once: { content: async ({ to, file }) => [to.toLowerCase(), await hashOf(file)], lasts: HOUR },
    async answer({ store, user, body, post, now }) {
      const { to, file } = body
      const { ending, type, most, begins } = FILES[body.kind]
      if (!user.verified && !user.phone_verified)
        throw refuse(403, 'need_verify', '请先验证邮箱或绑定手机号 · Verify your email or phone first')
      if (!isEmail(to)) throw refuse(400, 'bad_to', '邮箱格式不对 · Please check the address')
      if (!file.size) throw refuse(400, 'empty', '文件是空的 · The file is empty')
      if (file.size > most) throw refuse(413, 'too_large', '文件太大 · The file is too large')
      const bytes = Buffer.from(await file.arrayBuffer())
      if (!bytes.toString('latin1', 0, 8).startsWith(begins) || (type === 'text/csv' && bytes.includes(0)))
        throw refuse(400, 'bad_file', '文件没通过检查 · The file did not pass checks')
      const owner = await store.one<{ id: string }>(
        sql`select id from users where lower(email) = ${to.toLowerCase()} and email <> '' and email_opt_out and id <> ${user.id}`,
      )
      if (owner) throw refuse(403, 'suppressed', '这个邮箱不收信 · This address receives no mail')

      const counts = [
        [`mails by ${user.id}`, A_DAY.user, 'export_user_cap'],
        [`mails to ${to.toLowerCase()}`, A_DAY.address, 'export_rcpt_cap'],
      ] as const
      const takeBack = () => Promise.all(counts.map(([what]) => countDown(store, what)))
      const times = await Promise.all(counts.map(([what]) => countUp(store, what, DAY, now())))
      const full = counts.findIndex(([, most], i) => times[i]!.times > most)
      if (full >= 0) {
        await takeBack()
        const [, , reason] = counts[full]!
        const { until } = times[full]!
        const retryAfter = Math.ceil((until - now()) / 1000)
        const message = '今天的发送次数已用完 · The limit of the day is reached'
        throw new Refusal(429, { message, error: 'limit', reason, retryAfter }, retryAfter)
      }
      // to strangers nobody writes under the house's name
      const own = user.verified && to.toLowerCase() === user.email.toLowerCase()
      const asked = body.name.replace(/[/\\\p{C}]/gu, '').replace(new RegExp(`\\${ending}$`, 'i'), '')
      const day = new Date(now()).toISOString().slice(0, 10).replaceAll('-', '')
      const name = `${(own && asked) || `${FILES[body.kind].name}-${day}`}${ending}`
      try {
        await post.send(exported(to, user.lang, { name, type, bytes }))
      } catch (error) {
        await takeBack()
        console.error('mail export:', (error as Error).message)
        throw refuse(503, 'unavailable', '邮件发送暂不可用 · Email is unavailable right now')
      }
      return { ok: true, to }
    },
  }),
]
