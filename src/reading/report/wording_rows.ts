/** Finds what the wording tables say about a stem, a branch, a ten god … Any table, row or text may be missing. */
import type { ImageRow, Wording, YearTexts } from '../wording.ts'

type Row<K extends keyof Wording> = Wording[K] extends readonly (infer R)[] ? Partial<R> : never

const NO_IMAGE: ImageRow = { img: '', scene: '' }

/** Of two rows about the same the later one counts. */
function last<R>(rows: readonly R[] | undefined, key: keyof R, value: unknown): R | undefined {
  return (Array.isArray(rows) ? rows : []).filter(row => row?.[key] === value).pop()
}

const filled = (texts: Partial<YearTexts> = {}) =>
  Object.fromEntries(Object.entries(texts).filter(([, text]) => text))

export function wordingRows(tables: Partial<Wording> | null) {
  const { OPEN, GAN_IMG, ZHI_IMG, RIZHU_SCENE, WX_HEALTH, SS_DIM, RI_PERSONA, LN, ENC } = tables ?? {}
  return {
    habit: (about: string) => last(OPEN, 'about', about)?.habit,
    ganImg: (gan: string): ImageRow => ({ ...NO_IMAGE, ...last(GAN_IMG, 'gan', gan) }),
    zhiImg: (zhi: string): ImageRow => ({ ...NO_IMAGE, ...last(ZHI_IMG, 'zhi', zhi) }),
    rzScene: (gz: string): Row<'RIZHU_SCENE'> | undefined => last(RIZHU_SCENE, 'gz', gz),
    wxHealth: (wx: string): Row<'WX_HEALTH'> | undefined => last(WX_HEALTH, 'wx', wx),
    ssDim: (ss: string | undefined): Row<'SS_DIM'> | undefined => last(SS_DIM, 'ss', ss),
    riPersona: (gan: string): Row<'RI_PERSONA'> | undefined => last(RI_PERSONA, 'gan', gan),
    /** Texts for those who are not grown up stand in for the others, where there are some. */
    lnTheme(ss: string, young: boolean): Partial<YearTexts> | undefined {
      const row = last(LN?.liunian, 'ss', ss)
      return young && row ? { ...row, ...filled(row.young) } : row
    },
    luckText: LN?.dayun_tpl,
    encByWx: (wx: string) => last(ENC?.by_wx, 'wx', wx),
    closings: ENC?.closing ?? [],
  }
}

export type WordingRows = ReturnType<typeof wordingRows>
