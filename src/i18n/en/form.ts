/** The chart form, and the strip of recent charts below it. */
export const form = {
  时间局预览: 'Preview',
  待选出生地: 'Needs place',
  姓名: 'Name',
  '姓名（必填）': 'Required',
  性别: 'Gender',
  乾男: 'Male',
  坤女: 'Female',
  搜索出生地: 'Search birthplaces',
  '标记（可选 · 保存到记录时一并生效）': 'Marks (optional, saved with the record)',
  历法: 'Calendar',
  出生时间: 'Birth time',
  点开滚轮选择: 'Tap to choose',
  闰月: 'Leap month',
  请选择出生地: 'Choose a birthplace',
  '出生地选填，只作备注，可修改，不参与排盘校准':
    'The birthplace is optional here: a note that you can change, without effect on the chart',
  半球: 'Hemisphere',
  开始排盘: 'New Chart',
  '平台所有产品拒绝向未成年人提供服务，仅供娱乐和参考':
    'Our products are not offered to minors; for entertainment and reference only',
  '什么是真太阳时？': 'What is true solar time?',
}

/** How the time of birth is read. */
export const time = {
  统一按出生地真太阳时排盘: 'Charted by true solar time at the birthplace',
  '出生地（必填 · 省 → 市 → 区县，用于真太阳时 / 时区校准）':
    'Required: region → city → district, for true solar time and time zone',
  '※ 只记得时辰（如「辰时」），不知道几点几分？排好后在结果页关掉「真太阳时」，就按你选的时辰排。':
    '※ You know only the double hour, such as the Dragon hour? Cast the chart, then turn off “Solar time” on it: it keeps the hour that you chose.',
  '※ 选出生地后，按当地经度 + 时区换算「真太阳时」排盘；海外城市自动套用其时区。':
    '※ Once a birthplace is chosen, the chart follows true solar time, worked out from its longitude and time zone. Cities abroad bring their own time zone.',
  '※ 夏令时全球自动识别（含中国 1986–1991、欧美澳历年规则），命中时会在上方提示并自动校正。':
    '※ Daylight saving is found automatically all over the world (China 1986–1991 and the rules of each year in Europe, America and Australia). When it applies, a note above says so and the time is corrected.',
  '※ 南半球：四季与北半球相反，月柱的月支取对冲、月干不变（北半球丙子 → 南半球丙午），年、日、时柱不变。':
    '※ Southern hemisphere: the seasons are reversed, so the month pillar takes the opposite branch and keeps its stem (丙子 in the north, 丙午 in the south). The other pillars stay.',
  '※ 时辰未知：在出生时间滚轮里勾选后只排年、月、日柱，日柱按出生地当天的日历日期取（真太阳时 23:00 换日不适用），时柱相关内容不出，五行只计六字。':
    '※ Hour unknown: tick it below the wheels of the birth time. Only the year, month and day pillars are cast; the day pillar follows the calendar date at the birthplace (the 23:00 true-solar day change does not apply), and the elements are counted over six characters.',
  '※ 出生地当时实行': '※ At the birthplace, ',
  夏令时: 'daylight saving time',
  '，已自动校正': ' was in effect — corrected automatically',
  '（点此取消）': '(tap to undo)',
  '※ 检测到夏令时但已被你取消校正，按表针时间直接排盘':
    '※ Daylight saving was found, but you have turned the correction off: the chart follows the clock as it stood',
  '（点此恢复）': '(tap to restore)',
  '出生时为夏令时（−1 小时）': 'Daylight saving time at birth (−1 hour)',
}

/**
 * Two texts that go with the recent charts. The heading has a blank between its characters, and
 * these blanks belong to the key: 排盘记录 written closed up is a different text and would not be
 * found here. The blanks around the dots of the link count in the same way. Its English has a
 * no-break space before the ›, written as an escape so that it can be seen; it keeps the arrow on
 * the line of the last word, where an ordinary blank could let it wrap onto a line alone. The key
 * has an ordinary blank in that place.
 */
export const recent = {
  '排 盘 记 录': 'Records',
  '管理记录 · 导入导出 · 最近删除 ›': 'Manage records · import / export · recently deleted\u00a0›',
}
