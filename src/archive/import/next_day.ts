/** Days that are told by the one beside them: 八月十五前一天, 端午节后一天. */

const BESIDE = /^节?的?(?:(前|头|上)一[天日]|(?:后一|后?第二|次)[天日])/

/** The readings of a date that stands before `behind`, moved by a day when that says so. */
export function beside(ways: [y: number, m: number, d: number][], lunar: boolean, behind: string) {
  const match = BESIDE.exec(behind)
  if (!match) return ways
  return ways.flatMap(([y, m, d]): typeof ways => {
    const to = match[1] ? d - 1 : d + 1
    if (!lunar) {
      const day = new Date(Date.UTC(y, m - 1, to))
      return [[day.getUTCFullYear(), day.getUTCMonth() + 1, day.getUTCDate()]]
    }
    const before: [number, number] = m === 1 ? [y - 1, 12] : [y, m - 1]
    // months have 29 or 30 days
    return to > 0
      ? [[y, m, to]]
      : [
          [...before, 30],
          [...before, 29],
        ]
  })
}
