/** Matches are kept by themselves: the same people in the same order once. */
import { cmbChange } from '../../archive/combos.ts'
import type { ComboRecord } from '../../archive/ports.ts'
import { type PersonSnapshot, personInOrder } from '../../people/snapshot.ts'
import type { Matched } from '../state.ts'

/** What tells one match from another: the charts with their pillars, in their order. */
export const hpSig = (people: readonly PersonSnapshot[]): string =>
  people.map(({ rid, gz }) => `${rid}:${gz.join('')}`).join('|')

const hpRecName = (people: readonly PersonSnapshot[]): string => people.map(({ name }) => name).join(' · ')

export const savedPeople = ({ people }: ComboRecord): PersonSnapshot[] => people.map(personInOrder)

const newId = (now: number) => `h${now.toString(36)}${Math.floor(Math.random() * 1296).toString(36)}`

/** Keeps a match as the latest one. A full storage says so itself. */
export function hpRecSave({ snaps }: Matched): void {
  const sig = hpSig(snaps)
  const now = Date.now()
  const people = snaps.map(person => ({ ...person }))
  cmbChange('hp', list => {
    const known = list.find(match => match.sig === sig)
    const match: ComboRecord = known
      ? {
          ...known,
          people,
          name: known.named ? known.name : hpRecName(snaps),
          updatedAt: now,
          rev: (known.rev ?? 0) + 1,
        }
      : {
          id: newId(now),
          name: hpRecName(snaps),
          sig,
          people,
          scene: 'general',
          createdAt: now,
          updatedAt: now,
          rev: 1,
          v: 1,
        }
    return [match, ...list.filter(other => other !== known)]
  })
}
