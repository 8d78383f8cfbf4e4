/** What there is to read each day, for `start.ts`: loaded once home has been drawn. */
import '../../learn/pages.css'
import './content.css'

export { englishNames } from './english.ts'
export { homeHtml, redrawHome } from './home_cards.ts'
export { open, openById, render } from './reader.ts'
export { endReading, startReading } from './reading_time.ts'
