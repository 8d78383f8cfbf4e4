/** A chart as a picture: pillars and elements. It names no birth, but the pillars give away its date and double hour. */
import { qwClog } from '../../archive/log/log.ts'
import { seeRecord } from '../../archive/store.ts'
import { guard } from '../../base/guard.ts'
import { ppData, ppLastRender } from '../../chart/result/shown_data.ts'
import { ppFamousView, ppLastInput, ppShownId } from '../../chart/state.ts'
import { ppCoreSolar } from '../../engine/birth_chart.ts'
import { QN_WX_EN, WX_COLOR, type Wx, wxOf } from '../../engine/elements.ts'
import { ORDER } from '../../engine/profiles.ts'
import { qwBN } from '../../i18n/brand.ts'
import { EN_XZ, EN_ZOD } from '../../i18n/en_names.ts'
import { inScript, qnEn, qnT, qwL3 } from '../../i18n/lang.ts'
import { asMeant } from '../../shell/part.ts'
import { qwTrack } from '../../shell/ports.ts'
import * as kit from '../../shell/poster/drawing.ts'
import { footLines } from '../../shell/poster/foot.ts'
import { posterFailed, qwOpenPosterModal } from '../../shell/poster/preview.ts'
import { qwDrawQR } from '../../shell/poster/qr.ts'
import { qwShareFallback, qwShareParams, qwShortUrl } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { drawLeafIn } from '../drawing/draw_leaf.ts'
import { qwChartLine } from './caption.ts'
import { chartDataOf, type PosterChartData, ppChartData } from './chart_data.ts'
import { type PosterIcon, QW_XZ_ICON, QW_ZOD_ICON } from './icons.data.ts'
import { fileName, shortName } from './names.ts'
import { drawTable } from './table.ts'

/**
 * Turns a saved chart, or the one on the result, into a picture and opens it in the preview. Both
 * sources are brought to the same PosterChartData before anything is awaited; the preview then
 * gets a function that draws through ppPosterCanvas. The drawing runs from the ground to the foot,
 * and caption and table answer where they end, so that the next part starts below them. All parts
 * share one context, so a changed transparency or scale has to be put back.
 */
const HEIGHT = 1080
const MARGIN = 46
const INNER = 598
const { GREY, INK, PAPER, RED, SANS, SERIF, WIDTH } = kit
const MIDDLE = WIDTH / 2

const tellsTheBirth = () =>
  qnT(
    '从四柱能推算出出生日期和时辰，发出去前想一想',
    'Anyone can work out the date and hour of birth from the pillars. Think before you share.',
  )

/** Gets what a picture waits for. */
export const ready = kit.posterFonts

/** Shows a saved chart as a picture, or the one on the result. */
export async function ppSharePoster(id?: string): Promise<void> {
  // A chart asked for by its id is not marked as famous, even while a famous one is on view.
  const src = !id && ppFamousView ? 'famous' : undefined
  // Taken before the waiting and asked again after it, so that a picture no longer wanted does not
  // open.
  const isMeant = asMeant()
  guard('share log', () => qwClog.act('share', id || ppShownId || '*', { sub: 'poster', src }))
  try {
    // Read before the waiting, so the picture keeps the chart of the moment of the call even if
    // the result changes meanwhile. Null means that a toast has already told the user why.
    const data = id ? saved(id) : onResult()
    if (!data) return
    const [address] = await Promise.all([qwShortUrl('share', qwShareParams(), qwShareFallback()), kit.posterFonts()])
    if (!isMeant()) return
    const name = fileName(data.name)
    // The caution about the pillars is left out for a famous chart. In English the file's name
    // takes the brand without its spaces.
    qwOpenPosterModal(() => ppPosterCanvas(data, address), {
      kind: 'chart',
      caution: src ? '' : tellsTheBirth(),
      name: qnEn() ? `${qwBN('QingWu Dao').replace(/\s/g, '')}-chart-${name}` : `${inScript('青梧道-时间局-')}${name}`,
      shareTitle: qwL3('青梧道 · ', 'QingWu Dao · ') + data.name + qwL3(' 的五行时间局', ' · Wu Xing time chart'),
    })
    qwTrack.feature('chart_poster_open')
  } catch {
    // A saved chart that cannot be cast throws in ppChartData and ends here too.
    posterFailed()
  }
}

function saved(id: string): PosterChartData | null {
  const record = seeRecord(id)
  if (!record) appToast('未找到这条记录')
  return record ? ppChartData(record) : null
}

function onResult(): PosterChartData | null {
  if (!ppData?.gans.length || !ppLastRender) {
    appToast(qnT('请先排一盘', 'Create a chart first'))
    return null
  }
  // Without the hour just three pillars go on; chartDataOf then fills the fourth with dashes and
  // counts six characters instead of eight.
  const { gz4, hu, gender } = ppData
  // Other kinds of result give no date, and so no star sign; the animal then comes from the year's
  // branch.
  const date = ppLastRender.type === 'solar' ? ppCoreSolar(ppLastRender.core, 'clock') : null
  const name = ppLastRender.name || ppLastInput?.name
  return chartDataOf(gz4.slice(0, hu ? 3 : 4), { name, gender }, date)
}

export function ppPosterCanvas(data: PosterChartData, address: string): HTMLCanvasElement {
  const { canvas, ctx } = kit.surface(HEIGHT)
  const day = WX_COLOR[wxOf(data.dayGan)!]
  drawGround(ctx, data.dayGan, day)
  drawHead(ctx, data)
  drawBadges(ctx, data, day)
  // The caption is drawn first, as its end places the table. In Chinese at size 25 it ends at 262
  // + 57 = 319, the table runs from 345 to 643, and the elements start at 677. Their leaf ends at
  // 929, just above the QR code at 932, so added height anywhere needs room made below.
  const end = drawTable(ctx, data, drawCaption(ctx, data, day) + 26)
  drawElements(ctx, data, end + 34)
  drawFoot(ctx, address)
  return canvas
}

/** Ruled paper in two frames, with the day stem as its watermark. */
function drawGround(ctx: kit.Ctx, dayGan: string, day: string): void {
  ctx.fillStyle = 'rgba(46,43,38,.035)'
  for (let y = 40; y < HEIGHT - 30; y += 14) ctx.fillRect(30, y, 630, 1)
  ctx.lineWidth = 1
  ctx.strokeStyle = kit.FRAME
  ctx.strokeRect(22, 22, 646, HEIGHT - 44)
  ctx.strokeStyle = 'rgba(46,43,38,.10)'
  ctx.strokeRect(28, 28, 634, HEIGHT - 56)
  ctx.strokeStyle = day
  ctx.lineWidth = 1.4
  // `right` and `down` are signs that point inwards from a corner: at the top left the stroke goes
  // from (44, 22) to (22, 22) to (22, 44), at the right it is mirrored.
  for (const [x, right] of [
    [22, 1],
    [668, -1],
  ] as const) {
    for (const [y, down] of [
      [22, 1],
      [HEIGHT - 22, -1],
    ] as const) {
      ctx.beginPath()
      ctx.moveTo(x + 22 * right, y)
      ctx.lineTo(x, y)
      ctx.lineTo(x, y + 22 * down)
      ctx.stroke()
    }
  }
  // The watermark is drawn before all text and so lies beneath it.
  ctx.globalAlpha = 0.055
  kit.middle(ctx, dayGan, 540, 520, `600 300px ${SERIF}`, day)
  ctx.globalAlpha = 0.55
  Array.from(qwL3('借五行识本心', 'QINGWU')).forEach((char, i) => {
    kit.middle(ctx, char, 36, 430 + 18 * i, `11px ${SERIF}`, GREY)
  })
  // Left out, everything drawn afterwards would stay faint.
  ctx.globalAlpha = 1
}

function drawHead(ctx: kit.Ctx, { name, gender }: PosterChartData): void {
  kit.roundRect(ctx, MARGIN, 44, 44, 44, 11)
  ctx.fillStyle = RED
  ctx.fill()
  kit.drawEyeMark(ctx, 68, 66, 14, PAPER, RED)
  kit.middle(ctx, kit.maker(), 102, 66, `14px ${SERIF}`, GREY, 'left')
  const title = qwL3('五 行 时 间 局', 'WU XING · TIME CHART')
  kit.line(ctx, title, MIDDLE, 126, `600 21px ${SERIF}`, RED, 'center')
  // Measured with the font in force, so this must follow the title directly. The rules then begin
  // 18 beyond each end of the title.
  const half = ctx.measureText(title).width / 2 + 18
  ctx.fillRect(MIDDLE - half - 66, 118.5, 66, 1)
  ctx.fillRect(MIDDLE + half, 118.5, 66, 1)
  const sex = gender ? qwL3('乾造', 'Male') : qwL3('坤造', 'Female')
  Object.assign(ctx, { font: `600 34px ${SERIF}`, fillStyle: INK })
  kit.qwBnFill(ctx, `${shortName(name)} · ${sex}`, MIDDLE, 184, INNER)
}

/** An element behind a character or alone. */
const named = (wx: Wx) => qnT<string>(wx, ` ${QN_WX_EN[wx]}`)

/** The animal of the year, the star sign and the day master, side by side. */
function drawBadges(ctx: kit.Ctx, { sx, xz, dayGan }: PosterChartData, day: string): void {
  const badges: [text: string, icon: PosterIcon, stroke: number][] = []
  // An empty animal or sign leaves its badge out, and the row closes up. The last number is the
  // stroke in the icon's own units.
  if (sx) badges.push([qwL3(`${sx}年`, EN_ZOD[sx]!), QW_ZOD_ICON[sx]!, 7])
  if (xz) badges.push([qwL3(`${xz}座`, EN_XZ[xz]!), QW_XZ_ICON[xz]!, 8])
  const master = `${qwL3('日主 ', 'Day master ')}${dayGan}${named(wxOf(dayGan)!)}`
  // The widths below are measured with this font, so it must be set before them.
  ctx.font = `15px ${SANS}`
  const width = (text: string) => ctx.measureText(text).width
  const pill = width(master) + 26
  const widths = badges.map(([text]) => 38 + width(text))
  // The row is centred as a whole, with 26 between its parts: badges of 80 and 90 and a pill of
  // 120 make 120 + 106 + 116 = 342, so it starts 171 left of the middle.
  let x = MIDDLE - widths.reduce((sum, w) => sum + w + 26, pill) / 2
  badges.forEach(([text, icon, stroke], i) => {
    drawIcon(ctx, icon, x, 207, 34, stroke)
    kit.middle(ctx, text, x + 40, 224, `15px ${SANS}`, INK, 'left')
    x += widths[i]! + 26
  })
  kit.roundRect(ctx, x, 210, pill, 28, 14)
  ctx.fillStyle = day
  ctx.fill()
  kit.middle(ctx, master, x + pill / 2, 224, `600 14px ${SANS}`, '#FFFFFF')
}

function drawIcon(ctx: kit.Ctx, icon: PosterIcon, x: number, y: number, size: number, width: number): void {
  const { s = [], fp = [], c = [] } = icon
  ctx.save()
  ctx.translate(x, y)
  // Icons are drawn in a square of 100, and their strokes shrink with them: at size 34 a stroke of
  // 7 comes out as 2.38. The save and restore around it keep the scale from later drawing.
  ctx.scale(size / 100, size / 100)
  ctx.strokeStyle = ctx.fillStyle = INK
  ctx.lineWidth = width
  ctx.lineCap = ctx.lineJoin = 'round'
  for (const path of s) ctx.stroke(new Path2D(path))
  for (const path of fp) ctx.fill(new Path2D(path))
  for (const [cx, cy, radius, filled] of c) {
    ctx.beginPath()
    ctx.arc(cx, cy, radius, 0, 2 * Math.PI)
    if (filled) ctx.fill()
    else ctx.stroke()
  }
  ctx.restore()
}

/** The caption on a band of the day's colour; answers where that ends. */
function drawCaption(ctx: kit.Ctx, data: PosterChartData, day: string): number {
  const { zh, en } = qwChartLine(data)
  const text = qwL3(zh, en)
  const font = (size: number) => `500 ${size}px ${SERIF}`
  let size = qnT(25, 20)
  ctx.font = font(size)
  // Shrinks by one until the text fits 528 or the size is 15; the context keeps the last font for
  // the measuring below.
  while (size > 15 && ctx.measureText(text).width > 528) ctx.font = font(--size)
  // A text of up to 522 has 38 free on either side; beyond that the band stays at 598.
  const width = Math.min(INNER, ctx.measureText(text).width + 76)
  const [left, height] = [MIDDLE - width / 2, size + 32]
  kit.roundRect(ctx, left, 262, width, height, height / 2)
  ctx.fillStyle = day
  // Just the band is faint; the small bar at its left is drawn in full colour after the reset.
  ctx.globalAlpha = 0.11
  ctx.fill()
  ctx.globalAlpha = 1
  ctx.fillRect(left + 16, 262 + height / 2 - 12, 3, 24)
  kit.middle(ctx, text, 352, 262 + height / 2, font(size), INK)
  return 262 + height
}

/** The leaf of the chart, and a bar for each element. */
function drawElements(ctx: kit.Ctx, { cnt }: PosterChartData, top: number): void {
  const title = qwL3('五 行 统 计 · 八 字 本 气', 'FIVE ELEMENTS · PILLAR STEMS & BRANCHES')
  kit.line(ctx, title, MARGIN, top, `13px ${SANS}`, GREY)
  drawLeafIn(
    ctx,
    cnt,
    { x: MARGIN, y: top + 12, width: 266, height: 240 },
    {
      ...qnT({ size: 15, side: 3 }, { size: 12, side: 5.2 }),
      say: wx => `${named(wx).trim()} ${cnt[wx]}`,
    },
  )
  // At least 1, so that counts of nothing but zero do not divide by zero.
  const most = Math.max(1, ...ORDER.map(wx => cnt[wx]))
  // "none" is longer than 缺
  const full = qnT(240, 226)
  const bar = (y: number, width: number, colour: string) => {
    kit.roundRect(ctx, 366, y - 6, width, 12, 6)
    ctx.fillStyle = colour
    ctx.fill()
  }
  ORDER.forEach((wx, i) => {
    const y = top + 52 + 38 * i
    kit.middle(ctx, named(wx).trim(), qnT(344, 338), y, `600 ${qnT(15, 13)}px ${SERIF}`, WX_COLOR[wx])
    bar(y, full, 'rgba(46,43,38,.07)')
    // Bars are measured against the strongest element, not the total: in Chinese, with 3 as the
    // most, a count of 1 is 240 / 3 = 80 long. The floor of 12 is the bar's height, so its round
    // ends keep their shape. A zero leaves the pale track and a word in red.
    if (cnt[wx]) bar(y, Math.max(12, (full * cnt[wx]) / most), WX_COLOR[wx])
    const count = cnt[wx] ? String(cnt[wx]) : qwL3('缺', 'none')
    kit.middle(ctx, count, 644, y, `600 14px ${SANS}`, cnt[wx] ? INK : RED, 'right')
  })
}

/**
 * Stands at fixed heights and does not move with the parts above.
 */
function drawFoot(ctx: kit.Ctx, address: string): void {
  const ask = qwL3('扫码注册，了解您更多详细信息', 'Scan to sign up and learn more about yourself')
  const note = qwL3('仅供文化学习与自我认知参考', 'For cultural learning and self-reflection')
  footLines(
    ctx,
    [MARGIN, 470],
    [
      [kit.signature(), 976, `17px ${SERIF}`, INK],
      [ask, 1004, `13px ${SERIF}`, RED],
      [note, 1028, `11px ${SANS}`, GREY],
    ],
  )
  qwDrawQR(ctx, 548, 932, 96, address)
}
