/** What import and export ask of the houses above. */
import type { ChartRecord } from '../../archive/record.ts'
import { port } from '../../base/port.ts'

/** Sending a sheet of charts to an inbox. It is offered only while somebody can do it. */
export const mailExport = port({
  ready: (): boolean => false,
  qwMxRecords: (_records: readonly ChartRecord[]): void => {},
})
