/** The day as a picture: the sign itself, the sign in the colours of a solar term, or the day's quotation. */
import { actions } from '../../base/actions.ts'
import { html } from '../../base/html.ts'
import { localDay } from '../../calendar/dates.ts'
import { QW_JQ_NAMES, termEn } from '../../calendar/terms.ts'
import { QN_WX_EN, WX_COLOR, wxOf } from '../../engine/elements.ts'
import { inScript, qnEn, qnT, qwL3 } from '../../i18n/lang.ts'
import { translated } from '../../i18n/text.ts'
import { offToast } from '../../shell/off_toast.ts'
import { modules, qwTrack } from '../../shell/ports.ts'
import * as kit from '../../shell/poster/drawing.ts'
import { drawFoot, FOOT } from '../../shell/poster/foot.ts'
import { posterFailed, qwOpenPosterModal, showVersion } from '../../shell/poster/preview.ts'
import { DRAWING_INKS, MOTIFS } from '../../shell/season/drawing.ts'
import { qwShareFallback } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { drawMoon } from '../drawing/moon.ts'
import { type DailyRecord, shownSign } from './card.ts'
import { jieqiWindow, type SolarTermWindow } from './day.ts'
import { dayWords } from './day_words.ts'

const { GREY, INK, MARGIN, RED, SANS, SERIF, WIDTH } = kit
const MIDDLE = WIDTH / 2
/**
 * The width that running text may fill between the two margins.
 */
const INNER = WIDTH - 2 * MARGIN

/**
 * The names go out in the chips' data-t and come back as plain text in dailySetTpl, where a cast
 * takes the place of a check.
 */
export type DailyTemplate = 'classic' | 'jieqi' | 'quote'

/**
 * The colours of one version. PLAIN serves the classic and the quote picture; a term takes the
 * entry of JQ_SEASON at its season, 0 to 3.
 */
interface Skin {
  paper: string
  accent: string
  /** Of the term's name and drawing. */
  term: string
}

const PLAIN: Skin = { paper: kit.PAPER, accent: RED, term: RED }
/** From spring to winter. */
const JQ_SEASON: readonly Skin[] = [
  { paper: '#EEF4E8', term: '#3E7C50', accent: '#B4552E' },
  { paper: '#EDF4EE', term: '#2E6E52', accent: '#B03A2E' },
  { paper: '#F6EFDD', term: '#9A6A2F', accent: '#A6392C' },
  { paper: '#EDF1F5', term: '#41586E', accent: '#8C3A2E' },
]

/**
 * Stays undefined on a Chinese page, and until ready has run; pentadsOf then falls back to the
 * Chinese pentads.
 */
let english: typeof import('../../almanac/terms/shown_term.ts') | undefined

/** Gets what a picture waits for. */
export async function ready(): Promise<void> {
  // Lines are wrapped and centred by measured widths, so the fonts have to be there before the
  // first drawing.
  await kit.posterFonts()
  if (qnEn()) english = await import('../../almanac/terms/shown_term.ts')
}

/**
 * A function, so that the script is asked for whenever a picture is named and not once at loading.
 */
const names = () => ({ name: inScript('青梧道-今日一签'), shareTitle: inScript('青梧道 · 今日一签') })

/** Shows the day of the last card as a picture, with its other versions to choose from. */
export async function dailyPoster(): Promise<void> {
  if (offToast('daily')) return
  // There is no record before dailyShow has made a card, nor after a qw:auth event has cleared it.
  if (!shownSign) {
    appToast(qnT('今日一签还没准备好，稍后再试', 'Today’s Sign isn’t ready yet, try again later'))
    return
  }
  const { quote } = shownSign
  // Near a term its version comes first and is the one that opens. With 冬至 on 22 December that
  // holds from the 19th to the 25th; on other days the classic version opens. The quote version is
  // offered when the record has a quotation, and a single version gets no row of chips.
  const term = jieqiWindow(localDay())
  const first = term ? 'jieqi' : 'classic'
  const versions: [DailyTemplate, string][] = [['classic', qnT('今日版', 'Classic')]]
  if (term) versions.unshift(['jieqi', qnT(`节气 · ${term.name}`, `Solar term · ${termEn(term.name)}`)])
  if (quote) versions.push(['quote', qnT('金句卡', 'Quote Card')])
  const chips = versions.map(
    ([key, label]) =>
      html`<button data-tap="dailySetTpl" data-t="${key}" aria-pressed="${String(key === first)}"${key === first && html` class="on"`}>${label}</button>`,
  )
  try {
    await ready()
    const record = shownSign
    qwOpenPosterModal(() => dailyPosterCanvas(record, first, term), {
      kind: 'daily',
      target: first,
      ...names(),
      chips: versions.length > 1 ? html`<div class="dp-tpl">${chips}</div>` : undefined,
    })
    // Counted after the preview was opened; an error in loading or opening goes to posterFailed
    // instead.
    qwTrack.feature('daily_poster_open')
  } catch {
    posterFailed()
  }
}

function dailySetTpl({ dataset }: HTMLElement): void {
  const template = dataset.t as DailyTemplate
  // Read anew at the tap: when a qw:auth event has cleared the record since the picture opened,
  // the chip does nothing.
  const record = shownSign
  if (!record || modules.qwModOff('daily')) return
  showVersion(() => dailyPosterCanvas(record, template, jieqiWindow(localDay())), template, names())
  qwTrack.feature(`daily_poster_tpl_${template}`)
}

/**
 * Draws the text twice. The first pass, on a surface of height 1, only finds out where the wrapped
 * text ends; the second goes onto the real canvas, above the emblem or moon. The draw functions
 * must therefore give the same result on both and not depend on the height.
 */
function dailyPosterCanvas(
  record: DailyRecord,
  template: DailyTemplate,
  term: SolarTermWindow | null,
): HTMLCanvasElement {
  const season = template === 'jieqi' ? term : null
  // Without a quotation the quote version becomes the plain day picture. This test is also what
  // allows drawQuoteOnly to take record.quote as present.
  const quoteOnly = template === 'quote' && record.quote !== null
  const skin = season ? JQ_SEASON[season.season]! : PLAIN
  const draw = (ctx: kit.Ctx) => (quoteOnly ? drawQuoteOnly(ctx, record) : drawDay(ctx, record, skin, season))
  // If the text ends at 1000, the height is 1016 + FOOT and the foot begins at 1016. Short texts
  // still get 900, or 640 for the quotation alone.
  const height = Math.max(quoteOnly ? 640 : 900, draw(kit.surface(1).ctx) + FOOT + 16)
  const { canvas, ctx } = kit.surface(height, skin.paper)
  if (season) {
    // One index serves the names, the motifs and their inks, so the three lists have to keep the
    // same order.
    const i = QW_JQ_NAMES.indexOf(season.name)
    kit.emblem(ctx, height, skin.term, MOTIFS[i]!, DRAWING_INKS[i]!)
    ctx.strokeStyle = skin.term
    ctx.globalAlpha = 0.5
    ctx.strokeRect(30, 30, WIDTH - 60, height - 60)
    // Back to full strength, or the masthead and the text would come out half transparent.
    ctx.globalAlpha = 1
  } else {
    drawMoon(ctx, [566, 186, 66], record.day.moon, WX_COLOR[record.day.wx], skin.paper)
  }
  kit.frame(ctx, height)
  kit.masthead(ctx, skin.accent, skin.paper)
  draw(ctx)
  const words = qwL3('每天一签 · 六十甲子，天天不同', 'A sign a day, a new one for sixty days')
  drawFoot(ctx, height - FOOT, words, qwShareFallback(), skin.accent)
  return canvas
}

/** Title and date, which all versions have. */
function drawHead(ctx: kit.Ctx, title: string, { day }: DailyRecord, accent: string): void {
  kit.line(ctx, title, MIDDLE, 186, `600 24px ${SERIF}`, accent, 'center')
  // beside the moon
  Object.assign(ctx, { font: `15px ${SANS}`, fillStyle: GREY })
  // Both languages part the dates with a wide space; two ordinary ones stand for it here.
  kit.qwBnFill(ctx, dayWords(day).replace(/\u3000/g, '  '), MIDDLE, 222, 290)
}

/** A line that is right-aligned and names a source. */
function attribute(ctx: kit.Ctx, source: string, y: number, size: number, accent: string): void {
  kit.line(ctx, qwL3(`—— ${source}`, `— ${source}`), WIDTH - MARGIN, y, `${size}px ${SERIF}`, accent, 'right')
}

/** In the marks of the page's language. */
const quoted = (text: string) => qwL3(`「${text}」`, `“${text}”`)

/**
 * Answers where the quotation ends, with room below its source. Call it with a quotation in the
 * record.
 */
function drawQuoteOnly(ctx: kit.Ctx, record: DailyRecord): number {
  const { q, v, p } = record.quote!
  drawHead(ctx, qwL3('今 日 金 句', "TODAY'S LINE"), record, RED)
  kit.dashes(ctx, 258)
  const length = qnEn() ? q.length / 2 : q.length
  const size = length <= 14 ? 32 : length <= 24 ? 26 : 22
  Object.assign(ctx, { font: `600 ${size}px ${SERIF}`, fillStyle: INK })
  // The mark 「 has its stroke in the right half of its square. Starting half a character further
  // left, 16 at 32 px, brings the stroke to the margin; the English mark needs no shift.
  let y = kit.wrapText(ctx, quoted(q), MARGIN - qnT(size / 2, 0), 336, INNER, Math.round(size * 1.72)) + 56
  Object.assign(ctx, { font: `16px ${SANS}`, fillStyle: GREY })
  y = kit.wrapText(ctx, inScript(v), MARGIN, y, INNER, 28) + 40
  attribute(ctx, p, y, 16, RED)
  return y + 24
}

const pentadsOf = ({ name, hou }: SolarTermWindow): string =>
  english?.pentadsOf(QW_JQ_NAMES.indexOf(name)).join(' · ') ?? inScript(hou)

/** The sign; answers where it ends. */
function drawDay(ctx: kit.Ctx, record: DailyRecord, skin: Skin, term: SolarTermWindow | null): number {
  const { greet, bless, quote } = record
  const { accent } = skin
  drawHead(ctx, qwL3('今 日 一 签', "TODAY'S SIGN"), record, accent)
  // From here y is handed from block to block, and a block that is left out takes up no room.
  // Without a term the pillar stands at 258 + 120 = 378.
  let y = 258
  if (term) {
    const name = qnEn() ? termEn(term.name) : inScript(`「 ${Array.from(term.name).join(' ')} 」`)
    kit.line(ctx, name, MIDDLE, y + 42, `600 34px ${SERIF}`, skin.term, 'center')
    Object.assign(ctx, { font: `14px ${SERIF}`, fillStyle: GREY })
    // in English they would run across the drawing, and stand below it
    y = kit.wrapText(ctx, pentadsOf(term), MIDDLE, y + qnT(76, 134), INNER, 22, 'center') + 36
  }
  y = drawPillar(ctx, record, skin, y + 120)
  // The greeting and the blessing are empty when the service has switched them off.
  if (greet) {
    Object.assign(ctx, { font: `17px ${SERIF}`, fillStyle: accent })
    y = kit.wrapText(ctx, greet, MIDDLE, y, INNER, 28, 'center') + 32
  }
  if (bless) {
    kit.dashes(ctx, y)
    Object.assign(ctx, { font: `23px ${SERIF}`, fillStyle: INK })
    y = kit.wrapText(ctx, inScript(bless), MARGIN, y + 52, INNER, 42) + 46
  }
  // A term's picture leaves the quotation out; it can still be had as the quote version.
  if (quote && !term) {
    kit.dashes(ctx, y)
    Object.assign(ctx, { font: `20px ${SERIF}`, fillStyle: INK })
    y = kit.wrapText(ctx, quoted(quote.q), MARGIN - qnT(10, 0), y + 50, INNER, 35) + 32
    Object.assign(ctx, { font: `14px ${SANS}`, fillStyle: GREY })
    y = kit.wrapText(ctx, inScript(quote.v), MARGIN, y, INNER, 25) + 34
    attribute(ctx, quote.p, y, 14, accent)
    y += 20
  }
  return y
}

/** The day pillar with its element and nayin below; answers where the next text stands. */
function drawPillar(ctx: kit.Ctx, { day }: DailyRecord, { paper }: Skin, y: number): number {
  const { gz, wx, nayin } = day
  const [large, small] = [`700 96px ${SERIF}`, `600 30px ${SERIF}`]
  // Leaves ctx.font changed, so whoever draws afterwards has to set a font of its own.
  const width = (text: string, font: string) => {
    ctx.font = font
    return ctx.measureText(text).width
  }
  const [stem, branch] = [gz.charAt(0), gz.charAt(1)]
  const [stemWidth, branchWidth] = [width(stem, large), width(branch, large)]
  // Centres both characters and the small 日 as one group. If each is as wide as its font size,
  // that is 96 + 96 + 16 + 30 = 238, and the stem begins 119 left of the middle.
  let x = MIDDLE - (stemWidth + branchWidth + 16 + width('日', small)) / 2
  kit.line(ctx, stem, x, y, large, WX_COLOR[wx])
  // The branch has an element of its own, while wx is that of the stem; the two may differ in
  // colour.
  kit.line(ctx, branch, x + stemWidth, y, large, WX_COLOR[wxOf(branch)!])
  kit.line(ctx, '日', x + stemWidth + branchWidth + 16, y, small, INK)

  // Soft hyphens help a page to break words. This line is drawn in one piece, so they are taken
  // out before it is measured.
  const meta = qwL3(
    `日主属${wx}  ·  纳音 ${nayin}`,
    `${QN_WX_EN[wx]} day  ·  ${translated(nayin).replace(/\u00ad/g, '')}`,
  )
  // The 32 are the disc, 24 across, and a gap of 8 before the words.
  x = MIDDLE - (width(meta, `15px ${SANS}`) + 32) / 2
  kit.disc(ctx, x + 12, y + 49, 12, WX_COLOR[wx])
  kit.line(ctx, wx, x + 12, y + 54, `600 13px ${SERIF}`, paper, 'center')
  kit.line(ctx, meta, x + 32, y + 54, `15px ${SANS}`, GREY)
  // The next text stands 48 below the line with the element.
  return y + 102
}

actions('tap', { dailySetTpl })
