/** An invitation as a picture: a line, who sends it, and a code that names them as referrer. */
import { QC } from '../../cloud/qc.ts'
import { WX_COLOR, type Wx } from '../../engine/elements.ts'
import { ORDER } from '../../engine/profiles.ts'
import { qwBN, qwTerm } from '../../i18n/brand.ts'
import { inScript, qnEn, qwL3 } from '../../i18n/lang.ts'
import { modules } from '../../shell/ports.ts'
import * as kit from '../../shell/poster/drawing.ts'
import { footLines } from '../../shell/poster/foot.ts'
import { qwDrawQR } from '../../shell/poster/qr.ts'
import { qwShareCodeLabel } from '../../shell/sharing/share_links.ts'
import { shortName } from '../chart/names.ts'
import { drawLeaf } from '../drawing/draw_leaf.ts'
import { leafOf } from '../drawing/leaf.ts'
import type { InviteLine } from '../texts/invite_lines.ts'
import { hueOf, type InviteTemplate, NIGHT, qwRefTplMeta } from './templates.ts'

/**
 * Paints the invitation on one canvas from the top down: frame, masthead and leaf at fixed places,
 * then the texts, whose last baseline is carried along in `y`, and below a thin rule the code and
 * what the app offers. The template gives the colours, and its id picks the special cases in the
 * frame and the leaf. All parts share one drawing context, and font, fill and alignment stay as
 * the last writer left them, so a piece of text sets what it needs before it is drawn.
 */
const HEIGHT = 1080
const { MARGIN, SANS, SERIF, WIDTH } = kit
const MIDDLE = WIDTH / 2
const INNER = WIDTH - 2 * MARGIN

/**
 * The fonts must be loaded before the call, since lines are broken and drawn at once; invite.ts
 * waits for `posterFonts` first.
 */
export function qwRefPosterCanvas(template: InviteTemplate, text: InviteLine, address: string): HTMLCanvasElement {
  const { bg, ink, soft, line } = template
  const hue = hueOf(template)
  const { canvas, ctx } = kit.surface(HEIGHT, bg)
  drawFrame(ctx, template)
  kit.masthead(ctx, template.acc, bg, { soft })
  drawWholeLeaf(ctx, template)

  const fitted = (words: string, y: number, font: string, fillStyle: string) => {
    Object.assign(ctx, { font, fillStyle, textAlign: 'center' })
    kit.qwBnFill(ctx, words, MIDDLE, y, INNER)
  }
  /** Lines of equal length about the middle; answers the last baseline. */
  const even = (words: string, y: number, font: string, fillStyle: string, width: number, lineHeight: number) => {
    Object.assign(ctx, { font, fillStyle, textAlign: 'center' })
    return kit.drawLines(ctx, kit.evenLines(ctx, words, width), MIDDLE, y, lineHeight)
  }
  const title = qwL3(`${kit.qwBnSp('青梧道')} · 五 行`, `${qwBN('QingWu Dao')} · Wu Xing`)
  fitted(title, 356, `600 42px ${SERIF}`, ink)
  fitted(qwRefTplMeta(template.id).headline, 396, `500 20px ${SERIF}`, hue)
  // The next block starts from the last baseline of this one: two Chinese lines end at 486 + 52 =
  // 538, so the English below them begins at 576.
  let y = even(qwL3(text.zh, text.en), 486, `500 35px ${SERIF}`, ink, 544, 52)
  // Chinese type sets ’ as wide as a character
  if (!qnEn()) y = even(text.en.replace(/’/g, "'"), y + 38, `17px ${SANS}`, soft, 544, 26)
  const wish = qnEn() ? (['italic 20', 30] as const) : (['22', 34] as const)
  // Never above 636, so a short text does not pull the wish up: after a single line at 486, 556
  // gives way to 636.
  y = even(qwTerm('tInvite'), Math.max(y + 70, 636), `${wish[0]}px ${SERIF}`, hue, 484, wish[1])
  // Held between 742 and 772 to stay above the rule at 796: a wish ending at 706 puts the sender
  // at 760, one ending at 740 would ask for 794 and gets 772.
  fitted(sender(), Math.min(772, Math.max(742, y + 54)), `19px ${SERIF}`, soft)
  ctx.fillStyle = line
  ctx.fillRect(MARGIN, 796, INNER, 1)
  drawFoot(ctx, template, address)
  return canvas
}

function drawFrame(ctx: kit.Ctx, { id, acc, acc2, line }: InviteTemplate): void {
  const frame = (inset: number, colour: string) => {
    ctx.strokeStyle = colour
    // The half pixel lets a line of width 1 fill one row of pixels instead of blurring over two.
    ctx.strokeRect(inset + 0.5, inset + 0.5, WIDTH - 2 * inset - 1, HEIGHT - 2 * inset - 1)
  }
  if (id === 'ink') {
    ctx.save()
    ctx.beginPath()
    ctx.rect(24, 24, WIDTH - 48, HEIGHT - 48)
    // The disc reaches up to y = 10, past the frame at 24, and is cut off there. The restore below
    // ends both the clip and the faint alpha, else the frame would be faint too.
    ctx.clip()
    ctx.globalAlpha = 0.07
    kit.disc(ctx, 570, 180, 170, acc)
    ctx.restore()
  }
  ctx.lineWidth = 1
  frame(24, id === 'seal' ? acc2 : line)
  if (id === 'seal') frame(30, line)
}

/** The leaf of everybody, with all its lobes. */
function drawWholeLeaf(ctx: kit.Ctx, { id, ink, acc, acc2 }: InviteTemplate): void {
  const inOne = Object.fromEntries(ORDER.map(wx => [wx, acc])) as Record<Wx, string>
  // Placed by hand, not fitted into a box: at scale 0.4 the upper lobe ends about 130 above the
  // middle, near y = 103, and the stem side stays clear of the title.
  drawLeaf(
    ctx,
    leafOf(),
    { x: MIDDLE, y: 233, scale: 0.4 },
    {
      ink: id === 'seal' ? acc2 : ink,
      colours: id === 'ink' ? inOne : id === 'seal' ? NIGHT : WX_COLOR,
      labels: id === 'seal' ? NIGHT : WX_COLOR,
      say: wx => wx,
      size: 18,
    },
  )
}

/** Who invites, by a name that gives neither address nor number away. */
function sender(): string {
  const name = qwRefNick()
  if (!name) return qwL3('一位朋友的邀请', 'An invitation from a friend')
  return qnEn() ? `An invitation from your friend ${name}` : `${inScript('来自朋友 ')}${name}${inScript(' 的邀请')}`
}

/** The nickname to print, or the empty text. */
function qwRefNick(): string {
  if (!QC.loggedIn()) return ''
  const name = QC.nick().trim()
  const address = QC.user()?.email.split('@')[0]
  // Also refuses what looks like a phone number: six or more digits, spaces, brackets or hyphens.
  // "123456" is held back, "12345" is printed.
  const private_ = name === '朋友' || name === address || name.includes('@') || /^\+?[\d\s()-]{6,}$/.test(name)
  return private_ ? '' : shortName(name, 16)
}

const FEATURES = [
  ['daily', '今日一签', 'Today’s Sign'],
  ['knowledge', '五行启蒙', 'Wu Xing basics'],
  ['library', '经典文献', 'classics'],
] as const

/** What the app has, without what is taken down. */
function features(): string {
  const on = FEATURES.filter(([id]) => !modules.qwModOff(id)).map(([, zh, en]) => qwL3(zh, en))
  return [qwTerm('tPaipanFull'), ...on].join(' · ')
}

function drawFoot(ctx: kit.Ctx, template: InviteTemplate, address: string): void {
  const { ink, soft } = template
  // White under any template, and 6 wider than the code on each side, so the code keeps a light
  // rim on dark paper.
  kit.roundRect(ctx, 52, 826, 162, 162, 10)
  ctx.fillStyle = '#FFFFFF'
  ctx.fill()
  qwDrawQR(ctx, 58, 832, 150, address)
  const code = qwShareCodeLabel()
  Object.assign(ctx, { font: `600 15px ${SANS}`, fillStyle: hueOf(template), textAlign: 'center' })
  if (code) kit.qwBnFill(ctx, code, 133, 1010, 170)
  kit.line(ctx, qwL3('扫码即来', 'Scan to join'), 238, 870, `600 24px ${SERIF}`, ink)
  Object.assign(ctx, { font: `17px ${SANS}`, fillStyle: soft })
  const about = qwL3(
    '，核心功能离线可用；注册时会自动填上推荐人。',
    '. Core features work offline; the referrer is filled in automatically when you sign up.',
  )
  kit.wrapText(ctx, features() + about, 238, 906, 394, 27)
  const note = qwL3(
    '五行文化学习与自我认知 · 仅供参考',
    'Wu Xing cultural learning & self-knowledge · for reference only',
  )
  if (!qnEn()) kit.line(ctx, note, MIDDLE, 1032, `14px ${SANS}`, soft, 'center')
  // it is longer and would run below the share code
  else footLines(ctx, [238, 394], [[note, 1032, `14px ${SANS}`, soft]])
}
