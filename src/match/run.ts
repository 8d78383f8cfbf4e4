/** Works a match out, keeps it and shows it. */
import { actions } from '../base/actions.ts'
import { html } from '../base/html.ts'
import { afterPaint, showFirst } from '../chart/keep/after_paint.ts'
import { analyze } from '../engine/match/match.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { asSavedNow, type PersonSnapshot } from '../people/snapshot.ts'
import { noteHere } from '../shell/back_stack.ts'
import { offToast } from '../shell/off_toast.ts'
import { qwTrack } from '../shell/ports.ts'
import { activeScreen, show } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { hpProgress } from './progress.ts'
import { hpResultRender } from './result/result.ts'
import { hpRecSave } from './saved/saved.ts'
import { HP, HP_KEYS, hpFilled, type Matched } from './state.ts'

/** The match of these people, in their order. Throws for a chart with pillars that are none. */
export function matchOf(people: readonly PersonSnapshot[]): Matched {
  const input = people.map(({ name, gender, gz, hu }, i) => ({ key: HP_KEYS[i]!, name, gender, gz, hu }))
  return { ...analyze(input), snaps: [...people] }
}

/** Whether matching was switched off; the user is told so. */
export const hpOffToast = () => offToast('hepan')

/** The match of the chosen people, as their saved charts are now; null when that cannot be, and the user is told why. */
function matchChosen(): Matched | null {
  try {
    return matchOf(hpFilled().map(asSavedNow))
  } catch (error) {
    appToast(html`${qnT('合盘失败：', 'Could not compare: ')}${(error as Error).message}`)
    return null
  }
}

const RESULT = 'screen-hepan-result'

/** Puts a match on the result. */
export function putOnResult(match: Matched): void {
  HP.res = match
  HP.dySel = null
  hpResultRender()
  // changed in place: the way forward leads to it as it is now
  if (activeScreen() === RESULT) noteHere(RESULT)
}

/** Shows a match from its top. */
export function showMatch(match: Matched, noPush = false): void {
  putOnResult(match)
  if (noPush) show(RESULT, true)
  else if (activeScreen() !== RESULT) showFirst(RESULT)
  window.scrollTo(0, 0)
}

/** The button under the chosen people. */
function hpStart(): void {
  if (hpOffToast()) return
  if (hpFilled().length < 2) {
    appToast(qnT('至少选两位', 'Choose at least two people'))
    return
  }
  const match = matchChosen()
  if (!match) return
  qwTrack.feature(`hepan_run_${match.people.length}`)
  hpProgress(match, () => {
    showMatch(match)
    afterPaint(() => hpRecSave(match))
  })
}

/** People of the shown result were changed: it is worked out anew at once. */
export function hpRerun(noPush = false): void {
  if (hpOffToast()) return
  if (hpFilled().length < 2) {
    show('screen-hepan')
    return
  }
  const match = matchChosen()
  if (!match) return
  showMatch(match, noPush)
  afterPaint(() => hpRecSave(match))
  const names = match.people.map(({ name }, i) => html`${i > 0 && ' · '}${qnRaw(name)}`)
  appToast(html`${qnT('已重新合盘：', 'Re-compared: ')}${names}`, 2000)
}

actions('tap', { hpStart })
