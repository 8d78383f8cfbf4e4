/** The result of a chart. */
export const head = {
  '阳历：': 'Solar: ',
  '农历：': 'Lunar: ',
  '真太阳时：': 'True solar time: ',
  分享: 'Share',
  笔记: 'Notes',
  记: 'N',
  保存: 'Save',
  修改: 'Edit',
  设备时区: 'Device time zone',
  '未知地 · 按东八区钟表时间（UTC+8）': 'Unknown place · UTC+8 clock time',
  '统一按出生地真太阳时排盘：日柱、时柱取出生地真太阳时；年柱、月柱按节气交接的实际时刻判断（换算到出生地时间）。':
    'Charted by true solar time at the birthplace: day and hour pillars follow it; year and month pillars follow the actual moment of the solar-term change (converted to birthplace time).',
  '输入方式：': 'Entered as: ',
  干支直接输入: 'four pillars',
}

/**
 * These are messages only: the limit of 50 characters is told here, not enforced, so the number
 * has to be kept equal to the real limit by hand. The note on gender warns that the luck pillars
 * change with it, in direction as well as in start.
 */
export const changes = {
  修改名字: 'Rename',
  请输入名字: 'Enter a name',
  '姓名长度不超过 50 个字符': 'Up to 50 characters',
  更改性别: 'Change gender',
  '大运顺逆与起运将重新计算。': 'The direction and the start of the luck pillars are worked out again.',
  确定更改: 'Change',
  请先排一盘: 'Cast a chart first',
  名人为只读参考: 'Celebrity charts are read-only.',
}

/**
 * Some values are pieces of one sentence. The rule for 起运 in rules.ts ends with “Auto-positioned
 * to ” and a space, 当下 supplies “the present” in lower case, and the next value opens with its own
 * colon, giving “Auto-positioned to the present: luck pillar, year, month …”. Changing the
 * capital, the space or the colon in one piece breaks the joined sentence. The no-break space
 * before › keeps the arrow on the same line as “kin”. Headings written with spaces between their
 * characters need those spaces in the key.
 */
export const cards = {
  '青 梧 道 · 五 行 人 格': 'Elements & Temperament',
  天赋: 'Gifts',
  '基 本 信 息': 'Basics',
  '生肖 / 星座': 'Zodiac / Sign',
  '调 候 用 神 · 穷通宝鉴': 'Climate Stems · Qiongtong Baojian',
  '日主 / 月令': 'Day Master / Month',
  调候用神: 'Climate stems',
  当下: 'the present',
  '的大运/流年/流月/流日/流时/流分（上方「动态盘」即此刻运限，精确到 10 分钟）；点任意层可自由切换。':
    ': luck pillar, year, month, day, hour and ten minutes (the live chart above shows this very moment). Tap any card to look elsewhere.',
  '干支分析 · 流通 / 宫位 / 六亲 ›': 'Stem–branch analysis · flow / palaces / kin\u00a0›',
  '※ 干支直接输入：无具体出生时间，故不提供大运 / 流年 / 真太阳时 / 胎元命宫。需要这些请用「公历 / 农历」输入。':
    '※ Entered as four pillars: without a time of birth there are no luck pillars, years, true solar time or palaces. For these, enter a solar or lunar date.',
  返回上一页: 'Back',
}

/** The form's texts while charts follow clock time. */
export const clockTime = {
  按出生地钟表时间排盘: 'Charted by clock time at the birthplace',
  '出生地（必填 · 省 → 市 → 区县，用于时区 / 夏令时校准）':
    'Required: region → city → district, for time zone and daylight saving',
  '※ 已关闭「采用真太阳时」：日柱、时柱按出生地钟表时间（夏令时按标准时）排，年柱、月柱仍按节气交接的实际时刻；海外城市自动套用其时区。':
    '※ True solar time is off: day and hour pillars follow the clock at the birthplace (standard time during daylight saving), year and month pillars still the actual moment of the solar term. Cities abroad bring their own time zone.',
  '※ 时辰未知：在出生时间滚轮里勾选后只排年、月、日柱，日柱按出生地当天的日历日期取（23:00 换日不适用），时柱相关内容不出，五行只计六字。':
    '※ Hour unknown: tick it below the wheels of the birth time. Only the year, month and day pillars are cast; the day pillar follows the calendar date at the birthplace (the 23:00 day change does not apply), and the elements are counted over six characters.',
  '请选择出生地（真太阳时需要经度）': 'Please choose a birthplace — true solar time needs its longitude',
  '请选择出生地（用于确定时区与夏令时）': 'Please choose a birthplace — it sets the time zone and DST',
  '默认按出生地真太阳时，可在「我的」里关闭': 'True solar time by default; turn it off under Me',
  '默认按出生地真太阳时，可在首页底部设置里关闭':
    'True solar time by default; turn it off in the settings at the foot of Home',
  '当前按出生地钟表时间排盘，可在「我的」里改回': 'Charting by clock time now; change it under Me',
  '当前按出生地钟表时间排盘，可在首页底部设置里改回':
    'Charting by clock time now; change it in the settings at the foot of Home',
}
