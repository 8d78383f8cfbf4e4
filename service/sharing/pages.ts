/**
 * The pages that shared links and the codes on pictures lead to. They say who sends what and open the app with that
 * person as referrer; a messenger that shows a preview of the link reads the same words.
 */
import { createHash } from 'node:crypto'
import { html, type Markup, raw } from '../../src/base/html.ts'
import { QW_JQ_EN, QW_JQ_IDS, QW_JQ_NAMES, type TermId } from '../../src/calendar/terms.ts'
import type { Lang, ShareTarget } from '../../src/cloud/wire.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { sql } from '../store/sql.ts'
import { linkTarget } from './links.ts'
import STYLE from './pages.css?raw'

type Texts = Readonly<Record<Lang, string>>

const NAME: Texts = { zh: '青梧道', tw: '青梧道', en: 'QingWu Dao' }
const SLOGAN: Texts = { zh: '借五行，识本心', tw: '借五行，識本心', en: 'Know your heart through the five elements' }
const OPEN: Texts = { zh: '打开青梧道', tw: '打開青梧道', en: 'Open QingWu Dao' }
const CODE: Texts = { zh: '分享码', tw: '分享碼', en: 'Share code' }
const CODE_NOTE: Texts = {
  zh: '注册时会自动填上，也可以自己填。',
  tw: '註冊時會自動填上，也可以自己填。',
  en: 'It is filled in for you when you sign up.',
}
const GONE: Texts = {
  zh: '这个链接不认识了，青梧道还在。',
  tw: '這個連結不認識了，青梧道還在。',
  en: 'This link is not known any more. QingWu Dao is still here.',
}

/** What each kind of link says. */
const WORDS: Readonly<Record<string, Texts>> = {
  invite: { zh: '一位朋友请你来坐坐', tw: '一位朋友請你來坐坐', en: 'A friend has invited you' },
  share: {
    zh: '朋友排了一张盘，你也排一张看看',
    tw: '朋友排了一張盤，你也排一張看看',
    en: 'A friend has cast a chart. Cast yours',
  },
  bday: {
    zh: '生日那天，五行也有几句话要说',
    tw: '生日那天，五行也有幾句話要說',
    en: 'On a birthday the five elements have a word to say',
  },
  content: {
    zh: '朋友读到一段，想给你也看看',
    tw: '朋友讀到一段，想給你也看看',
    en: 'A friend has read something and thought of you',
  },
  jq: { zh: '二十四节气，交节精确到秒', tw: '二十四節氣，交節精確到秒', en: 'All 24 solar terms, timed to the second' },
}

/** The title of a link, with the solar term that it is about. */
function titleOf({ kind, params }: ShareTarget, lang: Lang): string {
  const term = QW_JQ_IDS.indexOf(params.jq as TermId)
  if (term < 0) return WORDS[Object.hasOwn(WORDS, kind) ? kind : 'invite']![lang]
  const name = lang === 'en' ? QW_JQ_EN[term] : QW_JQ_NAMES[term]
  return [name, params.y].filter(Boolean).join(' · ')
}

/** Where the app opens what the link is about, in the reader's language if they are new there. */
function addressOf({ params }: ShareTarget, lang: Lang): string {
  const query = new URLSearchParams(Object.entries(params).map(([key, value]) => [key, String(value)]))
  if (lang !== 'zh') query.set('lang', lang)
  return String(query) ? `/?${query}` : '/'
}

export const pages: Route[] = [
  route('GET /s/:code', {
    async answer(call) {
      const target = await linkTarget(call.store, call.param('code'))
      return target ? sharePage(call, target) : gone(langOf(call))
    },
  }),

  route('GET /u/:code', {
    async answer(call) {
      const ref = call.param('code').toUpperCase()
      const known = await call.store.one(sql`select id from users where share_code = ${ref}`)
      return known ? sharePage(call, { kind: 'invite', params: { ref } }) : gone(langOf(call))
    },
  }),
]

function sharePage(call: Call, target: ShareTarget): Response {
  const language = langOf(call)
  const { ref = '' } = target.params
  const code = /^[2-9A-HJKMNP-Z]{6}$/.test(ref) && ref
  return page(language, titleOf(target, language), addressOf(target, language), code)
}

/** The first language of the browser's list that the app has. */
function langOf({ header }: Pick<Call, 'header'>): Lang {
  const [first = ''] = /\b(?:zh|en)(?:-\w+)*/i.exec(header('Accept-Language')) ?? []
  if (/^en/i.test(first)) return 'en'
  return /-(tw|hk|mo|hant)/i.test(first) ? 'tw' : 'zh'
}

const gone = (language: Lang) => page(language, GONE[language], '/', false, 404)

function page(lang: Lang, title: string, address: string, code: string | false, status = 200): Response {
  const style = STYLE.trim()
  const body: Markup = html`<!doctype html>
<html lang="${{ zh: 'zh-Hans', tw: 'zh-Hant', en: 'en' }[lang]}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<title>${title} · ${NAME[lang]}</title>
<meta name="description" content="${SLOGAN[lang]}">
<meta property="og:title" content="${title}">
<meta property="og:site_name" content="${NAME[lang]}">
<meta property="og:description" content="${SLOGAN[lang]}">
<link rel="icon" type="image/svg+xml" href="/icon.svg">
<style>${raw(style)}</style>
</head>
<body><main>
<svg viewBox="0 0 240 200" aria-hidden="true"><path d="M18 124Q120 26 222 124Q120 222 18 124Z" fill="none" stroke="currentColor" stroke-width="13" stroke-linejoin="round"/><circle cx="120" cy="124" r="31" fill="currentColor"/><path d="M120 46V14M68 58 54 30M172 58 186 30" fill="none" stroke="currentColor" stroke-width="12" stroke-linecap="round"/></svg>
<h1>${title}</h1>
<p>${NAME[lang]} · ${SLOGAN[lang]}</p>
<a href="${address}">${OPEN[lang]}</a>
${code && html`<p class="code">${CODE[lang]} <b>${code}</b><small>${CODE_NOTE[lang]}</small></p>`}
</main></body></html>`
  const hash = createHash('sha256').update(style).digest('base64')
  const headers = {
    'Content-Type': 'text/html; charset=utf-8',
    'Content-Security-Policy': `default-src 'none'; img-src 'self'; style-src 'sha256-${hash}'`,
    'Cache-Control': 'no-cache',
    Vary: 'Accept-Language',
  }
  return new Response(body.toString(), { status, headers })
}
