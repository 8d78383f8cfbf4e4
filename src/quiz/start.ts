/** Plugs the quiz in. Its screens and questions are loaded when it is opened. */
import { actions } from '../base/actions.ts'
import { loadOnce } from '../base/load_once.ts'
import { fillScreen, withPart } from '../shell/part.ts'
import { modules } from '../shell/ports.ts'
import { qwOnShowAdd } from '../shell/screens.ts'

const load = loadOnce(() => import('./quiz.ts'))

/** Called once. */
export function startQuizHouse(): void {
  actions('tap', { startQuiz: () => modules.qwGateOK('quiz') && withPart(load, quiz => quiz.openQuiz()) })
  qwOnShowAdd(id => {
    if (['screen-quiz', 'screen-result', 'screen-poster'].includes(id))
      void fillScreen(load, quiz => quiz.quizShown(id))
  })
}
