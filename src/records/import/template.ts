/** The table that people fill in to import charts: what the columns mean, and two examples. */
import { xlsxBuild } from '../../archive/import/xlsx/write.ts'
import { csvQuoted } from '../../archive/records_csv.ts'
import { APP_LANG, type Lang, qnT } from '../../i18n/lang.ts'
import { toTraditional } from '../../i18n/tw/index.ts'
import { ppExportFile } from '../../shell/export_file.ts'

/** The import passes over rows that begin with "#", and over the examples. */
const ROWS: Readonly<Record<'zh' | 'en', readonly (readonly string[])[]>> = {
  zh: [
    ['姓名', '性别', '出生日期', '出生时间', '出生地', '历法', '闰月', '时辰未知', '关系/标签', '备注'],
    ['# 填写说明：一行一位；# 开头的行和「示例」开头的行导入时自动跳过'],
    ['# 性别：男 / 女；出生日期：1990-05-06；出生时间：08:30 或时辰名（如 辰时，按起点 7 时计）'],
    ['# 出生地：「省 市 区」（如 浙江 杭州 西湖区）；海外写「国家 城市」或英文名（如 Paris）'],
    ['# 历法：公历 / 农历；闰月：农历闰月填「闰」；时辰未知：不知道时间填「是」（只排年、月、日柱）'],
    ['# 关系/标签：本人 / 家人 / 朋友 / 同事 / 伙伴 / 其他，多个用「、」隔开'],
    ['示例·张三', '男', '1990-05-06', '08:30', '浙江 杭州 西湖区', '公历', '', '', '朋友', '示例行导入时自动跳过'],
    ['示例·李四', '女', '1990-05-12', '辰时', '广东 广州', '农历', '闰', '', '家人', '农历闰五月；时辰名也认'],
  ],
  en: [
    [
      'Name',
      'Gender',
      'Birth date',
      'Birth time',
      'Birthplace',
      'Calendar',
      'Leap month',
      'Time unknown',
      'Relation/Tag',
      'Notes',
    ],
    ['# How to fill: one person per row; rows starting with # or Example are skipped on import'],
    ['# Gender: Male / Female; Birth date: 1990-05-06; Birth time: 08:30 or a Chinese hour name (e.g. Chen)'],
    ['# Birthplace: city plus province or country (e.g. Hangzhou Zhejiang or Paris France)'],
    [
      '# Calendar: Solar / Lunar; Leap month: Y for a lunar leap month; Time unknown: Y (year / month / day pillars only)',
    ],
    ['# Relation/Tag: Self / Family / Friend / Partner / Other (separate with ;)'],
    [
      'Example · Zhang San',
      'Male',
      '1990-05-06',
      '08:30',
      'Hangzhou, Zhejiang',
      'Solar',
      '',
      '',
      'Friend',
      'Example rows are skipped',
    ],
    [
      'Example · Li Si',
      'Female',
      '1990-05-12',
      'Chen',
      'Paris, France',
      'Lunar',
      'Y',
      '',
      'Family',
      'Lunar leap month 5',
    ],
  ],
}

/**
 * Gives the rows that both the CSV and the Excel template are built from, so the two formats have
 * the same columns, notes and examples. Only Chinese and English are written out in `ROWS`.
 */
function b21ImportTplRows(lang: Lang): readonly (readonly string[])[] {
  if (lang !== 'tw') return ROWS[lang]
  // Traditional Chinese is converted cell by cell from the `zh` rows, so a column added there
  // appears here too, in the same place.
  return ROWS.zh.map(row => row.map(toTraditional))
}

/**
 * The language defaults to that of the app, while a caller may ask for another one.
 */
export function templateCsv(lang = APP_LANG): string {
  // Quoting keeps a cell such as "Hangzhou, Zhejiang" in one column; its comma would otherwise
  // shift all later cells by one. Note rows have a single cell and are not padded to ten.
  const lines = b21ImportTplRows(lang).map(row => `${row.map(csvQuoted).join(',')}\n`)
  // The byte order mark lets Excel recognize the text as UTF-8; without it, Chinese characters may
  // open garbled.
  return `\ufeff${lines.join('')}`
}

function b21ImportTemplateXlsx(): Uint8Array {
  // The sheet's name needs an entry for each language that `APP_LANG` can take, unlike the rows,
  // where `tw` is derived.
  const name = { zh: '导入模板', tw: '導入模板', en: 'Import' }[APP_LANG]
  return xlsxBuild([{ name, rows: b21ImportTplRows(APP_LANG), width: 18 }])
}

/** Gives the user the template, as `xlsx` or `csv`. */
export async function saveTemplate(kind: string): Promise<void> {
  const title = qnT('青梧道 · 导入模板', 'QingWu Dao · Import template')
  // Data and MIME type are chosen as a pair so that they cannot drift apart. Anything but `xlsx`
  // counts as CSV, and the file extension below follows the same test: a new format must be added
  // in both places.
  const [data, type] =
    kind === 'xlsx'
      ? ([b21ImportTemplateXlsx(), 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'] as const)
      : ([templateCsv(), 'text/csv;charset=utf-8'] as const)
  await ppExportFile(`qingwu-import-template.${kind === 'xlsx' ? 'xlsx' : 'csv'}`, data, type, title)
}
