/**
 * Puts the texts of the legal pages into them: `<!-- legal privacy zh -->` takes in `src/home/legal/privacy_zh.html`,
 * `<!-- legal privacy tw -->` the same text in traditional script. An anchor ends in "-tw" or "-en" there, so that each
 * stands on the page once.
 */
import { readFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import type { Plugin } from 'vite'
import { esc } from '../src/base/html.ts'
import { EFFECTIVE } from '../src/home/legal/settings.ts'
import { toTraditionalPage } from '../src/i18n/tw/index.ts'

type Lang = 'zh' | 'tw' | 'en'

/** Whoever offers the app to people says in the environment who they are. */
export const OFFERED_BY = {
  publisher: process.env.PUBLISHER?.trim() ?? '',
  contact: process.env.CONTACT_EMAIL?.trim() ?? '',
}
const MAKER = { zh: '漫溯工坊', tw: '漫溯工坊', en: 'ManSu Studio' }

export function legalPages(): Plugin {
  let root = '.'
  return {
    name: 'legal pages',
    configResolved(config) {
      root = config.root
    },
    transformIndexHtml: {
      order: 'pre',
      async handler(page) {
        const parts = page.split(/<!-- legal (\w+) (zh|tw|en) -->/)
        for (let i = 1; i < parts.length; i += 3) {
          const lang = parts[i + 1] as Lang
          const file = `src/home/legal/${parts[i]}_${lang === 'en' ? 'en' : 'zh'}.html`
          parts[i] = legalText(await readFile(resolve(root, file), 'utf8'), lang)
          parts[i + 1] = ''
        }
        const publisher = (_: string, lang: Lang) => esc(OFFERED_BY.publisher || MAKER[lang])
        return parts
          .join('')
          .replace(/\{date\}/g, EFFECTIVE)
          .replace(/\{publisher (zh|tw|en)\}/g, publisher)
      },
    },
  }
}

function legalText(text: string, lang: Lang): string {
  const address = esc(OFFERED_BY.contact)
  const contact = address
    ? `<a href="mailto:${address}">${address}</a>`
    : { zh: '尚未公布', tw: '尚未公布', en: 'not published yet' }[lang]
  const anchored = lang === 'zh' ? text : text.replace(/(<[^>]*\sid="[\w-]+)"/g, `$1-${lang}"`)
  return (lang === 'tw' ? toTraditionalPage(anchored) : anchored)
    .replace(/\{contact\}/g, () => contact)
    .replace(/\{publisher\}/g, `{publisher ${lang}}`)
}
