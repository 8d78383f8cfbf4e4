/** Finds what the wording tables say about a stem, a branch, a ten god … Any table, row or text may be missing. */
import type { ImageRow, Wording, YearTexts } from '../wording.ts'

type Row<K extends keyof Wording> = Wording[K] extends readonly (infer R)[] ? Partial<R> : never

const NO_IMAGE: ImageRow = { img: '', scene: '' }

/** Of two rows about the same the later one counts. */
function last<R>(rows: readonly R[] | undefined, key: keyof R, value: unknown): R | undefined {
  return (Array.isArray(rows) ? rows : []).filter(row => row?.[key] === value).pop()
}

/** Where there are texts for the young, they stand in for the others. */
function forAge<R extends { young?: object }>(row: R | undefined, young: boolean): R | undefined {
  const texts = Object.entries(row?.young ?? {}).filter(([, text]) => text)
  return row && young ? { ...row, ...Object.fromEntries(texts) } : row
}

/** `young`: the reading is for somebody who is not grown up. */
export function wordingRows(tables: Partial<Wording> | null, young: boolean) {
  const { OPEN, GAN_IMG, ZHI_IMG, RIZHU_SCENE, WX_HEALTH, SS_DIM, RI_PERSONA, LN, ENC } = tables ?? {}
  return {
    habit: (about: string) => forAge(last(OPEN, 'about', about), young)?.habit,
    ganImg: (gan: string): ImageRow => ({ ...NO_IMAGE, ...last(GAN_IMG, 'gan', gan) }),
    zhiImg: (zhi: string): ImageRow => ({ ...NO_IMAGE, ...last(ZHI_IMG, 'zhi', zhi) }),
    rzScene: (gz: string): Row<'RIZHU_SCENE'> | undefined => last(RIZHU_SCENE, 'gz', gz),
    wxHealth: (wx: string): Row<'WX_HEALTH'> | undefined => forAge(last(WX_HEALTH, 'wx', wx), young),
    ssDim: (ss: string | undefined): Row<'SS_DIM'> | undefined => forAge(last(SS_DIM, 'ss', ss), young),
    riPersona: (gan: string): Row<'RI_PERSONA'> | undefined => forAge(last(RI_PERSONA, 'gan', gan), young),
    /** For a year that the person is young in, or not. */
    lnTheme: (ss: string, then = young): Partial<YearTexts> | undefined => forAge(last(LN?.liunian, 'ss', ss), then),
    luckText: LN?.dayun_tpl,
    encByWx: (wx: string) => last(ENC?.by_wx, 'wx', wx),
    closings: ENC?.closing ?? [],
  }
}

export type WordingRows = ReturnType<typeof wordingRows>
