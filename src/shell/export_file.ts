/** Hands a finished file to the user: by the phone's share sheet in the native app, else as a download. */
import { qwBN } from '../i18n/brand.ts'
import { capPlugin } from './bridge.ts'
import { downloadFile } from './download.ts'

/** `title` names what is shared, `sheetTitle` the sheet. */
export async function ppExportFile(
  fileName: string,
  data: string | Uint8Array,
  type: string,
  title = '青梧道 · 排盘记录',
  sheetTitle = '发送 / 备份排盘记录',
): Promise<void> {
  const name = qwBN(fileName)
  if ((await shared(name, data, { title: qwBN(title), dialogTitle: sheetTitle })) !== 'failed') return
  downloadFile(new Blob([data as BlobPart], { type }), name)
}

async function shared(
  name: string,
  data: string | Uint8Array,
  sheet: Record<string, unknown>,
): Promise<'done' | 'closed' | 'failed'> {
  const share = capPlugin('Share')?.share
  const write = capPlugin('Filesystem')?.writeFile
  const text = typeof data === 'string'
  if (!share || (!write && !text)) return 'failed'
  try {
    if (write) {
      const file = text ? { data, encoding: 'utf8' } : { data: ppB64(data) }
      const { uri } = (await write({ path: name, directory: 'CACHE', ...file })) as { uri?: string }
      await share(uri ? { ...sheet, files: [uri] } : sheet)
    } else {
      await share({ ...sheet, text: data })
    }
    return 'done'
  } catch (error) {
    return /cancel/i.test(String((error as Error | null)?.message ?? error)) ? 'closed' : 'failed'
  }
}

/** Bytes as base64 text. */
export function ppB64(bytes: Uint8Array): string {
  let chars = ''
  // in parts, for a call takes only so many arguments
  for (let at = 0; at < bytes.length; at += 32_768) chars += String.fromCharCode(...bytes.subarray(at, at + 32_768))
  return btoa(chars)
}
