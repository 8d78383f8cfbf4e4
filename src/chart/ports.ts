/** Calls that run upward inside the chart floor. `main_late.ts` plugs them in. */
import type { ChartRecord } from '../archive/record.ts'
import { port } from '../base/port.ts'

export const chartCalls = port({
  /** The form's button: checks name and birthplace, then casts. */
  ppStartPaiPan: (): void => {},
  /** Opens a saved record for viewing, or in the form for editing. */
  ppLoadRecord: (_id: string, _edit?: boolean): void => {},
  /** Fills the form from a saved record; with `edit` as it was entered. */
  fillForm: (_record: ChartRecord, _edit?: boolean): void => {},
  /** Opens an empty form for a new chart, whatever was begun there. */
  beginChart: (): void => {},
  /**
   * Keeps what was begun on the form, for something else is about to fill it; or the `same` chart with news, and then the way back
   * still leads there.
   */
  setAside: (_same?: boolean): void => {},
  /**
   * Puts the chart that waits on the form again; with an id only if it is the one whose record is edited. False when there is
   * none.
   */
  takeUp: (_edited?: string): boolean => false,
  /** Takes off the page what a user who has left had begun on the form. */
  forgetBegun: (_former: string): void => {},
  /** Draws the chart on screen again from what it was last drawn from. */
  redrawResult: (): void => {},
  /** The chart on screen may differ from its record now. */
  ppDirtyEval: (): void => {},
  /** The chart on screen shows its record as it is stored now. */
  ppShownSync: (): void => {},
  /** The label of the result's save buttons (`data-tap="ppHeadAction"`, class `pp-save-btn`): 保存 or 修改. */
  ppBtnLab: (): string => '保存',
  /** A famous person's chart as a record; null for any other id. */
  famousRec: (_id: string): ChartRecord | null => null,
  /** Looks up the births that the entered pillars can belong to and lists them; the chosen one stays chosen. */
  ppReverseLookup: (): void => {},
  /** Casts the birth time chosen for the pillars. */
  ppGZStart: (): void => {},
  /** The four pillars chosen and the year they are looked for in. */
  ppGZGet: (): { p: string[]; yr: number } => ({ p: [], yr: 0 }),
  /** Draws the row of pillars in the wheel (`ws-gz`), or hides it. */
  ppWsGzSync: (): void => {},
  /** Shows the tick for an unknown hour in the wheel (`ws-hu`), or hides it, and locks the wheels of hour and minute. */
  ppHuSheetSync: (): void => {},
})
