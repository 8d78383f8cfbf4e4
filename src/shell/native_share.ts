/** The phone's share sheet, as the native shell opens it. */
import { capPlugin, isNativeApp } from './bridge.ts'

/** What became of it: it was used, closed, or is not to be had. */
export type Shared = 'done' | 'closed' | 'failed'

/** Opens the share sheet with what `make` prepares; null when there is nothing to share in this way. */
export async function shareNatively(sheet: object, make: () => Promise<object | null>): Promise<Shared> {
  const share = capPlugin('Share')?.share
  if (!isNativeApp() || !share) return 'failed'
  try {
    const shared = await make()
    if (!shared) return 'failed'
    await share({ ...sheet, ...shared })
    return 'done'
  } catch (error) {
    return /cancel/i.test(String((error as Error | null)?.message ?? error)) ? 'closed' : 'failed'
  }
}

/** Writes a file for the share sheet: base64 text, or with an encoding any text. Null where the shell keeps no files. */
export async function fileToShare(path: string, data: string, encoding?: 'utf8'): Promise<{ files: string[] } | null> {
  const write = capPlugin('Filesystem')?.writeFile
  const file = await write?.({ path, data, directory: 'CACHE', ...(encoding && { encoding }) })
  const { uri } = (file ?? {}) as { uri?: string }
  return uri ? { files: [uri] } : null
}
