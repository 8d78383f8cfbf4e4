/** What can be the matter with an imported row. */
import type { Day } from './dates.ts'
import type { FoundPlace } from './shapes.ts'

export type IssueLevel = 'skip' | 'warn' | 'err'

/** One of the readings between which the user decides; an empty one leaves the row as it is. An hour of 24 is the midnight that ends the day. */
export interface Way {
  day?: Day
  time?: { h: number; mi: number }
  /** Nobody knows the hour. */
  unknown?: true
  gender?: 0 | 1
  /** Empty for nobody's. */
  name?: string
  /** The row stays out. */
  out?: true
  place?: FoundPlace
}

export interface ImportIssue {
  lv: IssueLevel
  code: IssueCode
  /** The message in both languages; "{v}" marks the place of `v`. */
  zh: string
  en: string
  /** The text in question. */
  v?: string
  /** The pillars that the date of birth gives, where the row has others. */
  sys?: string
  /** What the text may mean, the likeliest first: the question that comes with this issue. */
  ways?: Way[]
}

/** Level, Chinese and English; "%" stands for what the row adds. */
const ISSUES = {
  example: ['skip', '模板示例行，不导入', 'Template example row, not imported'],
  gender_default: ['warn', '没写性别', 'No gender given'],
  name_amb: ['warn', '叫什么名字？', 'What is the name?'],
  place_unknown: [
    'warn',
    '出生地「{v}」没认出，按未知地导入',
    'Birthplace "{v}" not recognized, imported without a place',
  ],
  place_left: ['warn', '出生在{v}吗？', 'Born in {v}?'],
  south_old: [
    'warn',
    '南半球出生：月柱是旧版写法（干支各 +6），已改成现行写法（月干不变、月支对冲）：{v}',
    'Southern Hemisphere birth: month pillar was in the old form (stem and branch both +6), changed to the current form (stem kept, branch opposite): {v}',
  ],
  south_kept: [
    'warn',
    '南半球出生：四柱已是南半球写法（月干不变、月支对冲），原样导入',
    'Southern Hemisphere birth: pillars are already in southern form (stem kept, branch opposite), imported as is',
  ],
  south_review: [
    'warn',
    '南半球出生：月柱不是本应用存的南半球写法，原样导入，请核对',
    'Southern Hemisphere birth: month pillar is not in the southern form this app stores; imported as is. Please check',
  ],
  south_month: [
    'warn',
    '南半球出生：月柱按南半球写法存（月干不变、月支对冲）：{v}',
    'Southern Hemisphere birth: month pillar stored in southern form (stem kept, branch opposite): {v}',
  ],
  pillars_bad: ['err', '四柱不成立（干支或月干、时干对不上）', 'These pillars do not form a valid chart'],
  no_date: ['err', '没有出生日期', 'No birth date'],
  no_year: ['err', '没写哪年出生', 'No year of birth'],
  year_range: ['err', '年份不在 1800–2100', 'Year must be 1800–2100'],
  date_bad: ['err', '日期不对：%', 'Invalid date: %'],
  leap_ignored: ['warn', '公历没有闰月，已忽略「闰」', 'Solar dates have no leap month, ignored'],
  lunar_bad: ['err', '农历没有这一天：%', 'No such lunar date'],
  date_amb: ['warn', '%', '%'],
  cal_amb: ['warn', '公历还是农历？', 'Western (solar) or Chinese lunar date?'],
  year_amb: ['warn', '哪一年出生？', 'Which year of birth?'],
  date_which: ['warn', '%', '%'],
  time_amb: ['warn', '几点出生？', 'What was the time of birth?'],
  zi_amb: ['warn', '子时在零点前，还是零点后？', 'Zi hour: before or after midnight?'],
  left_over: ['warn', '%', '%'],
  time_bad: ['err', '时间不对', 'Invalid time'],
  time_default: ['warn', '没写几点，以后可补', 'No time of birth (can be added later)'],
  time_unknown: [
    'warn',
    '时辰未知，只排年、月、日柱（时间按 12 时占位），请核对',
    'Hour unknown: year, month and day pillars only (12:00 kept as a placeholder). Please check',
  ],
  shichen: ['warn', '%时计，请核对', '%:00. Please check'],
  pillars_mis: [
    'warn',
    '四柱与生日排出的不同，按生日导入，请核对',
    'Pillars differ from the birth date; imported by date. Please check',
  ],
  leap_mis: [
    'warn',
    '农历闰月与原表不同，按公历日期导入，请核对',
    'Lunar leap month differs from the source; imported by solar date. Please check',
  ],
} satisfies Record<string, readonly [IssueLevel, string, string]>

export type IssueCode = keyof typeof ISSUES

/** An issue; `zh` and `en` take the place of "%" in its messages. */
export function issue(
  code: IssueCode,
  more: Pick<ImportIssue, 'v' | 'sys' | 'ways'> = {},
  zh = '',
  en = zh,
): ImportIssue {
  const [lv, chinese, english] = ISSUES[code]
  return { lv: lv as IssueLevel, code, zh: chinese.replace('%', zh), en: english.replace('%', en), ...more }
}
