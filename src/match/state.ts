/** What is being matched. It lives as long as the page. */
import type { HePanResult } from '../engine/match/types.ts'
import type { PersonSnapshot } from '../people/snapshot.ts'

/** The letters of the places, and of the people of a result. */
export const HP_KEYS: readonly string[] = ['A', 'B', 'C']

/** A result with the people it was worked out from, in the same order. */
export type Matched = HePanResult & { snaps: PersonSnapshot[] }

const NOBODY = {
  slots: [null, null, null],
  res: null,
  dySel: null,
}

export const HP: {
  /** Who is chosen for A, B and C. */
  slots: (PersonSnapshot | null)[]
  /** What the result shows. */
  res: Matched | null
  /** The luck pillar that was opened last: whose, and which one. */
  dySel: { k: string; i: number } | null
} = { ...NOBODY, slots: [null, null, null] }

/** Forgets everybody. */
export function emptyMatch(): void {
  Object.assign(HP, NOBODY, { slots: [null, null, null] })
}

/** The chosen people in their order. */
export function hpFilled(): PersonSnapshot[] {
  return HP.slots.filter((person): person is PersonSnapshot => person !== null)
}

/** Whether a saved chart is in the match already, at another place than this one. */
export const isChosen = ({ rid }: PersonSnapshot, at = -1): boolean =>
  rid !== '' && HP.slots.some((other, i) => i !== at && other?.rid === rid)

/** Puts people into the places from A on. */
export function setSlots(people: readonly PersonSnapshot[]): void {
  HP.slots = HP_KEYS.map((_, i) => people[i] ?? null)
}
