/** What reports ask of the house of documents. */
import type { Markup } from '../base/html.ts'
import { port } from '../base/port.ts'

/** How a document left the app. */
export interface PrintOutcome {
  ok: boolean
  via: 'web' | 'file' | 'pdf' | 'native'
  image?: boolean
  cancelled?: boolean
  /** A newer print has ended this one. */
  end?: string
}

/** A reading as a document. `head` stands at the top of each page, unless the first one is a cover. */
export interface Paper {
  markup: string
  file: string
  head: string
}

/** Readings on paper and as PDF. Nothing of it is offered before it is ready. */
export const papers = port({
  ready: (): boolean => false,
  print: (_paper: Paper): Promise<PrintOutcome> => Promise.resolve({ ok: false, via: 'web' }),
  /** A PDF of at most so many bytes: `tooLarge` when none of the qualities is small enough, null when there is none. */
  pdf: (_paper: Paper, _most: number): Promise<Blob | 'tooLarge' | null> => Promise.resolve(null),
})

/** The assistant, which can be asked about the chart that a reading was written for. */
export const assistant = port({ askButton: (): Markup | null => null })
