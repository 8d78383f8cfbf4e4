/** The reading list: five books, one path. */
import '../pages.css'
import './library.css'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { modules } from '../../shell/ports.ts'
import { lying } from './old_lines.ts'
import texts from './texts/reading_list.txt?raw'

/** A text in Chinese and in English. */
type Both = readonly [zh: string, en: string]

/** After the introduction each book has its title, period and author, what it gives, and how to read it. */
const [INTRO, ...BOOKS] = texts
  .trim()
  .split('\n# ')
  .map(part => part.split('\n').map(line => line.split(' | ') as unknown as Both))

const NUMERALS = '壹贰叁肆伍'

/** Of these the library has selected lines. */
const IN_LIBRARY = ['黄帝内经', '易经·系辞', '五行大义']

const own = ([zh, en]: Both) => qnT(zh, en)

export function renderWxBooks(): void {
  // goes and comes back with the library, also while the page is shown
  const library = html`data-of-module="library" ${modules.qwModOff('library') && html`hidden`}`
  setHtml(
    byId('wxbooks-body'),
    html`<p class="prose">${own(INTRO![0]!)}</p>
<ol class="path">${BOOKS.map((book, i) => card(book as [Both, Both, Both, Both], NUMERALS.charAt(i), library))}</ol>
<p class="note foot">${qnT('书目按成书先后排列；前四部为公有领域古籍', 'Listed in order of composition. The first four are public-domain classics')}<span ${library}>${qnT(
      '，可在「经典文献库」品读原文名句',
      '; selected lines are available in the Classics library',
    )}</span>${qnT(
      '。读法建议只是入门路径，不构成任何学术或医疗意见。',
      '. Reading suggestions are an entry path only and are not academic or medical advice.',
    )}</p>`,
  )
}

function card([name, era, gift, how]: readonly [Both, Both, Both, Both], numeral: string, library: Markup): Markup {
  return html`<li><i lang="zh-Hans">${numeral}</i><h2>${qnT(`《${name[0]}》`, name[1])}</h2><p class="note">${own(era)}</p>
<blockquote>${qnT(lying(gift[0]), html`${gift[1]}`)}</blockquote><p class="prose">${own(how)}</p>${
    IN_LIBRARY.includes(name[0]) &&
    html`<button class="onward" data-tap="openLibrary" ${library}>${qnT('在文献库品读', 'Read in Classics')}${icon('go')}</button>`
  }</li>`
}
