/** Whether the service takes usage events. Nobody counts before it has said so. */
import { readRecords } from './client.ts'

let enabled = false

/** True only once the configuration has been read and does not say no. */
export function telemetryEnabled(): boolean {
  return enabled
}

export async function loadTelemetryCfg(): Promise<void> {
  const record = (await readRecords(['telemetry']))?.[0]
  enabled = !!record && record.enabled !== false
}
