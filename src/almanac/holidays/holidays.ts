/** Public holidays and make-up working days of a date, in the regions that are shown. */
export interface Holiday {
  rg: string
  zh: string
  en: string
  off: boolean
}

export function hlHolOn(_y: number, _m: number, _d: number): Holiday[] {
  return []
}

export const hlHolName = (code: string) => code
