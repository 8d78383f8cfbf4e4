/** A deep reading as a book: its first page becomes a drawn cover, and what had to be said there follows behind it. */
import { guard } from '../base/guard.ts'
import { html, type Markup, raw } from '../base/html.ts'
import { ppNameTidy } from '../base/text.ts'
import { QW_JQ_NAMES } from '../calendar/terms.ts'
import { wxOf } from '../engine/elements.ts'
import { qnT } from '../i18n/lang.ts'
import { type CoverInput, qwdCover } from './cover.ts'
import { madeLine, QWDOC_COVER_CSS, QWDOC_CSS, qwdMast } from './kit.ts'
import PAPER_CSS from './styles/reading.css?raw'

/** A reading as a document; without a cover where its first page does not tell enough for one. */
export function qwBjPrintDoc(reading: string): { content: Markup; cover: boolean } {
  const covered = qwdBjCover(reading)
  if (covered) return { content: covered.html, cover: true }
  return {
    content: html`<div class="bj-print-wrap">${raw(reading)}</div><style>${raw(PAPER_CSS)}</style>`,
    cover: false,
  }
}

/** The markup of a reading for paper; null for one whose first page does not tell who it is about. */
function qwdBjCover(reading: string): { html: Markup; cover: true } | null {
  return guard('cover of a reading', () => covered(reading), null)
}

function covered(reading: string): { html: Markup; cover: true } | null {
  const page = document.createElement('template')
  page.innerHTML = reading
  const first = page.content.querySelector('.bj-cover')
  const notice = first?.querySelector<HTMLElement>('.bj-disc')
  const name = first?.querySelector('.bj-cover-name')
  if (!first || !notice || !name) return null
  const sex = name.querySelector('.bj-zao')?.textContent ?? ''
  const alone = name.cloneNode(true) as Element
  for (const tag of Array.from(alone.querySelectorAll('.bj-zao'))) tag.remove()
  const gz = Array.from(first.querySelectorAll('.bj-bazi .bj-col'), column => {
    const [stem, branch] = Array.from(column.querySelectorAll('b.serif'), char => char.textContent!.trim())
    return stem && branch ? stem + branch : ''
  })
  if (gz.length < 3 || !wxOf(gz[2]!.charAt(0))) return null
  const term = QW_JQ_NAMES.indexOf(first.querySelector<HTMLElement>('.bj-jq')?.dataset.jq ?? '')
  const person: CoverInput = {
    name: ppNameTidy(alone.textContent),
    gender: /坤|女|female/i.test(sex) ? 0 : 1,
    gz,
    hu: !wxOf(gz[3]?.charAt(0) ?? ''),
    term,
  }
  const kept = notice.cloneNode(true) as HTMLElement
  kept.style.cssText += ';margin:0 auto 18px;border-top:0;padding-top:0;'
  first.replaceWith(kept)
  const mast = qwdMast(qnT('时间局深度解读', 'Chart Deep Reading'), madeLine(), true)
  return {
    html: html`<article class="qwdoc qwdoc--bjcover">${qwdCover('baojie', [person])}${mast}</article><div class="bj-print-wrap">${raw(page.innerHTML)}</div><style>${raw(QWDOC_CSS + QWDOC_COVER_CSS + PAPER_CSS)}</style>`,
    cover: true,
  }
}
