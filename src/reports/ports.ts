/** What reports ask of the houses above them. */
import type { Markup } from '../base/html.ts'
import { port } from '../base/port.ts'

/** The assistant, which can be asked about the chart that a reading was written for. */
export const assistant = port({ askButton: (): Markup | null => null })
