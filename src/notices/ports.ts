/** What notices and support ask of the houses above them. */
import { port } from '../base/port.ts'

export const app = port({
  /** Whether a link leads to a part of the app that is taken down. */
  linkOff: (_link: string): boolean => false,
  /** The part of the app that a link leads to, or the empty text. */
  linkMod: (_link: string): string => '',
  /** Whether the assistant is open to everybody: else nothing speaks of it. */
  aiPublic: (): boolean => false,
  /** An update must be made before anything else. */
  updating: (): boolean => false,
  /** The user wants to hear of solar terms. */
  termAlarm: (): boolean => true,
  /** Opens the almanac at its solar terms. */
  showTerms: (): unknown => undefined,
  /** Where letters to the people behind the app go; empty when there is no address. */
  contact: (): string => '',
})
