/** The words of a reading's picture: as large as their place allows, in lines that end where the sense pauses. */
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { inScript, qnEn, qwL3 } from '../../i18n/lang.ts'
import { type Ctx, evenLines, SANS, SERIF } from '../../shell/poster/drawing.ts'
import type { InviteTemplate } from '../referral/templates.ts'
import { hueOf } from '../referral/templates.ts'
import { srcEnOf } from './english.ts'
import { bare, CAT_EN, named, sourceLine } from './items.ts'

// ---- Lines ----

/** A word with its mark and blanks, blanks alone, or any other character. */
const TOKENS = /[A-Za-z0-9'’-]+[,.;:!?]?\s*|\s+|[\s\S]/gu
/** These never begin a line. */
const CLOSING = '，。；：、！？」』）》”·…,.;:!?'
const FULL_WIDTH = /^[\u3000-\u30ff\u3400-\u9fff\uff00-\uffef]$/

/** What was measured in each font, and in the present one. */
const measured = new Map<string, Map<string, number>>()
let widths = new Map<string, number>()

/** The font for the lines that are broken next. */
export function setFont(ctx: Ctx, font: string): void {
  ctx.font = font
  widths = measured.get(font) ?? new Map()
  measured.set(font, widths)
}

/** The width of a text in the present font. Measuring takes time, and Chinese characters are all equally wide. */
function widthOf(ctx: Ctx, text: string): number {
  const key = FULL_WIDTH.test(text) ? '国' : text
  let width = widths.get(key)
  if (width === undefined) {
    width = ctx.measureText(text).width
    widths.set(key, width)
  }
  return width
}

/** Lines as full as the width allows. */
export function qwCtLines(ctx: Ctx, text: string, width: number): string[] {
  const lines: string[] = []
  let line = ''
  let filled = 0
  for (const token of text.replace(/\s+/g, ' ').trim().match(TOKENS) ?? []) {
    const full = filled + widthOf(ctx, token.trimEnd()) > width
    if (line && full && token.trim() && !CLOSING.includes(token.charAt(0))) {
      lines.push(line.trimEnd())
      line = ''
      filled = 0
    }
    line += token
    filled += widthOf(ctx, token)
  }
  if (line.trim()) lines.push(line.trimEnd())
  return lines
}

/** An old line: its clauses one below the other where they are equally long, else as many on a line as find room. */
function clauseLines(ctx: Ctx, text: string, width: number, other: typeof qwCtLines): string[] {
  const clauses = text.match(/[^，。；：！？]+[，。；：！？」]*/g) ?? [text]
  const wide = clauses.map(clause => Array.from(clause).reduce((sum, char) => sum + widthOf(ctx, char), 0))
  if (wide.some(own => own > width)) return other(ctx, text, width)
  const [first = ''] = clauses
  if (clauses.length < 5 && first.length < 9 && clauses.every(({ length }) => length === first.length)) return clauses
  const lines: string[] = []
  let filled = width
  clauses.forEach((clause, i) => {
    const fits = filled + wide[i]! <= width
    if (fits) lines[lines.length - 1] += clause
    else lines.push(clause)
    filled = (fits ? filled : 0) + wide[i]!
  })
  return lines
}

/** The first `most` lines; the last one says that there were more. */
function cutTo(ctx: Ctx, lines: string[], most: number, width: number): string[] {
  if (lines.length <= most) return lines
  let last = Array.from(lines[most - 1]!)
  while (last.length > 1 && ctx.measureText(`${last.join('')}…`).width > width) last = last.slice(0, -1)
  return [...lines.slice(0, most - 1), `${last.join('').replace(/[，。；：、,.;:\s]+$/, '')}…`]
}

// ---- What is told ----

type Limits = Readonly<Record<'main' | 'sub' | 'gloss' | 'two', number>>

interface Block {
  text: string | undefined
  size: number
  weight: number
  face: 'serif' | 'sans'
  colour: string
  /** How many lines it may have. */
  limit: keyof Limits
  /** Above it. */
  gap: number
}

const FACES = { serif: SERIF, sans: SANS }
const LEADING = { serif: 1.5, sans: 1.62 }

export function blocksOf(k: ContentKind, item: ContentItem, template: InviteTemplate): Block[] {
  const { ink, soft } = template
  const hue = hueOf(template)
  const blocks = k === 'word' ? termBlocks(item, ink, soft, hue) : readingBlocks(item, ink, soft, hue)
  return blocks
    .map(([text, size, weight, face, colour, limit, gap]) => {
      return { text: text && inScript(text), size, weight, face, colour, limit, gap }
    })
    .filter(({ text }) => text)
}

type Told = [string | undefined, number, number, Block['face'], string, keyof Limits, number]

function readingBlocks(item: ContentItem, ink: string, soft: string, hue: string): Told[] {
  const { text = '', text_en, gloss, gloss_en, source = '', era, author } = item
  const main = (qnEn() && text_en) || text
  const by = [era, author].filter(Boolean).join(' · ')
  const chinese = `—— ${sourceLine(item)}${by && `  ${by}`}`
  const cited = qnEn() ? `— ${srcEnOf(item) || `《${bare(source)}》`}` : chinese
  return [
    [main, main.length > 60 ? 26 : 30, 500, 'serif', ink, 'main', 0],
    [main === text ? '' : text, 15, 400, 'serif', soft, 'sub', 22],
    [source && cited, 15, 400, 'serif', hue, 'two', 24],
    [qnEn() ? gloss_en : gloss, 14, 400, 'sans', soft, 'gloss', 26],
  ]
}

function termBlocks(item: ContentItem, ink: string, soft: string, hue: string): Told[] {
  const { term = '', term_en, pinyin, category, brief, brief_en, detail, detail_en, source } = item
  const name = (qnEn() && term_en) || term
  const below = qnEn() ? [name === term ? '' : term, pinyin].filter(Boolean).join(' · ') : pinyin
  const cited = source && qwL3('出处：', 'Source: ') + ((qnEn() && srcEnOf(item)) || `《${bare(source)}》`)
  return [
    [name, Array.from(name).length > 8 ? 30 : 40, 600, 'serif', ink, 'two', 0],
    [below, 15, 400, 'sans', soft, 'sub', 18],
    [qnEn() ? named(CAT_EN, category) : category, 14, 400, 'serif', hue, 'sub', 16],
    [qnEn() ? brief_en || detail_en : brief || detail, 17, 400, 'sans', ink, 'gloss', 28],
    [cited, 14, 400, 'serif', soft, 'sub', 22],
  ]
}

// ---- Fitting ----

interface Laid {
  lines: string[]
  font: string
  colour: string
  /** The first baseline, below the top of the whole. */
  y: number
  lineHeight: number
  /** A line that ends with a mark looks pushed to the left. */
  shift: number
}

export interface Body {
  blocks: Laid[]
  height: number
  /** What is not said in full: nothing (0), something beside the line or term itself (1), or that too (2). */
  lost: 0 | 1 | 2
}

/** `even` takes time and changes no height. */
function lay(ctx: Ctx, blocks: readonly Block[], width: number, scale: number, limits: Limits, even = false): Body {
  let y = 0
  let lost: Body['lost'] = 0
  const laid = blocks.flatMap(({ text, size, weight, face, colour, limit, gap }, i) => {
    const most = limits[limit]
    if (!most) {
      lost ||= 1
      return []
    }
    const px = Math.round(size * scale)
    const font = `${weight} ${px}px ${FACES[face]}`
    setFont(ctx, font)
    const other: typeof qwCtLines = even ? (...line) => evenLines(...line, qwCtLines) : qwCtLines
    const broken = limit === 'main' && !qnEn() ? clauseLines(ctx, text!, width, other) : other(ctx, text!, width)
    const lines = cutTo(ctx, broken, most, width)
    if (broken.length > most) lost = i === 0 ? 2 : lost || 1
    const lineHeight = Math.round(px * LEADING[face])
    const first = y + (i > 0 ? Math.round(gap * scale) : 0) + px
    y = first + (lines.length - 1) * lineHeight
    const shift = limit === 'main' && lines.length > 1 && !qnEn() ? px * 0.22 : 0
    return [{ lines, font, colour, y: first, lineHeight, shift }]
  })
  return { blocks: laid, height: y + Math.round(6 * scale), lost }
}

/** Lines are given up only where the smallest type still finds no room. */
const TIERS: readonly Limits[] = [
  { main: 6, sub: 3, gloss: 4, two: 2 },
  { main: 5, sub: 2, gloss: 2, two: 2 },
  { main: 4, sub: 1, gloss: 1, two: 2 },
  // a banner has room for a long line, but not for its explanation
  { main: 6, sub: 1, gloss: 0, two: 2 },
  { main: 3, sub: 1, gloss: 0, two: 2 },
]

/** The words in the largest type that finds room for all of them, or for as much of them as any type does. */
export function fitBody(
  ctx: Ctx,
  blocks: readonly Block[],
  [width, height]: readonly [number, number],
  [from, to]: readonly [number, number],
): Body {
  let [best, type, lines]: [number, number, Limits] = [3, to, TIERS[TIERS.length - 1]!]
  for (const limits of TIERS) {
    for (let step = 0; best > 0 && from - step * 0.05 > to - 0.01; step++) {
      const scale = from - step * 0.05
      const body = lay(ctx, blocks, width, scale, limits)
      if (body.height <= height && body.lost < best) [best, type, lines] = [body.lost, scale, limits]
    }
  }
  return lay(ctx, blocks, width, type, lines, true)
}
