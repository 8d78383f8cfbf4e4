/** A classical line as a picture to share, in the script of the page; on English pages its meaning is English. */
import { inScript, qnEn, qnT, qwL3 } from '../../i18n/lang.ts'
import { qwTrack } from '../../shell/ports.ts'
import * as kit from '../../shell/poster/drawing.ts'
import { drawFoot } from '../../shell/poster/foot.ts'
import { qwOpenPosterModal } from '../../shell/poster/preview.ts'
import { qwShareFallback } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { type ClassicQuote, englishTitle } from './books.ts'

const { GREY, INK, MARGIN, RED, SANS, SERIF, WIDTH } = kit
const INNER = WIDTH - 2 * MARGIN

export interface CardOptions {
  /** The line, its meaning, and where it comes from. */
  q: string
  v?: string
  src?: string
  /** On the slip of the cover, as old books have it: up to five characters. */
  book?: string
  /** Above the line, and the last words of the foot. */
  mark?: string
  foot2?: string
  /** Where the code leads, by default to the user's own share page. */
  qrUrl?: string
}

/** Makes the picture of a line of a book (its title in 《》) and shows it. */
export async function qvCard(book: string, { q, en, ...chinese }: ClassicQuote): Promise<void> {
  const title = qnT(book.replace(/[《》]/g, ''), englishTitle(book))
  const { v, p } = qnT(chinese, en)
  const src = title.includes(p) ? title : `${title} · ${p}`
  try {
    await kit.posterFonts()
    const slip = inScript(book.replace(/[《》]|·.*/g, ''))
    qwOpenPosterModal(() => qwCardCanvas({ q, v, src, book: slip }), {
      kind: 'quote',
      name: inScript('青梧道-金句书卡'),
      shareTitle: inScript('青梧道 · 经典金句'),
      share: true,
    })
    qwTrack.feature('lib_card_make')
  } catch {
    appToast(qnT('制卡失败，请重试', 'Card failed, please try again'))
  }
}

function qwCardCanvas(options: CardOptions): HTMLCanvasElement {
  const end = drawTexts(kit.surface(1).ctx, options)
  const height = Math.max(640, end + 206)
  const { canvas, ctx } = kit.surface(height)
  if (options.book) drawBinding(ctx, height, Array.from(options.book).slice(0, 5))
  kit.frame(ctx, height)
  kit.masthead(ctx, RED)
  drawTexts(ctx, options)
  const { foot2 = qwL3('品读经典 · 识本心', 'Old books, read for today'), qrUrl = qwShareFallback() } = options
  drawFoot(ctx, height - 190, inScript(foot2), qrUrl)
  return canvas
}

/** The card is a leaf of a book that is bound with thread, its title on a slip below the mark. */
function drawBinding(ctx: kit.Ctx, height: number, title: readonly string[]): void {
  ctx.save()
  ctx.strokeStyle = GREY
  ctx.globalAlpha = 0.62
  ctx.lineWidth = 1.8
  ctx.beginPath()
  ctx.moveTo(677, 0)
  ctx.lineTo(677, height)
  for (const part of [0.1, 0.37, 0.63, 0.9]) {
    ctx.moveTo(677, height * part)
    ctx.lineTo(WIDTH, height * part)
  }
  ctx.stroke()
  ctx.restore()

  const size = title.length > 3 ? 20 : 26
  const tall = title.length * size * 1.16 + 26
  ctx.fillStyle = '#FBF8F0'
  ctx.fillRect(588, 122, 44, tall)
  ctx.strokeStyle = INK
  ctx.lineWidth = 1.4
  ctx.strokeRect(588.5, 122.5, 43, tall - 1)
  ctx.strokeStyle = kit.FRAME
  ctx.lineWidth = 1
  ctx.strokeRect(592, 126, 36, tall - 8)
  title.forEach((char, i) => {
    kit.line(ctx, char, 610, 135 + size * (0.9 + 1.16 * i), `600 ${size}px ${SERIF}`, INK, 'center')
  })
}

/** Title, line, meaning and source; answers where they end. */
function drawTexts(
  ctx: kit.Ctx,
  { mark = qwL3('经 典 金 句', 'FROM THE CLASSICS'), q, v, src = '', book }: CardOptions,
): number {
  kit.line(ctx, inScript(mark), WIDTH / 2, 186, `600 24px ${SERIF}`, RED, 'center')
  kit.dashes(ctx, 232, book ? 572 : undefined)

  const size = q.length <= 14 ? 32 : q.length <= 24 ? 26 : 22
  ctx.font = `600 ${size}px ${SERIF}`
  ctx.fillStyle = INK
  let y = kit.wrapText(ctx, inScript(`「${q}」`), MARGIN, 316, INNER, Math.round(size * 1.72)) + 52
  if (v) {
    ctx.font = `16px ${SANS}`
    ctx.fillStyle = GREY
    y = kit.wrapText(ctx, inScript(v), MARGIN, y, INNER, 28) + 40
  }
  Object.assign(ctx, { font: `16px ${SERIF}`, fillStyle: RED, textAlign: 'right' })
  kit.qwBnFill(ctx, inScript(`${qnEn() ? '—' : '——'} ${src}`), WIDTH - MARGIN, y, INNER)
  return y + 24
}
