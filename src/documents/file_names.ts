/** What documents and their files are called. */
import { ppNoName } from '../archive/names.ts'
import { two } from '../base/text.ts'
import { qwBrandText } from '../i18n/brand.ts'
import { APP_LANG, qnT } from '../i18n/lang.ts'
import { s2t } from '../i18n/s2t.ts'

/** The guide, the report of a match, the deep reading. */
export type DocumentKind = 'manual' | 'hepan' | 'baojie'

type Names = readonly [zh: string, en: string]
const TITLES: Readonly<Record<DocumentKind, { shown: Names; file: Names }>> = {
  manual: {
    shown: ['青梧道 · 五行说明书', 'QingWu Dao · Five Elements Guide'],
    file: ['青梧道五行说明书', 'QingWu Dao_WuXingGuide'],
  },
  hepan: {
    shown: ['青梧道 · 合盘深度报告', 'QingWu Dao · Comparison Report'],
    file: ['青梧道合盘报告', 'QingWu Dao_Comparison'],
  },
  baojie: {
    shown: ['青梧道 · 时间局深度解读', 'QingWu Dao · Chart Deep Reading'],
    file: ['青梧道时间局深度解读', 'QingWu Dao_DeepReading'],
  },
}

/** A document's title; with "_" as it begins the name of a file. */
export function qwPrintLabel(kind: DocumentKind, separator: '_' | ' · '): string {
  const file = separator === '_'
  const text = qwBrandText(qnT(...TITLES[kind][file ? 'file' : 'shown']))
  const label = file ? text.replace(/\s/g, '') : text
  return APP_LANG === 'tw' ? s2t(label) : label
}

const LONGEST_NAME = 24

/** A person's name as titles and file names can have it. */
export function qwPrintCleanName(name: unknown): string {
  const text = String(name ?? '')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is taken out
    .replace(/[/\\:*?"<>|\u0000-\u001f\u007f-\u009f\u2028\u2029]/g, '')
    .replace(/\s+/g, ' ')
    .replace(/^[. ]+|[. ]+$/g, '')
  return (
    Array.from(text)
      .slice(0, LONGEST_NAME)
      .join('')
      .replace(/[. ]+$/, '') || ppNoName()
  )
}

function qwPrintStamp(date: Date): string {
  const day = `${date.getFullYear()}${two(date.getMonth() + 1)}${two(date.getDate())}`
  return `${day}-${two(date.getHours())}${two(date.getMinutes())}`
}

/** Without its ending: 青梧道五行说明书_张三_20250301-0915 */
export function qwPrintFileName(kind: DocumentKind, name: unknown, date = new Date()): string {
  return [qwPrintLabel(kind, '_'), qwPrintCleanName(name), qwPrintStamp(date)].join('_')
}
