/** What the service says to users comes as "中文 · English". */
import { qnEn, qnT } from '../i18n/lang.ts'

/** The half for the page's language; any other text as it is. */
export function qwBiMsg(message: unknown): string {
  const text = typeof message === 'string' ? message : ''
  for (let at = text.indexOf('·'); at >= 0; at = text.indexOf('·', at + 1)) {
    const [zh, en] = [text.slice(0, at), text.slice(at + 1)]
    if (/[\u4e00-\u9fff]/.test(zh) && !/[\u4e00-\u9fff]/.test(en) && /[a-z]/i.test(en)) return (qnEn() ? en : zh).trim()
  }
  return text
}

/** A time to wait in a few words, as it stands in a sentence. */
export function howLong(seconds: number): string {
  const minutes = Math.max(1, Math.ceil(seconds / 60))
  const hours = Math.ceil(minutes / 60)
  if (minutes < 100) return qnT(`${minutes} 分钟`, minutes === 1 ? 'a minute' : `${minutes} minutes`)
  return qnT(`${hours} 小时`, `${hours} hours`)
}
