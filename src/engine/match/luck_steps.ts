/** Luck pillars as a match keeps them. */

/** One of a person's luck pillars. Without a date of birth there are neither ages nor years. */
export interface LuckStep {
  /** The pillar. */
  g: string
  /** The nominal age at its start. */
  a: number | null
  /** Its first year. */
  y: number | null
}

/** Which luck pillar is in force in a year: none before the first begins, and none once the last has ended. */
export function luckIndexAt(steps: readonly LuckStep[], year: number): number {
  return steps.findIndex(({ y }) => y !== null && y <= year && year < y + 10)
}
