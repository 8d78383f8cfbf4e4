/** Hands a finished file to the user: by the phone's share sheet in the native app, else as a download. */
import { qwBN } from '../i18n/brand.ts'
import { downloadFile } from './download.ts'
import { fileToShare, shareNatively } from './native_share.ts'

/** `title` names what is shared, `sheetTitle` the sheet. */
export async function ppExportFile(
  fileName: string,
  data: string | Uint8Array,
  type: string,
  title = '青梧道 · 排盘记录',
  sheetTitle = '发送 / 备份排盘记录',
): Promise<void> {
  const name = qwBN(fileName)
  const answer = await shareNatively({ title: qwBN(title), dialogTitle: sheetTitle }, async () =>
    typeof data === 'string'
      ? ((await fileToShare(name, data, 'utf8')) ?? { text: data })
      : fileToShare(name, ppB64(data)),
  )
  if (answer === 'failed') downloadFile(new Blob([data as BlobPart], { type }), name)
}

/** Bytes as base64 text. */
function ppB64(bytes: Uint8Array): string {
  let chars = ''
  // in parts, for a call takes only so many arguments
  for (let at = 0; at < bytes.length; at += 32_768) chars += String.fromCharCode(...bytes.subarray(at, at + 32_768))
  return btoa(chars)
}
