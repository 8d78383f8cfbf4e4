/** The hemisphere of a chart without a birthplace. The switch is offered only where such a chart comes from a record. */
import { byId } from '../../base/dom.ts'
import { setSeg } from '../../shell/segments.ts'
import { pillarMode, ppFormHasPlace } from './fields.ts'

/** The chart is cast for the southern hemisphere when it has no birthplace. */
export let ppFormSouth = false
let ppFormHemiOn = false

/** Sets the hemisphere, and with `offered` whether the form shows the switch for it. */
export function ppFormHemiSet(south: boolean, offered = ppFormHemiOn): void {
  ppFormSouth = south
  ppFormHemiOn = offered
  setSeg('fhemi', south ? 's' : 'n')
  ppFormHemiSync()
}

export function ppFormHemiSync(): void {
  const control = byId('pp-fhemi')
  if (control) control.hidden = !ppFormHemiOn || pillarMode() || ppFormHasPlace()
}
