/** What the cloud client asks of the floors above it, and lower files of it of higher ones. */
import { port } from '../base/port.ts'
import type { CloudUser } from './user.ts'

/** What is redrawn when something has arrived from the service. */
export const received = port({
  /** `refresh` when the page has been in use with an earlier one. */
  site: (_refresh: boolean) => {},
  layout: () => {},
  /** A new list of features, which `features.ts` takes in before the account is drawn anew. */
  features: () => {},
  /**
   * Something of the signed-in user has changed, or their sync was switched: whatever shows the account is drawn anew. What
   * somebody is typing there stays.
   */
  account: () => {},
  /** Some of these features may be there no longer. */
  switched: () => {},
  /** The relation tags of records. */
  tags: () => {},
  /** The reading services: experts, and naming. */
  expert: () => {},
  naming: () => {},
})

/** The guest's records before they go to a user who may be somebody else. */
export interface GuestRecords {
  /** How many there are, as people count them. */
  n: number
  ids: string[]
  /** Of records that both have, both versions, by list. */
  both: Record<string, [guests: object, own: object][]>
}

/**
 * The lists of charts, boards and matches, which move with who signs in: the archive owns them and their native copies.
 * Everything else that is kept per user moves here (`namespace.ts`).
 */
export const lists = port({
  /**
   * Joins the guest's lists to those of a user, whose records come first, and empties the guest's. A list that finds no
   * room stays the guest's until the next time. Answers the keys of the lists that moved.
   */
  adopt: (_userId: string): string[] => [],
  /** What would move. */
  ofGuest: (_userId: string): GuestRecords => ({ n: 0, ids: [], both: {} }),
  /** Takes that back. False when the device could not store it; then nothing has moved. */
  giveBack: (_userId: string, _records: GuestRecords): boolean => true,
  /** The other way round, for a user whose account is deleted: the guest's records come first. */
  release: (_userId: string): void => {},
  /** Removes the native copies of a user's lists. */
  removeCopies: (_userId: string): void => {},
})

/** The user has left of their own accord; whoever was only signed out by the service comes back to what is theirs. */
export const leaving = port({
  /** Takes off the device what nobody else may read there. */
  left: (_userId: string): unknown => undefined,
})

/** What else decides whether a feature is there. */
export const gates = port({
  /** Whether the user has accepted the privacy policy: nobody's use is counted before, and no saved match is sent. */
  accepted: (): boolean => false,
  /** Whether a module of home is taken down. */
  qwModOff: (_id: string): boolean => false,
  /** Whether the assistant is open to everybody. */
  qwAiPublic: (): boolean => false,
})

/** Renewing the session, for the request that finds it expired (`sign_in.ts`). */
export const renewal = port({ refresh: (): Promise<CloudUser | null> => Promise.resolve(null) })

/** The device, as sign-ins name it. */
export const device = port({
  /** "ios" or "android" in the native shell, "appweb" in app mode elsewhere, else "web". */
  _plat: (): string => 'web',
  version: (): string => '',
})

/** The sync, as far as signing in starts it. */
export const sync = port({
  /** Whether there is one. */
  offered: (): boolean => false,
  /** It was switched on for a user who has never chosen: tells them, and runs. */
  switchedOn: (): void => {},
})
