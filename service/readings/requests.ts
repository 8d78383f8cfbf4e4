/** Requests for an hour with an expert, or for a name. They go as letters to the people who answer them; none is kept. */
import { asRecord } from '../../src/base/storage.ts'
import { CONTACT_TYPES, LONGEST, PURPOSES, qwNmSurOk, qwXpCheck } from '../../src/reading/contact.ts'
import { flag, language, line, oneOf, text } from '../http/fields.ts'
import { countDown, countUp } from '../http/limits.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { DAY } from '../http/times.ts'

/** So many may wait for an answer at a time. */
const OPEN = 3
const ANSWERED_WITHIN = 3 * DAY
/** The route itself refuses what is longer than any form lets through; what is a little too long gets its own answer. */
const ANY = text(4000)

const contactType = oneOf(...CONTACT_TYPES)
const COMMON = { contactType, contact: ANY, agree: flag, lang: language, plat: line(12), chart: chartLine }

/** While somebody waits for an answer they ask for the same, whatever device they ask from. */
const once = {
  content: ({ lang, plat, ...asked }: Record<string, unknown>) => Object.entries(asked),
  lasts: ANSWERED_WITHIN,
}

const no = (error: string, message: string) => refuse(400, error, message)

/** The chart on one line. */
function chartLine(value: unknown): string {
  const { gans, zhis, gender, hu, tst } = asRecord(value)
  const signs = (list: unknown) => (Array.isArray(list) ? list.slice(0, 4).map(sign => line(1)(sign, 'chart')) : [])
  const branches = signs(zhis)
  const pillars = signs(gans).map((stem, i) => (i === 3 && hu === true ? '—' : stem + (branches[i] ?? '')))
  const sex = gender === 1 ? '乾造' : gender === 0 ? '坤造' : ''
  return [pillars.join(' '), sex, tst === 'clock' && '按钟表时间'].filter(Boolean).join(' · ')
}

type Asked = Pick<Call<'user'>, 'store' | 'user' | 'post' | 'config' | 'now'> & {
  body: { contactType: (typeof CONTACT_TYPES)[number]; agree: boolean } & Record<
    'contact' | 'lang' | 'plat' | 'chart',
    string
  >
}

/** Sends a request on; `lines` is what it says beside contact and chart. */
async function ask(call: Asked, service: 'expert' | 'naming', subject: string, lines: string[]) {
  const { store, user, post, body, now } = call
  const { contactType: type, agree, lang, plat, chart } = body
  const config = await call.config(service)
  if (config.on === false || (!asRecord(config.title).zh && !asRecord(config.title).en))
    throw refuse(403, 'off', '该服务暂未开放 · Not available')
  const contact = qwXpCheck(type, body.contact)
  if (!contact) throw no('bad_contact', '联系方式格式不对 · That contact looks wrong')
  if (!agree) throw no('agree_required', '请先勾选知悉声明 · Please tick the notice first')
  const waiting = `requests ${service} ${user.id}`
  const { times } = await countUp(store, waiting, ANSWERED_WITHIN, now())
  const about = [
    `联系方式：${type} ${contact}`,
    `语言：${lang}`,
    `平台：${plat || '—'}`,
    `盘：${chart}`,
    `用户：${user.id}`,
  ]
  try {
    if (times > OPEN) throw refuse(429, 'quota', '已有预约在处理 · A request is in progress already')
    await post.send({ to: post.desk, subject, text: [...lines, ...about].join('\n') })
  } catch (error) {
    await countDown(store, waiting)
    throw error
  }
  const durations = asRecord(config.duration)
  return { ok: true as const, within: String(durations[lang] ?? (lang === 'tw' ? durations.zh : '') ?? '') }
}

export const requests: Route[] = [
  route('POST /expert/request', {
    by: 'user',
    takes: { ...COMMON, question: ANY },
    once,
    async answer(call) {
      const { question } = call.body
      if (question.length > LONGEST.question) throw no('too_long', '问题最多 200 字 · Up to 200 characters')
      return ask(call, 'expert', '预约专家解读', [`问题：${question || '（没有写）'}`])
    },
  }),

  route('POST /naming/request', {
    by: 'user',
    takes: { ...COMMON, purpose: ANY, scene: ANY, surname: ANY, prefs: ANY },
    once,
    async answer(call) {
      const { purpose, scene, surname, prefs } = call.body
      if (!PURPOSES.some(known => known === purpose))
        throw no('bad_purpose', '请选择起名用途 · Please choose a purpose')
      if (!qwNmSurOk(surname)) throw no('bad_surname', '姓氏请填 1–4 个汉字或字母 · Surname: 1–4 characters')
      if (scene.length > LONGEST.scene || prefs.length > LONGEST.prefs) throw no('too_long', '写得太长了 · Too long')
      const lines = [`用途：${purpose}`, `姓氏：${surname}`, `场景：${scene}`, `偏好：${prefs}`]
      return ask(call, 'naming', '申请起名', lines)
    },
  }),
]
