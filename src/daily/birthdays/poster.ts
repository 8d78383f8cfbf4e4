/** A birthday card as a picture, in the colours of the season. Its wishes are Chinese in every language. */
import { localDay } from '../../calendar/dates.ts'
import { lunarOf } from '../../calendar/lunar.ts'
import { QN_WX_EN } from '../../engine/elements.ts'
import { qwBN } from '../../i18n/brand.ts'
import { inScript, qnT, qwL3 } from '../../i18n/lang.ts'
import { qwTrack } from '../../shell/ports.ts'
import * as kit from '../../shell/poster/drawing.ts'
import { footLines } from '../../shell/poster/foot.ts'
import { posterFailed, qwOpenPosterModal } from '../../shell/poster/preview.ts'
import { qwDrawQR } from '../../shell/poster/qr.ts'
import { qwShareFallback, qwShareParams, qwShortUrl } from '../../shell/sharing/share_links.ts'
import { fileName, shortName } from '../chart/names.ts'
import { drawLeafIn } from '../drawing/draw_leaf.ts'
import { drawMoon } from '../drawing/moon.ts'
import { drawOrnament } from '../drawing/ornament.ts'
import { type BirthdayCard, labelOf } from './card_of.ts'

/**
 * Draws a birthday card on a canvas and opens it in the preview. The short address and the fonts
 * are fetched first; the preview then gets a function that draws through bdayPosterCanvas. Drawing
 * goes from back to front: paper, white panel, moon, frame, headings, leaf, wishes, foot. The
 * helpers share one context, whose font, colour and alignment stay as the last step left them, so
 * each sets what it relies on.
 */
const HEIGHT = 1080
const { MARGIN, SANS, SERIF, WIDTH } = kit
const MIDDLE = WIDTH / 2

/**
 * `paper` is the ground, `seal` the accent of moon, heading, ornament and side bar, `ink` the main
 * text and `soft` the lesser lines.
 */
interface Season {
  label: string
  en: string
  paper: string
  seal: string
  ink: string
  soft: string
}

/** By the device's month: from March to May spring, and so on. */
const BDAY_SEASON: readonly Season[] = [
  { label: '春', en: 'Spring', paper: '#EEF4EA', seal: '#5A8A5F', ink: '#2F3D33', soft: '#6F7D70' },
  { label: '夏', en: 'Summer', paper: '#F7E9E2', seal: '#C0563A', ink: '#43332E', soft: '#857069' },
  { label: '秋', en: 'Autumn', paper: '#F3ECDB', seal: '#B08D3E', ink: '#403828', soft: '#827760' },
  { label: '冬', en: 'Winter', paper: '#E7EDF4', seal: '#41618A', ink: '#2B3540', soft: '#6C7886' },
]

/** Shows a card as a picture. */
export async function bdaySharePoster(card: BirthdayCard | undefined): Promise<void> {
  if (!card) return
  try {
    // Both must be there before drawing: the address goes into the QR code, and line breaks are
    // measured with the loaded fonts.
    const [address] = await Promise.all([qwShortUrl('bday', qwShareParams(), qwShareFallback()), kit.posterFonts()])
    qwOpenPosterModal(() => bdayPosterCanvas(card, address), {
      kind: 'birthday',
      name: `${inScript('青梧道-生日寄语-')}${fileName(card.name)}`,
      shareTitle: `${inScript('青梧道 · 写给 ')}${card.name}${inScript(' 的生日寄语')}`,
    })
    qwTrack.feature('bday_poster_open')
  } catch {
    // A failed address, font or opening ends here, so the caller gets no rejection from them.
    posterFailed()
  }
}

export function bdayPosterCanvas(card: BirthdayCard, address: string, today = localDay()): HTMLCanvasElement {
  // March gives (3 + 9) % 12 = 0, so index 0; December gives 9, so 3; January and February give 10
  // and 11, also 3.
  const season = BDAY_SEASON[Math.floor(((today.m + 9) % 12) / 3)]!
  const { paper, seal, ink, soft } = season
  const { canvas, ctx } = kit.surface(HEIGHT, paper)
  const centred = (text: string, y: number, font: string, colour: string) =>
    kit.line(ctx, text, MIDDLE, y, font, colour, 'center')

  kit.roundRect(ctx, 24, 24, 642, HEIGHT - 48, 18)
  ctx.fillStyle = 'rgba(255,255,255,.55)'
  ctx.fill()
  // A lunar day of 0 is drawn as the 15th, a full moon. The moon lies over the panel's white but
  // under its frame, and the frame's path is laid again because a canvas holds one current path.
  drawMoon(ctx, [566, 186, 66], lunarOf(today.y, today.m, today.d).day || 15, seal, '#F8FAFB')
  kit.roundRect(ctx, 24, 24, 642, HEIGHT - 48, 18)
  ctx.lineWidth = 1
  ctx.strokeStyle = kit.FRAME
  ctx.stroke()
  kit.masthead(ctx, seal, paper, { soft })

  const { dayWx } = card
  const master = qwL3(dayWx ? `日主${dayWx}` : '五行', dayWx ? `Day Master ${QN_WX_EN[dayWx]}` : 'Wu Xing')
  centred(`${qwL3(season.label, season.en)} · ${master}`, 150, `15px ${SANS}`, seal)
  const title = qwL3('生 日 快 乐', 'Happy Birthday')
  centred(title, 222, `600 ${qnT(56, 36)}px ${SERIF}`, ink)
  // qwBnFill takes neither font nor colour, so both are set beforehand.
  Object.assign(ctx, { font: `17px ${SANS}`, fillStyle: soft })
  const name = shortName(card.name)
  const words = qnT(
    `${qwBN(inScript('青梧道 · 写给「'))}${name}${inScript('」的五行寄语')}`,
    `Wu Xing wishes for ${name}`,
  )
  kit.qwBnFill(ctx, words, MIDDLE, 267, WIDTH - 2 * MARGIN)
  drawOrnament(ctx, card.gender, MIDDLE, 299, seal)
  // Without a chart there is no leaf, and drawWishes begins at 380 instead of 614 to use the room.
  if (card.chart) drawLeafIn(ctx, card.chart.cnt, { x: 125, y: 316, width: 440, height: 248 }, { ink, size: 18 })
  drawWishes(ctx, card, season)
  drawFoot(ctx, season, address)
  return canvas
}

/** Where the first line of the wishes stands, and the lowest place of the last one. */
const TOP = 614
const LOWEST = 896

/** The wishes, as large as their room allows. */
function drawWishes(ctx: kit.Ctx, { chart, selfTxt, wxLine, liu }: BirthdayCard, { seal, ink, soft }: Season): void {
  // Empty texts drop out together with their labels. Whichever text is left first becomes
  // paragraph 0, which is set bolder and gets the tinted box.
  const texts = [selfTxt, wxLine && labelOf.wxLine() + wxLine, liu && labelOf.liu() + liu].filter(Boolean).map(inScript)
  const font = (size: number, i: number) => `${i ? 400 : 600} ${size}px ${SERIF}`
  const top = chart ? TOP : 380
  // The loop subtracts before it tries, so the first size tried is 21.
  let size = 21.5
  let [lineHeight, gap]: [number, number] = [38, 24]
  let paragraphs: string[][]
  // Eight lines in three paragraphs would end at 614 + 7 * 38 + 2 * 24 = 928, too low; size 20.5
  // gives 900, and size 20 gives 614 + 7 * 34 + 2 * 20 = 892, which fits. Size 12 is the last one
  // tried and is used whatever its result.
  do {
    size -= 0.5
    if (size < 21) [lineHeight, gap] = [Math.round(size * 1.72), size]
    paragraphs = texts.map((text, i) => {
      // Lines are broken by the context's font, and paragraph 0 is bolder, so the font is set for
      // each paragraph.
      ctx.font = font(size, i)
      return kit.linesOf(ctx, text, 556)
    })
    const lines = paragraphs.reduce((sum, lines) => sum + lines.length, 0)
    if (top + (lines - 1) * lineHeight + (paragraphs.length - 1) * gap <= LOWEST) break
  } while (size > 12)

  // `top` is a baseline: the box starts above it by about the height of the characters and 18 of
  // padding.
  const above = top - size * 0.88 - 18
  const height = (paragraphs[0]!.length - 1) * lineHeight + size + 36
  kit.roundRect(ctx, 48, above, 594, height, 12)
  ctx.fillStyle = 'rgba(0,0,0,.035)'
  ctx.fill()
  ctx.fillStyle = seal
  ctx.fillRect(48, above + 12, 4, height - 24)
  let y = top
  ctx.textAlign = 'left'
  paragraphs.forEach((lines, i) => {
    Object.assign(ctx, { font: font(size, i), fillStyle: i ? soft : ink })
    y = kit.drawLines(ctx, lines, 66, y, lineHeight) + lineHeight + gap
  })
}

function drawFoot(ctx: kit.Ctx, { seal, ink, soft }: Season, address: string): void {
  kit.dashes(ctx, 916)
  const ask = qwL3(
    '扫码排你自己的盘 · 生日当天也收一份五行寄语',
    'Scan to cast your own chart, and get a card on your birthday',
  )
  // The note binds the whole picture: whoever adds birth time or place to the card makes it
  // untrue.
  const note = qwL3(
    '文化学习 · 自我认知 · 不含出生时间与地点',
    'Culture & self-knowledge · no birth time or place shown',
  )
  footLines(
    ctx,
    [MARGIN, 460],
    [
      [kit.signature(), 970, `17px ${SERIF}`, ink],
      [ask, 998, `13px ${SERIF}`, seal],
      [note, 1024, `11px ${SANS}`, soft],
    ],
  )
  qwDrawQR(ctx, 540, 934, 92, address, qwL3('扫码 · 排你的盘', 'Scan for your chart'))
}
