/** Styles are imported for their effect; large texts and tables as plain text. */
declare module '*.css'
declare module '*?raw' {
  const text: string
  export default text
}
/** What the script in the page's head (start/boot.ts) leaves for the others. */
interface Window {
  /** The launch screen that was decided on, and what ends it: false when it was not there any more. */
  qwBrandCur?: import('./shell/launch/decision.ts').LaunchRecord
  qwBrandEnd?: (how: import('./shell/launch/launch.ts').LaunchEnd) => boolean
  /** The brand texts that it chose, if the site sets any. */
  QW_BN0?: { name: string; slogan: string; maker: string }
  /** The seasonal term whose colours the page wears from the first paint on. */
  QW_JQ0?: { p: number; src: 'cache' | 'approx' }
  /** Ends the keeping of taps, and gives the button that was tapped last. */
  qwTap0?: () => HTMLElement | null
  /** Lifts the veil that lies over home after a reload for another language. */
  qwLrOff?: () => void
}
/** Whoever offers the app, as the build was told (`tools/legal_pages.ts`); it is not there in tests. */
declare const OFFERED_BY: { publisher: string; contact: string } | undefined
