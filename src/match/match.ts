/** All of matching, loaded when it is opened first. */
import './match.css'
import { cmbGet } from '../archive/combos.ts'
import { seeRecord } from '../archive/store.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { asRecord, isRecord } from '../base/storage.ts'
import { ppNameTidy } from '../base/text.ts'
import { ownerNow } from '../cloud/keys.ts'
import { qnT } from '../i18n/lang.ts'
import { forgetCast } from '../people/cast.ts'
import { closeSheets } from '../people/sheet.ts'
import { type PersonSnapshot, personInOrder } from '../people/snapshot.ts'
import { navStack, type Shown, setNavStack } from '../shell/back_stack.ts'
import { activeScreen, show } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { alreadyChosen } from './choose/cast.ts'
import { asPerson } from './choose/pick.ts'
import { hpSlotsRender } from './choose/slots.ts'
import { hpRepOff } from './report_switch.ts'
import { hpResultRender } from './result/result.ts'
import { matchOf, putOnResult, showMatch } from './run.ts'
import { hpSig, savedPeople } from './saved/saved.ts'
import { emptyMatch, HP, HP_KEYS, isChosen, setSlots } from './state.ts'

export { reportShown } from './report/screen.ts'
export { hpSlotsRender }

/** Takes a saved chart into the first free place. */
export function hpAddRec(id: string): void {
  const person = asPerson(seeRecord(id))
  if (!person) return
  const free = HP.slots.indexOf(null)
  if (isChosen(person)) {
    appToast(alreadyChosen())
  } else if (free < 0) {
    appToast(qnT('合盘最多 3 位，先在合盘页移除一位', 'Up to 3 people; remove one first'), 2600)
  } else {
    HP.slots[free] = person
    appToast(qnT(`已放进合盘 ${HP_KEYS[free]} 位`, `Added as ${HP_KEYS[free]}`), 2000)
  }
  show('screen-hepan')
}

/** Draws the result anew when its button for the report has to come or go. */
export function offerReport(): void {
  if (HP.res && hpRepOff() === !!byId('hp-repgo')) hpResultRender()
}

/** Opens a saved match. */
export function hpRecOpen(id: string): void {
  const saved = cmbGet('hp').find(match => match.id === id)
  if (!saved) return
  const people = savedPeople(saved)
  try {
    const match = matchOf(people)
    setSlots(people)
    showMatch(match)
  } catch {
    appToast(qnT('这条合盘打不开了', 'This comparison cannot be opened'))
  }
}

/** Puts the people of a saved match into their places, so that some of them can be replaced. */
export function hpRedo(id: string): void {
  const saved = cmbGet('hp').find(match => match.id === id)
  if (!saved) return
  setSlots(savedPeople(saved))
  show('screen-hepan')
  appToast(qnT('换掉要换的人，再点「开始合盘」', 'Swap anyone you like, then tap Compare'), 2400)
}

/** Somebody else uses the app now: nothing of the former match may be seen. */
export function forgetMatch(): void {
  forgetCast()
  closeSheets()
  emptyMatch()
  hpSlotsRender()
  for (const id of SHOWN) {
    setHtml(byId(id)!.querySelector('div'), html``)
    if (activeScreen() === id) show('screen-hepan', true)
  }
  setNavStack(navStack.filter(({ id }) => !SHOWN.includes(id)))
}

/** The screens of a result. */
const SHOWN = ['screen-hepan-result', 'screen-hepan-report']

/** The match on the result, for the way back. */
export function matchNow(): Shown | undefined {
  if (!HP.res) return undefined
  const { snaps } = HP.res
  return { key: hpSig(snaps), data: { people: snaps, by: ownerNow() } }
}

/** Puts a match on the result that was there before. */
export function showAgain({ key, data }: Shown): void {
  const { people } = asRecord(data)
  if (matchNow()?.key === key || !Array.isArray(people)) return
  putOnResult(matchOf(people.filter(isRecord).map(personInOrder)))
}

/** Saved charts have new names: the people of the open match take them too. */
export function renameOpen(): void {
  const renamed = <P extends PersonSnapshot | null>(person: P): P => {
    const name = person && ppNameTidy(seeRecord(person.rid)?.name)
    return name && name !== person.name ? { ...person, name } : person
  }
  const { slots, res } = HP
  HP.slots = slots.map(renamed)
  const snaps = res?.snaps.map(renamed) ?? []
  if (res && snaps.some((person, i) => person !== res.snaps[i])) {
    HP.res = { ...res, snaps, people: res.people.map((person, i) => ({ ...person, name: snaps[i]!.name })) }
    hpResultRender()
  }
  if (activeScreen() === 'screen-hepan' && HP.slots.some((person, i) => person !== slots[i])) hpSlotsRender()
}

actions('tap', {
  hpChange() {
    if (HP.res) setSlots(HP.res.snaps)
    show('screen-hepan')
  },
})
