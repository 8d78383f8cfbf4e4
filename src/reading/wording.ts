/**
 * The wording tables of the deep reading: their shape, and the reader of the text files that hold them.
 *
 * A file is made of blocks with an empty line between them. The first line of a block is what it is about (a stem, a
 * ten god …), each other line one text: its field, the Chinese, the English, with ` | ` between them. Where a field
 * or a whole block stands several times, each chart gets one of them and keeps it, so that two readings seldom share a
 * sentence. Fields that end in `_young` are for those who are not grown up.
 * Of these only `habit`, `career` and `study` speak of school: small children get the others, too.
 */
import { qwHash } from '../base/hash.ts'

export interface ImageRow {
  /** An image word, and a clause that goes on from 「像…遇上…——」. */
  img: string
  scene: string
}

/** What somebody who is not grown up reads instead: of school, home and friends. */
export type YoungSides = Record<'career' | 'family' | 'love' | 'study' | 'social', string>

export interface Wording {
  /**
   * What a reading begins with: habits by day stem and strongest element (甲木), by the month (子月) and the hour (子时); of
   * small children by day stem alone.
   */
  OPEN: { about: string; habit: string; young?: { habit: string } }[]
  GAN_IMG: (ImageRow & { gan: string })[]
  ZHI_IMG: (ImageRow & { zhi: string })[]
  /** By day pillar: a picture in words, and its mood in one. */
  RIZHU_SCENE: { gz: string; scene: string; mood: string }[]
  /** What to try goes with its scene: `strong_care` with `strong`, `care` with `weak`. */
  WX_HEALTH: ({ wx: string; organ: string; young?: HealthTexts } & HealthTexts)[]
  /** `study` goes on from 「…之力在你身上较显——」. */
  SS_DIM: {
    ss: string
    career: string
    family: string
    love_m: string
    love_f: string
    study: string
    social: string
    /** Empty where the others do for everybody. */
    young?: YoungSides
  }[]
  RI_PERSONA: ({ gan: string; keywords: string[]; young?: PersonaTexts } & PersonaTexts)[]
  LN: {
    /** By the ten god of a year; `theme` stands beside past and coming years too. */
    liunian: ({ ss: string; young?: YearTexts } & YearTexts)[]
    dayun_tpl: string
  }
  ENC: { by_wx: { wx: string; lines: string[] }[]; closing: string[] }
}

type HealthTexts = Record<'strong' | 'strong_care' | 'weak' | 'care', string>
type PersonaTexts = Record<'strength' | 'shadow' | 'grow', string>
export type YearTexts = Record<'theme' | 'focus' | 'body', string>

/** The text files, by what they are about. */
export interface WordingFiles {
  openings: string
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
    OPEN: read(files.openings).map(({ about, text }) => ({
      about,
      habit: text('habit'),
      young: { habit: text('habit_young') },
    })),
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
      strong_care: text('strong_care', 'strong'),
      weak: text('weak'),
      care: text('care', 'weak'),
      young: {
        strong: text('strong_young'),
        strong_care: text('strong_care_young'),
        weak: text('weak_young'),
        care: text('care_young'),
      },
    })),
    SS_DIM: read(files.tenGods).map(({ about, text }) => ({
      ss: about,
      career: text('career'),
      family: text('family'),
      love_m: text('love_m'),
      love_f: text('love_f'),
      study: text('study'),
      social: text('social'),
      young: {
        career: text('career_young'),
        family: text('family_young'),
        love: text('love_young'),
        study: text('study_young'),
        social: text('social_young'),
      },
    })),
    RI_PERSONA: read(files.personas).map(({ about, text, list }) => ({
      gan: about,
      keywords: list('keyword'),
      strength: text('strength'),
      shadow: text('shadow'),
      grow: text('grow'),
      young: { strength: text('strength_young'), shadow: text('shadow_young'), grow: text('grow_young') },
    })),
    LN: {
      liunian: years
        .filter(({ about }) => about !== LUCK)
        .map(({ about, text }) => ({
          ss: about,
          theme: text('theme'),
          focus: text('focus'),
          body: text('body'),
          young: { theme: text('theme_young'), focus: text('focus_young'), body: text('body_young') },
        })),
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
  /** The one that this chart gets; what belongs to the texts of another field is drawn with them. */
  text(field: string, drawnWith?: string): string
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
    return { about, list, text: (field, drawnWith = field) => choose(list(field), `${about} ${drawnWith}`) ?? '' }
  })
}
