/** A solar term as a picture to share, with a code that leads to the same term. */
import { jqYearTerms, QW_JQ_DEG, type SolarTermEntry } from '../../calendar/terms.ts'
import { jqFmt, jqZoneInfo } from '../../engine/term_zone.ts'
import { qwBN } from '../../i18n/brand.ts'
import { inScript, qnEn, qwL3 } from '../../i18n/lang.ts'
import { qwTrack } from '../../shell/ports.ts'
import * as kit from '../../shell/poster/drawing.ts'
import { posterFailed, qwOpenPosterModal } from '../../shell/poster/preview.ts'
import { qwDrawQR, qwQrSafe } from '../../shell/poster/qr.ts'
import { DRAWING_INKS, MOTIFS } from '../../shell/season/drawing.ts'
import { qwShareCodeLabel } from '../../shell/sharing/share_links.ts'
import { jqLinkSoon, jqShareUrl } from './link.ts'
import { dayLabel, jqBjMin, jqMonthGZ, jqShown, SEASONS_EN } from './shown_term.ts'

const HEIGHT = 1080
const MIDDLE = 345
const { GREY, INK, MARGIN, SANS, SERIF, WIDTH } = kit
const INNER = WIDTH - 2 * MARGIN

/** The accent of each season. */
const ACCENT = { 春: '#2E8B57', 夏: '#C0392B', 秋: '#B07A2A', 冬: '#2D6E9E' } as const

/** Makes the picture of a term (0 to 23) of a year and shows it. */
export async function jqShare(index: number, year: number): Promise<void> {
  const term = jqYearTerms(year)[index]
  if (!term) return
  await Promise.all([jqLinkSoon(term), kit.posterFonts()])
  const { name, en } = jqShown(term)
  try {
    qwOpenPosterModal(() => jqPosterCanvas(term), {
      kind: 'jieqi',
      target: term.id,
      share: true,
      name: qnEn()
        ? `${qwBN('QingWu Dao').replace(/\s/g, '')}-term-${en.replace(/[^A-Za-z0-9]+/g, '-')}-${year}`
        : inScript(`青梧道-节气-${name}-${year}`),
      shareTitle: `${qwL3(`青梧道 · ${name}`, `QingWu Dao · ${en}`)} · ${jqBjMin(term)}`,
    })
    qwTrack.feature('jieqi_poster_open')
  } catch {
    posterFailed()
  }
}

export function jqPosterCanvas(term: SolarTermEntry): HTMLCanvasElement {
  const english = qnEn()
  const { tz, south, label } = jqZoneInfo(english)
  const { name, en, idx, season, otherTag } = jqShown(term)
  const accent = ACCENT[season]
  const { canvas, ctx } = kit.surface(HEIGHT)
  const centred = (text: string, y: number, font: string, colour: string) =>
    kit.line(ctx, text, MIDDLE, y, font, colour, 'center')
  /** Zones and brands can have long names. */
  const fitted = (text: string, y: number, font: string) => {
    Object.assign(ctx, { font, fillStyle: GREY, textAlign: 'center' })
    kit.qwBnFill(ctx, text, MIDDLE, y, INNER)
  }
  kit.frame(ctx, HEIGHT)
  kit.emblem(ctx, HEIGHT, accent, MOTIFS[idx]!, DRAWING_INKS[idx]!)
  kit.masthead(ctx, accent)

  centred(qwL3(`二 十 四 节 气 · ${term.y}`, `24 SOLAR TERMS · ${term.y}`), 160, `15px ${SERIF}`, GREY)
  centred(inScript(name), 286, `600 96px ${SERIF}`, INK)
  centred(south ? `${en}  ·  ${inScript(otherTag)}` : en, 322, `500 18px ${SANS}`, accent)
  ctx.fillStyle = accent
  ctx.fillRect(305, 345.4, 80, 1.2)

  const at = jqFmt(term.ms, tz)
  centred(`${dayLabel(at)}  ${at.time}`, 410, `600 40px ${SERIF}`, INK)
  const beijing = tz === 'Asia/Shanghai' ? '' : `  ·  ${qwL3('北京时间 ', 'Beijing ')}${term.bj.slice(5)}`
  fitted(`${qwL3('交节时刻 · ', 'Exact moment · ')}${inScript(label)}${beijing}`, 440, `14px ${SANS}`)
  const facts = qwL3(
    `太阳黄经 ${QW_JQ_DEG[term.i]}°  ·  月建 ${jqMonthGZ(term)}  ·  ${season}季 第 ${(idx % 6) + 1} 个节气`,
    `Solar longitude ${QW_JQ_DEG[term.i]}°  ·  Month ${jqMonthGZ(term)}  ·  ${SEASONS_EN[season]} · term ${(idx % 6) + 1} of 6`,
  )
  fitted(facts, 466, `14px ${SANS}`)

  const end = drawTexts(ctx, term, accent)
  drawFoot(ctx, term, accent, Math.min(870, Math.max(846, end + 14)))
  fitted(
    qwBN(qwL3('青梧道 · 五行  ·  文化学习 · 自我认知', 'QingWu Dao · Wu Xing  ·  Culture & self-knowledge')),
    1030,
    `12px ${SANS}`,
  )
  return canvas
}

/** Pentads, quotation and meaning; answers where they end. */
function drawTexts(ctx: kit.Ctx, term: SolarTermEntry, accent: string): number {
  const english = qnEn()
  const { info } = jqShown(term)
  let y = 512

  ctx.font = `${english ? 13 : 15}px ${SERIF}`
  const pentads = info.sanhou.map(inScript)
  const widths = pentads.map(text => ctx.measureText(text).width + 28)
  const row = widths.reduce((sum, width) => sum + width, 12 * (widths.length - 1))
  const oneRow = row <= INNER
  let x = MIDDLE - row / 2
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  ctx.lineWidth = 1
  ctx.strokeStyle = accent
  ctx.fillStyle = INK
  pentads.forEach((text, i) => {
    const width = widths[i]!
    const left = oneRow ? x : MIDDLE - width / 2
    kit.roundRect(ctx, left, y - 15, width, 30, 15)
    ctx.stroke()
    ctx.fillText(text, left + width / 2, y + 1)
    if (oneRow) x += width + 12
    else y += 38
  })
  ctx.textBaseline = 'alphabetic'
  y += oneRow ? 46 : 8

  ctx.fillStyle = accent
  ctx.fillRect(MARGIN, y - 6, 3, 58)
  ctx.font = `500 ${english ? 16 : 19}px ${SERIF}`
  ctx.fillStyle = INK
  const classic = english ? info.classic : `「${inScript(info.classic)}」`
  const last = kit.wrapText(ctx, classic, 76, y + 16, 556, english ? 24 : 30)
  if (info.classicSrc) kit.line(ctx, `—— ${inScript(info.classicSrc)}`, 76, last + 26, `13px ${SANS}`, GREY)
  y = last + (english ? 34 : 58)

  ctx.font = `16px ${SANS}`
  ctx.fillStyle = INK
  return kit.wrapText(ctx, inScript(info.intro), MARGIN, y + 10, INNER, 27) + 16
}

/** The code and what it leads to. Where there are no share pages, the picture only says where it comes from. */
function drawFoot(ctx: kit.Ctx, term: SolarTermEntry, accent: string, top: number): void {
  ctx.fillStyle = 'rgba(46,43,38,.16)'
  ctx.fillRect(MARGIN, top - 30, INNER, 1)
  const address = qwQrSafe(jqShareUrl(term))
  if (address) {
    kit.roundRect(ctx, MARGIN - 6, top - 6, 150, 150, 10)
    ctx.fillStyle = '#FFFFFF'
    ctx.fill()
  }
  const code = qwDrawQR(ctx, MARGIN, top, 138, address)
  const left = code ? 226 : MARGIN
  const title = code
    ? qwL3('扫码看二十四节气', 'Scan for all 24 terms')
    : qwBN(qwL3('在青梧道看二十四节气', 'All 24 terms in QingWu Dao'))
  kit.line(ctx, title, left, top + 34, `600 19px ${SERIF}`, INK)
  ctx.font = `14px ${SANS}`
  ctx.fillStyle = GREY
  const about = qwL3(
    '交节时刻精确到秒，1900–2099 任意年份，可选时区与南北半球；点节气看释义、三候与古籍说法。',
    'Exact moments to the second, any year 1900–2099, your time zone and hemisphere; tap a term for its meaning, pentads and classical sources.',
  )
  const last = kit.wrapText(ctx, about, left, top + 64, WIDTH - MARGIN - left, 23)
  const label = code && qwShareCodeLabel()
  const y = Math.min(top + 140, Math.max(top + 118, last + 28))
  if (label) kit.line(ctx, label, left, y, `600 15px ${SANS}`, accent)
}
