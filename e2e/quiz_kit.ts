/** The quiz's picture for a test that has not answered the questions. */
import { listen } from '../src/base/actions.ts'

export { loadTexts } from '../src/i18n/text.ts'
export { openPoster } from '../src/quiz/poster.ts'

listen()
