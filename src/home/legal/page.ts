/**
 * The script in the head of the legal pages. They stand beside the app's page, so that they know its language and the
 * configured brand from the storage; nothing is asked of a server.
 */
import { all, byId } from '../../base/dom.ts'
import { runSteps } from '../../base/guard.ts'
import { asRecord, local } from '../../base/storage.ts'

const LANGS = { zh: 'zh-Hans', tw: 'zh-Hant', en: 'en' } as const
type Lang = keyof typeof LANGS

const root = document.documentElement
const here = new URLSearchParams(window.location.search)
const lang = [here.get('lang'), local.read('qingwu_lang')].find(isLang) ?? 'zh'

function isLang(value: unknown): value is Lang {
  return value === 'zh' || value === 'tw' || value === 'en'
}

/** The configured name in a language, '' where none is set. */
function configuredName(of: Lang): string {
  const brand = asRecord(asRecord(local.readJson('qw_site')).brand)
  const text = (field: string) =>
    String(brand[field] ?? '')
      .replace(/[\r\n<>]/g, '')
      .trim()
      .slice(0, 30)
  if (of === 'en') return text('nameEn')
  return (of === 'tw' && text('nameTw')) || text('name')
}

/** The title of the page in its language, under the configured name. */
function title(): string {
  const words = document.querySelector<HTMLElement>(`[data-title][lang="${LANGS[lang]}"]`)?.dataset.title ?? ''
  return words
    .replace('青梧道', name => configuredName(lang) || name)
    .replace('QingWu Dao', name => configuredName('en') || name)
}

function brand(): void {
  for (const el of all('.bn')) {
    const script = el.closest('[lang]')?.getAttribute('lang')
    el.textContent = configuredName(script === 'en' ? 'en' : script === 'zh-Hant' ? 'tw' : 'zh') || el.textContent
  }
}

/** Whoever came from the app by a change of page needs a way back; the viewer inside the app has its own. */
function wayBack(): void {
  const bar = byId('back-bar')
  if (bar) bar.hidden = history.length < 2
  bar?.addEventListener('click', event => {
    event.preventDefault()
    history.back()
  })
}

/** An address names a place by its simplified anchor; the other languages have it with their own ending. */
function toAnchor(): void {
  const anchor = window.location.hash.slice(1)
  if (anchor && lang !== 'zh') byId(`${anchor}-${lang}`)?.scrollIntoView()
}

/** Links between the legal pages keep the language and the manners of the viewer, in which no step back is left behind. */
function follow(event: MouseEvent): void {
  const link = event.target instanceof Element ? event.target.closest<HTMLAnchorElement>('a[data-page]') : null
  if (!link) return
  event.preventDefault()
  const to = new URL(link.href)
  for (const name of ['inapp', 'lang']) {
    const value = here.get(name)
    if (value && !to.searchParams.has(name)) to.searchParams.set(name, value)
  }
  if (here.get('inapp') === '1' || to.pathname === window.location.pathname) window.location.replace(to.href)
  else window.location.href = to.href
}

runSteps([
  ['viewer', () => root.classList.toggle('inapp', here.get('inapp') === '1')],
  [
    'language',
    () => {
      root.lang = LANGS[lang]
    },
  ],
])
document.addEventListener('click', follow)
document.addEventListener('DOMContentLoaded', () =>
  runSteps([
    ['way back', wayBack],
    ['brand', brand],
    [
      'title',
      () => {
        document.title = title()
      },
    ],
    ['anchor', toAnchor],
  ]),
)
