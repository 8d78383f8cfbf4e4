/**
 * The wording tables of the deep reading: their shape, and the reader of the text files that hold them.
 *
 * A file is made of blocks with an empty line between them. The first line of a block is what it is about (a stem, a
 * ten god …), each other line one text: its field, the Chinese, the English, with ` | ` between them. Where a field
 * or a whole block stands several times, each chart gets one of them and keeps it, so that two readings seldom share a
 * sentence.
 */
import { qwHash } from '../base/hash.ts'

export interface ImageRow {
  /** An image word, and a clause that goes on from 「像…遇上…——」. */
  img: string
  scene: string
}

export interface Wording {
  GAN_IMG: (ImageRow & { gan: string })[]
  ZHI_IMG: (ImageRow & { zhi: string })[]
  /** By day pillar: a picture in words, and its mood in one. */
  RIZHU_SCENE: { gz: string; scene: string; mood: string }[]
  /** `care` stands below `strong` in one chart and below `weak` in another. */
  WX_HEALTH: { wx: string; organ: string; strong: string; weak: string; care: string }[]
  /** `study` goes on from 「…之力在你身上较显——」. */
  SS_DIM: {
    ss: string
    career: string
    family: string
    love_m: string
    love_f: string
    study: string
    social: string
  }[]
  RI_PERSONA: { gan: string; keywords: string[]; strength: string; shadow: string; grow: string }[]
  LN: {
    /** By the ten god of a year; `theme` stands beside past and coming years too. */
    liunian: { ss: string; theme: string; focus: string; body: string }[]
    dayun_tpl: string
  }
  ENC: { by_wx: { wx: string; lines: string[] }[]; closing: string[] }
}

/** The text files, by what they are about. */
export interface WordingFiles {
  stems: string
  branches: string
  dayPillars: string
  elements: string
  tenGods: string
  personas: string
  years: string
  endings: string
}

export const WORDING_LANGUAGES = ['zh', 'en'] as const
export type WordingLanguage = (typeof WORDING_LANGUAGES)[number]

/** The tables for one chart, which its pillars stand for. A text that is missing is empty. */
export function readWording(files: WordingFiles, pillars: string, language: WordingLanguage = 'zh'): Wording {
  const column = WORDING_LANGUAGES.indexOf(language) + 1
  const read = (file: string) => blocksOf(file, column, pillars)
  const years = read(files.years)
  const endings = read(files.endings)
  return {
    GAN_IMG: read(files.stems).map(({ about, text }) => ({ gan: about, img: text('img'), scene: text('scene') })),
    ZHI_IMG: read(files.branches).map(({ about, text }) => ({ zhi: about, img: text('img'), scene: text('scene') })),
    RIZHU_SCENE: read(files.dayPillars).map(({ about, text }) => ({
      gz: about,
      scene: text('scene'),
      mood: text('mood'),
    })),
    WX_HEALTH: read(files.elements).map(({ about, text }) => ({
      wx: about,
      organ: text('organ'),
      strong: text('strong'),
      weak: text('weak'),
      care: text('care'),
    })),
    SS_DIM: read(files.tenGods).map(({ about, text }) => ({
      ss: about,
      career: text('career'),
      family: text('family'),
      love_m: text('love_m'),
      love_f: text('love_f'),
      study: text('study'),
      social: text('social'),
    })),
    RI_PERSONA: read(files.personas).map(({ about, text, list }) => ({
      gan: about,
      keywords: list('keyword'),
      strength: text('strength'),
      shadow: text('shadow'),
      grow: text('grow'),
    })),
    LN: {
      liunian: years
        .filter(({ about }) => about !== LUCK)
        .map(({ about, text }) => ({ ss: about, theme: text('theme'), focus: text('focus'), body: text('body') })),
      dayun_tpl: years.find(({ about }) => about === LUCK)?.text('text') ?? '',
    },
    ENC: {
      by_wx: endings
        .filter(({ about }) => about !== CLOSING)
        .map(({ about, list }) => ({ wx: about, lines: list('line') })),
      closing: endings.find(({ about }) => about === CLOSING)?.list('line') ?? [],
    },
  }
}

/** The blocks that stand beside those of the ten gods and of the elements. */
const LUCK = '大运'
const CLOSING = '结尾'

interface Block {
  about: string
  /** All texts of a field. */
  list(field: string): string[]
  /** The one that this chart gets. */
  text(field: string): string
}

function blocksOf(file: string, column: number, pillars: string): Block[] {
  const choose = <T>(all: readonly T[], what: string): T | undefined =>
    all[Math.floor((qwHash(`${pillars} ${what}`) / 2 ** 32) * all.length)]
  const blocks = new Map<string, string[][][]>()
  for (const block of file.trim().split(/\n\s*\n/)) {
    const [about = '', ...lines] = block.split('\n').map(line => line.trim())
    blocks.set(about, [...(blocks.get(about) ?? []), lines.map(line => line.split(' | '))])
  }
  return [...blocks].map(([about, all]) => {
    const texts = choose(all, about) ?? []
    const list = (field: string) => texts.filter(([name]) => name === field).map(parts => parts[column] ?? '')
    return { about, list, text: field => choose(list(field), `${about} ${field}`) ?? '' }
  })
}
