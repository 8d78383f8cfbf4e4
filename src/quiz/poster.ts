/** The quiz's result as a picture, on a screen of its own. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { QN_WX_EN, type Wx } from '../engine/elements.ts'
import { ELEMENTS } from '../engine/profiles.ts'
import { qwBN } from '../i18n/brand.ts'
import { qnEn, qnT, qwL3 } from '../i18n/lang.ts'
import { translated } from '../i18n/text.ts'
import * as kit from '../shell/poster/drawing.ts'
import { savePicture } from '../shell/poster/share.ts'
import { appToast } from '../shell/toast.ts'
import { drawRadarOn, type ElementCounts } from './radar.ts'
import { DRAWING, inBalance } from './result_rules.ts'
import './poster.css'

/** What the picture tells: the answers counted per element, and the dominant one. */
export interface PosterResult {
  readonly c: ElementCounts
  readonly dom: Wx
}

const HEIGHT = 1180
const MIDDLE = 345

/** The screen was entered: draws the picture of a result once it is laid out. */
export function openPoster(result: PosterResult): void {
  setTimeout(() => guard('poster', () => kit.posterFonts().then(() => drawPoster(result))), 60)
}

/** Draws a result on the screen's canvas. */
function drawPoster({ c, dom }: PosterResult): void {
  const canvas = byId<HTMLCanvasElement>('poster-canvas')
  if (!canvas) return
  const { GREY, INK, PAPER, RED, SANS, SERIF } = kit
  const { color, role, roleEn, short, classic } = ELEMENTS[dom]
  const { ctx } = kit.surface(HEIGHT, PAPER, canvas)
  const centred = (text: string, y: number, font: string, colour: string) =>
    kit.line(ctx, text, MIDDLE, y, font, colour, 'center')
  /** What a brand may call itself is set smaller where it is too long. */
  const fitted = (text: string, y: number, font: string, colour: string) => {
    Object.assign(ctx, { font, fillStyle: colour, textAlign: 'center' })
    kit.qwBnFill(ctx, text, MIDDLE, y, 578)
  }
  kit.frame(ctx, HEIGHT)
  kit.emblem(ctx, HEIGHT, color, DRAWING[dom], color)
  kit.masthead(ctx, RED, PAPER, { margin: 56, tile: 52, baseline: 80 })

  const name = qwL3('青梧道', 'QingWu Dao')
  const slogan = qwL3('借五行，识本心', 'Know your heart through Wu Xing')
  fitted(kit.qwBnSp(name), 226, `bold 88px ${SERIF}`, INK)
  // the longer English line reaches the drawing, over which only ink can be read
  centred(slogan, 272, `20px ${SERIF}`, qnEn() ? INK : GREY)

  drawRadarOn(ctx, MIDDLE, 462, 132, c, { dotR: 5, labelDist: 26, labelSize: 20 })

  if (inBalance(c)) {
    centred(qwL3('我 的 五 行', 'MY FIVE ELEMENTS'), 648, `15px ${SANS}`, GREY)
    centred(qwL3('五行均衡', 'In balance'), 700, `bold 38px ${SERIF}`, INK)
    ctx.font = `25px ${SERIF}`
    kit.wrapText(ctx, translated('《中庸》言：「致中和，天地位焉，万物育焉。」'), MIDDLE, 800, 570, 40, 'center')
  } else {
    centred(qwL3('我 的 五 行 主 导', 'MY DOMINANT ELEMENT'), 648, `15px ${SANS}`, GREY)
    centred(`${qnT(dom, QN_WX_EN[dom])}  ·  ${qnEn() ? roleEn : translated(role)}`, 700, `bold 38px ${SERIF}`, color)
    ctx.font = `18px ${SANS}`
    ctx.fillStyle = INK
    kit.wrapText(ctx, translated(short), MIDDLE, 742, 540, 30, 'center')

    centred(translated(classic.src), 836, `15px ${SERIF}`, RED)
    ctx.font = `25px ${SERIF}`
    ctx.fillStyle = INK
    kit.wrapText(ctx, translated(classic.txt), MIDDLE, 878, 570, 40, 'center')
  }

  ctx.fillStyle = 'rgba(46,43,38,.16)'
  ctx.fillRect(150, 967.5, 390, 1)
  fitted(`${qwBN(name)} · ${qwBN(slogan)}`, 1016, `18px ${SERIF}`, GREY)
}

/** Keeps the picture on the device. */
async function savePoster(): Promise<void> {
  const canvas = byId<HTMLCanvasElement>('poster-canvas')
  if (!canvas) return
  const name = qwBN('青梧道-我的五行')
  if ((await savePicture(canvas, `${name}.png`, name)) === 'failed') {
    appToast(
      qnT('保存失败，请长按或右键图片另存为。', "Couldn't save; long-press or right-click the image to save it."),
      3200,
    )
  }
}

actions('tap', { savePoster })
