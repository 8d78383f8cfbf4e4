/** What the columns of a table can be, and how people head them. */

export type Field =
  | 'name'
  | 'gender'
  | 'cal'
  | 'date'
  | 'sdate'
  | 'ldate'
  | 'time'
  | 'y'
  | 'm'
  | 'd'
  | 'h'
  | 'mi'
  | 'leap'
  | 'place'
  | 'prov'
  | 'city'
  | 'dist'
  | 'rel'
  | 'fav'
  | 'dst'
  | 'notes'
  | 'pillars'
  | 'py'
  | 'pm'
  | 'pd'
  | 'ph'
  | 'unk'
  | 'lleap'
/** A column's field: none, or one that is known and not read. */
export type Column = Field | '' | 'skip'

/** The field, what it is called in Chinese and English, and the headers that mean it. */
const TABLE: readonly [Field | '', string, string, string][] = [
  ['', '忽略', 'Ignore', ''],
  [
    'name',
    '姓名',
    'Name',
    '姓名, 名字, 命主, 案主, 名称, 称呼, 昵称, 客户, 客户名, 顾客, 学员, 缘主, 来访者, 咨询者, 咨询人, 求测人, 求测者, 当事人, 姓名昵称, 名, name, full name, fullname, nickname, client, customer, 成员, 家庭成员, 称谓',
  ],
  ['gender', '性别', 'Gender', '性别, 乾坤, 乾/坤, 男女, 乾造坤造, 性, gender, sex, m/f'],
  ['cal', '历法', 'Calendar', '历法, 日历, 历, 公农历, 历法类型, 阴阳历, calendar, cal, calendar type'],
  [
    'date',
    '出生日期（可含时间）',
    'Birth date (time OK)',
    '出生日期, 生日, 日期, 出生年月日, 年月日, 出生, 生辰, 出生日期时间, 出生时间日期, 出生年月日时, 身份证, 身份证号, 身份证号码, 身分证, 身分证号, birth date, birthday, date of birth, birthdate, dob, bday, date, birth, born, birth datetime, date time, datetime',
  ],
  [
    'sdate',
    '公历日期',
    'Solar date',
    '公历, 阳历, 新历, 公历生日, 阳历生日, 公历日期, 阳历日期, 公历出生, 公历出生日期, solar, solar date, gregorian, gregorian date',
  ],
  [
    'ldate',
    '农历日期',
    'Lunar date',
    '农历, 阴历, 旧历, 农民历, 农历生日, 农民历生日, 阴历生日, 农历日期, 阴历日期, 农历出生日期, lunar, lunar date, lunar birthday',
  ],
  [
    'time',
    '出生时间',
    'Birth time',
    '出生时间, 时间, 时辰, 出生时辰, 出生时刻, 时刻, 钟点, 出生钟点, time, birth time, time of birth, hour of birth, birthtime, tob, what time, what hour, which hour, at what hour, time born, 几点, 几点生, 什么时候生, 什么时候出生, 出生点',
  ],
  ['y', '年', 'Year', '年, 年份, 出生年, 出生年份, 民国年, 西元年, year, yyyy'],
  ['m', '月', 'Month', '月, 月份, 出生月, 出生月份, month, mm'],
  ['d', '日', 'Day', '日, 号, 出生日, day, dd'],
  ['h', '时', 'Hour', '时, 小时, 钟点, hour, hh'],
  ['mi', '分', 'Minute', '分, 分钟, minute, minutes, min'],
  ['leap', '闰月', 'Leap month', '闰月, 闰, 是否闰月, leap, leap month, is leap'],
  [
    'place',
    '出生地',
    'Birthplace',
    '出生地, 出生地点, 地点, 籍贯, 老家, 哪里人, 坐标, 出生城市, 城市, 所在地, 地区, 地址, 哪出生, 哪生, 哪里出生, 哪里生, 哪儿出生, 哪儿生, 出生在哪, born in, birth country, country of birth, where, town, birthplace, birth place, place of birth, pob, place, location, city',
  ],
  ['prov', '省', 'Province', '省, 省份, 出生省份, province, state'],
  ['city', '市', 'City', '市, 地级市'],
  ['dist', '区县', 'District', '区, 区县, 县, 县区, district, county'],
  [
    'rel',
    '关系',
    'Relation',
    '关系, 家属, 标记, 分组, 标签, 类别, 分类, relation, relationship, tag, tags, group, label',
  ],
  ['fav', '星标', 'Star', '星标, 收藏, 重要, 置顶, star, starred, favorite, favourite, fav'],
  ['dst', '夏令时', 'DST', '夏令时, dst, daylight saving, daylight saving time'],
  [
    'notes',
    '备注',
    'Notes',
    '备注, 笔记, 笔记摘要, 说明, 批注, 注释, 备忘, notes, note, memo, remark, remarks, comment, comments',
  ],
  [
    'pillars',
    '四柱',
    'Four pillars',
    '四柱, 八字, 四柱八字, 生辰八字, 命盘, 干支, bazi, ba zi, pillars, four pillars, eight characters',
  ],
  ['py', '年柱', 'Year pillar', '年柱, year pillar'],
  ['pm', '月柱', 'Month pillar', '月柱, month pillar'],
  ['pd', '日柱', 'Day pillar', '日柱, day pillar'],
  ['ph', '时柱', 'Hour pillar', '时柱, hour pillar'],
  [
    'unk',
    '时辰未知',
    'Time unknown',
    '时辰未知, 未知时辰, 时间未知, 时辰不详, time unknown, unknown time, unknown hour, hour unknown',
  ],
  ['lleap', '农历闰月（核对）', 'Lunar leap (check)', ''],
]

/** Headers of columns that are known and not read. */
const SKIPPED =
  '日主, 木, 火, 土, 金, 水, 生肖, 属相, 纳音, 星座, 年龄, 创建时间, 创建日期, 更新时间, 修改时间, 导出时间, 序号, 编号, id, no, no., #, created, updated, zodiac, day master, age'

const split = (list: string) => (list ? list.split(', ') : [])

/** What a column can be mapped to, in the order in which it is offered. */
export const FIELDS: readonly { k: Field | ''; zh: string; en: string }[] = TABLE.map(([k, zh, en]) => ({ k, zh, en }))

/** The headers of each field, in the order of the fields. */
export const SYN = Object.fromEntries([
  ...TABLE.map(([k, , , headers]) => [k, split(headers)]),
  ['skip', split(SKIPPED)],
]) as Readonly<Record<Column, readonly string[]>>

/** Several columns may be one of these; of all others the first column counts. */
export const MULTI_FIELDS: ReadonlySet<Column> = new Set<Column>([
  'notes',
  'rel',
  'place',
  'prov',
  'city',
  'dist',
  'skip',
  '',
])

/** A header row with all of these is that of the app's own sheet. */
export const OWN_EXPORT_HEADERS: readonly string[] = split(
  '姓名, 历法, 出生日期, 出生地, 年柱, 月柱, 日柱, 时柱, 日主, 木, 火, 土, 金, 水, 生肖',
)

/** The columns of the 问真八字 export, by their Chinese and their English headers. */
export const WENZHEN_HEADERS: ReadonlyMap<string, Field> = new Map<string, Field>([
  ['姓名', 'name'],
  ['name', 'name'],
  ['性别', 'gender'],
  ['sex', 'gender'],
  ['分类', 'rel'],
  ['category', 'rel'],
  ['标签', 'rel'],
  ['tags', 'rel'],
  ['星标', 'fav'],
  ['starred', 'fav'],
  ['公历年', 'y'],
  ['birth_year', 'y'],
  ['公历月', 'm'],
  ['birth_month', 'm'],
  ['公历日', 'd'],
  ['birth_day', 'd'],
  ['小时', 'h'],
  ['birth_hour', 'h'],
  ['分钟', 'mi'],
  ['birth_minute', 'mi'],
  ['出生地点', 'place'],
  ['location', 'place'],
  ['未知时辰（保存值）', 'unk'],
  ['unknown_hour', 'unk'],
  ['农历闰月（补算）', 'lleap'],
  ['lunar_leap', 'lleap'],
  ['年柱', 'py'],
  ['pillar_year', 'py'],
  ['月柱', 'pm'],
  ['pillar_month', 'pm'],
  ['日柱', 'pd'],
  ['pillar_day', 'pd'],
  ['时柱', 'ph'],
  ['pillar_hour', 'ph'],
])
