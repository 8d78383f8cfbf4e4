/** What there is to read as a picture: four formats in three looks, with the season's drawing and a code that leads back. */
import { ymd } from '../../calendar/date_text.ts'
import { localDay } from '../../calendar/dates.ts'
import { termEn } from '../../calendar/terms.ts'
import { QC } from '../../cloud/qc.ts'
import type { PosterBlock } from '../../cloud/site_config.ts'
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { QN_WX, WX_COLOR } from '../../engine/elements.ts'
import { qwBN, qwBrand } from '../../i18n/brand.ts'
import { dateEn } from '../../i18n/en_dates.ts'
import { APP_LANG, inScript, qnEn, qwL3 } from '../../i18n/lang.ts'
import * as kit from '../../shell/poster/drawing.ts'
import { qwDrawQR, qwQrSafe } from '../../shell/poster/qr.ts'
import { DRAWING_INKS, MOTIFS } from '../../shell/season/drawing.ts'
import { qwJqNow } from '../../shell/season/season.ts'
import { qwMyShareCode } from '../../shell/sharing/share_links.ts'
import { hueOf, type InviteTemplate, NIGHT, templateOf } from '../referral/templates.ts'
import { jieqiWindow } from '../sign/day.ts'
import { blocksOf, fitBody, qwCtLines, setFont } from './poster_text.ts'
import { qwCtShareUrl } from './share_text.ts'

const { SANS, SERIF } = kit

export type Format = 'square' | 'tall' | 'long' | 'wide'

interface Size {
  w: number
  h: number
  margin: number
  /** How large the words may be, and how small. */
  scale: readonly [number, number]
}

/**
 * The order of the keys matters: `poster.ts` offers the formats in it when nothing is configured.
 */
export const QW_CT_FMTS: Readonly<Record<Format, Size>> = {
  square: { w: 540, h: 540, margin: 40, scale: [1.5, 0.9] },
  tall: { w: 540, h: 720, margin: 44, scale: [1.3, 0.9] },
  long: { w: 540, h: 960, margin: 44, scale: [1.45, 0.9] },
  wide: { w: 600, h: 300, margin: 36, scale: [1.1, 0.75] },
}

/** What is drawn, for all functions below. */
interface Sheet extends Size {
  ctx: kit.Ctx
  format: Format
  template: InviteTemplate
  hue: string
  k: ContentKind
  item: ContentItem
  /** Where the code leads; '' without one. */
  address: string
}

/**
 * Undefined without a configuration; each reader then has its own default.
 */
export const posterCfg = (): PosterBlock | undefined => QC.siteCfg()?.poster

export function qwCtPosterCanvas(theme: string, k: ContentKind, item: ContentItem, format: Format): HTMLCanvasElement {
  const template = templateOf(theme)
  const size = QW_CT_FMTS[format]
  const { canvas, ctx } = kit.surface(size.h, template.bg, undefined, size.w)
  // Only an explicit false takes the code away; a missing setting or configuration leaves it on.
  const address = posterCfg()?.showQr === false ? '' : qwQrSafe(qwCtShareUrl(item))
  const sheet: Sheet = { ...size, ctx, format, template, hue: hueOf(template), k, item, address }
  // Painted from back to front: what comes later covers what is there, so the words come last.
  drawGround(sheet)
  drawFrame(sheet)
  if (format === 'square') drawSquare(sheet)
  else if (format === 'wide') drawWide(sheet)
  else drawPortrait(sheet)
  return canvas
}

// ---- What all formats have ----

/** A pale disc and before it the drawing of the solar term, which a banner has no room for. */
function drawGround({ ctx, w, h, format, template, hue }: Sheet): void {
  // Has to come before the sizes are looked up: the table below has no entry for the banner, and
  // taking it apart would throw.
  if (format === 'wide') return
  const dark = template.id === 'seal'
  const { p } = qwJqNow()
  const [size, top] = { long: [180, 72], tall: [174, 62], square: [176, 26] }[format] as [number, number]
  // Clips to the rectangle of the outer frame, as the disc reaches beyond it: on the long sheet
  // its centre is at 450 and its radius 140, so it would end at 590 on a sheet 540 wide. `restore`
  // takes back both the clip and the paleness before the words are drawn.
  ctx.save()
  ctx.beginPath()
  ctx.rect(16.5, 16.5, w - 33, h - 33)
  ctx.clip()
  ctx.globalAlpha = dark ? 0.12 : 0.07
  kit.disc(ctx, w - 90, Math.min(150, 0.22 * h), Math.min(140, 0.2 * h), hue)
  // The drawing ends at the frame on the right: on the long sheet it starts at 540 - 16 - 180 =
  // 344.
  kit.drawMotif(ctx, MOTIFS[p]!, w - 16 - size, top, size, dark ? hue : DRAWING_INKS[p]!, format === 'long' ? 0.8 : 0.3)
  ctx.restore()
}

function drawFrame({ ctx, w, h, template }: Sheet): void {
  const frame = (inset: number, colour: string) => {
    ctx.strokeStyle = colour
    // The half puts the middle of a line one unit wide between two whole numbers, so it fills
    // exactly one unit. An inset of 16 on a width of 540 runs from 16.5 to 523.5.
    ctx.strokeRect(inset + 0.5, inset + 0.5, w - 2 * inset - 1, h - 2 * inset - 1)
  }
  ctx.lineWidth = 1
  frame(16, template.id === 'seal' ? template.acc2 : template.line)
  if (template.id === 'seal') frame(22, template.line)
}

type Align = CanvasTextAlign

/** One line that grows smaller where it finds no room. */
function put(
  { ctx }: Sheet,
  text: string,
  [x, y]: readonly [number, number],
  font: string,
  colour: string,
  width: number,
  align: Align = 'center',
): void {
  // These settings stay on the context afterwards, so each drawing step sets its own instead of
  // counting on earlier ones.
  Object.assign(ctx, { font, fillStyle: colour, textAlign: align })
  kit.qwBnFill(ctx, text, x, y, width)
}

function mark({ ctx, template }: Sheet, x: number, y: number, size: number): void {
  // Corner and eye grow with the tile: a size of 34 gives a radius of 8 and an eye of 11.
  kit.roundRect(ctx, x, y, size, size, Math.round(0.23 * size))
  ctx.fillStyle = template.acc
  ctx.fill()
  kit.drawEyeMark(ctx, x + size / 2, y + size / 2 + 1, Math.round(0.32 * size), template.bg, template.acc)
}

/** The words in the middle of their area. */
function drawBody(sheet: Sheet, centre: number, width: number, top: number, bottom: number): void {
  const { ctx, k, item, template, scale } = sheet
  const body = fitBody(ctx, blocksOf(k, item, template), [width, bottom - top], scale)
  // Half of the room left over goes above the words. On the square sheet the area runs from 84 to
  // 390, so a body 200 high starts at 84 + 53 = 137. A body higher than its area starts at the top
  // instead of above it.
  const start = top + Math.max(0, Math.round((bottom - top - body.height) / 2))
  for (const { lines, font, colour, y, lineHeight, shift } of body.blocks) {
    Object.assign(ctx, { font, fillStyle: colour, textAlign: 'center' })
    // `y` of a block counts from the start of the body, and `shift` moves it sideways from the
    // centre.
    kit.drawLines(ctx, lines, centre + shift, start + y, lineHeight)
  }
}

const columnTitle = ({ k }: Sheet) =>
  k === 'word' ? qwL3('今 日 一 词', "TODAY'S TERM") : qwL3('今 日 一 读', "TODAY'S READING")

/** 2026.12.23 · 冬至: with the solar term that lies within three days. */
function dateLine(): string {
  const day = localDay()
  const date = qnEn() ? dateEn(day) : ymd(day).replace(/-/g, '.')
  const term = jieqiWindow(day)?.name
  return term ? `${date} · ${qwL3(term, termEn(term))}` : date
}

const titleLine = (sheet: Sheet) => `${columnTitle(sheet)}  ·  ${dateLine()}`

const brandName = () => (qnEn() ? qwBN('QingWu Dao') : kit.qwBnSp('青梧道'))

const FOOTER = { zh: '文化学习 · 自我认知 · 仅供娱乐参考', en: 'Culture & self-knowledge · for reflection only' }

function footerLine(): string {
  const { zh = '', tw = '', en = '' } = posterCfg()?.footerLine ?? {}
  // Without a traditional text the simplified one is converted. Nothing stands in for a missing
  // English one, so English pages then show the built-in line instead of Chinese.
  const own = { zh, tw: tw || inScript(zh), en }[APP_LANG]
  return own || qwL3(FOOTER.zh, FOOTER.en)
}

/** Who sends it, for signed-in users: the share code and an invitation, on one line or two. */
function senderLines({ ctx }: Sheet, width: number, font: string): string[] {
  if (!QC.loggedIn()) return []
  const code = posterCfg()?.showMemberId === false ? '' : qwMyShareCode()
  const invites = qwL3(qwBN('邀你一起青梧'), `Join me on ${qwBN('QingWu Dao')}`)
  // `measureText` goes by the font that is set, so this must be the one the lines are drawn in;
  // `drawSender` passes the same string to both.
  setFont(ctx, font)
  // Without a code the invitation may wrap, but what goes beyond two lines is cut.
  if (!code) return qwCtLines(ctx, invites, width).slice(0, 2)
  const coded = `${qwL3('分享码：', 'Share code: ')}${code}`
  const whole = `${coded} · ${invites}`
  // Code and invitation share a line as long as it fits, a width met exactly included; otherwise
  // each gets its own.
  return ctx.measureText(whole).width > width ? [coded, invites] : [whole]
}

function drawSender(sheet: Sheet, [x, y]: [number, number], size: number, gap: number, width: number, align: Align) {
  const font = `${size}px ${SANS}`
  senderLines(sheet, width, font).forEach((line, i) => {
    put(sheet, line, [x, y + i * gap], font, sheet.template.soft, width, align)
  })
}

/** The code on its white plate; false without one. */
function code({ ctx, address }: Sheet, x: number, y: number, size: number, plate: readonly [number, number]): boolean {
  // The result decides the layout: callers add the scan hint, and make room for the code, only
  // when it was drawn.
  return address !== '' && qwDrawQR(ctx, x, y, size, address, '', plate)
}

const SCAN = () => qwL3('扫码打开', 'Scan to open')

// ---- The formats ----

function drawPortrait(sheet: Sheet): void {
  const { ctx, w, h, margin, format, template, hue } = sheet
  const { soft, line, ink } = template
  const compact = format === 'tall'
  const middle = w / 2
  const [top, tile, title] = compact ? [36, 36, 118] : [48, 44, 150]
  put(sheet, kit.maker(), [margin, top + 24], `13px ${SERIF}`, soft, 300, 'left')
  mark(sheet, w - margin - tile, top, tile)
  put(sheet, columnTitle(sheet), [middle, title], `600 20px ${SERIF}`, hue, 300)
  put(sheet, dateLine(), [middle, title + 30], `14px ${SANS}`, soft, 300)
  ctx.fillStyle = line
  ctx.fillRect(middle - 28, title + 52, 56, 1)

  // The height of the rule between the words and the sender's part. The words get 190 to 496 on
  // the tall sheet and 222 to 666 on the long one; the row of discs stands between them and the
  // rule.
  const foot = compact ? 540 : 710
  drawBody(sheet, middle, w - 2 * margin - 16, title + 72, foot - 44)
  QN_WX.forEach((wx, i) => {
    ctx.globalAlpha = 0.75
    // Taking 2 from the index centres five discs 22 apart: on a width of 540 they stand from 226
    // to 314.
    kit.disc(ctx, middle + (i - 2) * 22, foot - 22, 4, (template.id === 'seal' ? NIGHT : WX_COLOR)[wx])
    ctx.globalAlpha = 1
  })

  ctx.fillStyle = line
  ctx.fillRect(margin, foot, w - 2 * margin, 1)
  const size = compact ? 110 : 136
  const at = foot + 22
  const coded = code(sheet, margin, at, size, [6, 10])
  // Beside a code on the tall sheet the words start at 44 + 110 + 22 = 176 and have 320 of room;
  // without one they start at the margin and have 452.
  const x = coded ? margin + size + 22 : margin
  const room = w - margin - x
  put(sheet, brandName(), [x, at + 26], `600 ${compact ? 21 : 24}px ${SERIF}`, ink, room, 'left')
  put(sheet, qwBrand().slogan, [x, at + 50], `14px ${SERIF}`, hue, room, 'left')
  // The sender's lines begin here and move down by 24 when the scan hint takes this place.
  let y = at + (compact ? 72 : 82)
  if (coded) {
    put(sheet, SCAN(), [x, y], `15px ${SANS}`, ink, room, 'left')
    y += 24
  }
  drawSender(sheet, [x, y], 13, 19, room, 'left')
  // on the lower sheet the code leaves no room below it
  if (compact && coded) put(sheet, footerLine(), [x, h - 30], `12px ${SANS}`, soft, room, 'left')
  else put(sheet, footerLine(), [middle, h - 30], `12px ${SANS}`, soft, w - 2 * margin)
}

function drawSquare(sheet: Sheet): void {
  const { w, h, margin, template, hue } = sheet
  put(sheet, titleLine(sheet), [w / 2, 58], `600 13px ${SERIF}`, hue, w - 2 * margin)
  drawBody(sheet, w / 2, w - 2 * margin - 16, 84, h - 150)
  mark(sheet, margin, h - 114, 34)
  put(sheet, brandName(), [margin + 44, h - 90], `600 18px ${SERIF}`, template.ink, 220, 'left')
  put(sheet, qwBrand().slogan, [margin + 44, h - 70], `12px ${SERIF}`, hue, 220, 'left')
  drawSender(sheet, [margin, h - 50], 11, 14, 250, 'left')
  // The code spans 416 to 500 across, up to the margin, and its hint is centred below it at 458.
  if (code(sheet, w - margin - 84, h - margin - 96, 84, [5, 8])) {
    put(sheet, SCAN(), [w - margin - 42, h - margin + 4], `10px ${SANS}`, template.soft, 130)
  }
  put(sheet, footerLine(), [w / 2, h - 28], `10px ${SANS}`, template.soft, 260)
}

function drawWide(sheet: Sheet): void {
  const { ctx, w, h, margin, template, hue } = sheet
  mark(sheet, margin, 28, 26)
  put(sheet, titleLine(sheet), [margin + 36, 46], `600 12px ${SERIF}`, hue, 330, 'left')
  ctx.fillStyle = template.line
  ctx.fillRect(420, 54, 1, h - 98)
  // The words keep to the left of the rule at 420: centred on 220 and at most 352 wide, from 66
  // down to 256, where the rule ends too.
  drawBody(sheet, (margin + 404) / 2, 404 - margin - 16, 66, h - 44)
  // The middle of the right column. A code 104 wide reaches from 460 to 564, which is just the
  // margin.
  const x = w - margin - 52
  // Runs down the column: a drawn code moves it from 60 to 196, and without one the name and
  // slogan move up into its place.
  let y = 60
  if (code(sheet, x - 52, y, 104, [5, 8])) {
    put(sheet, SCAN(), [x, y + 120], `10px ${SANS}`, template.soft, 150)
    y += 136
  }
  put(sheet, brandName(), [x, y + 14], `600 15px ${SERIF}`, template.ink, 124)
  // `evenLines` is handed the context, so the slogan's font is set before it.
  Object.assign(ctx, { font: `11px ${SERIF}`, fillStyle: hue, textAlign: 'center' })
  // The slogan may take several lines; the sender continues from the height that `drawLines`
  // returns.
  y = kit.drawLines(ctx, kit.evenLines(ctx, qwBrand().slogan, 124), x, y + 32, 12)
  drawSender(sheet, [x, y + 18], 10, 14, 124, 'center')
  put(sheet, footerLine(), [margin, h - 28], `10px ${SANS}`, template.soft, 360, 'left')
}
