/** The newest versions of the app: as last received, and fetched anew. */
import { asRecord } from '../base/storage.ts'
import { QC, readRecords } from './client.ts'
import { type ReleaseConfig, releaseConfig } from './release_config.ts'

export function releaseCfg(): ReleaseConfig | null {
  return QC.siteCfg()?.release ?? null
}

/** Null when the service names none. Fails when it cannot be reached; where there is no service, what is stored holds. */
export async function fetchRelease(): Promise<ReleaseConfig | null> {
  const records = await readRecords(['release'])
  if (records) {
    const { enabled, pub } = records[0] ?? {}
    return enabled !== false && pub ? releaseConfig(asRecord(pub)) : null
  }
  const stored = QC.base ? null : releaseCfg()
  if (!stored) throw new Error('no release information')
  return stored
}
