/** What is loaded with the first sync. */
export { qcSync } from './chart_sync.ts'
export { qcCmbSync } from './combo_sync.ts'
export { emptyCloud } from './emptying.ts'
export { forgetInCloud } from './for_good.ts'
export { qcPushOne } from './push_one.ts'
export { qcToggleSync } from './switch.ts'
