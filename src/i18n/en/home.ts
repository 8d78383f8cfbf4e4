/** The home screen: what the app is, its modules, the day. */
export const introduction = {
  '五行如镜，照见各人的气质。': 'The five elements are a mirror of who we are.',
  '木火土金水，人人都有，多少不同。': 'Everyone carries all five, in a mix of their own.',
  '看清自己的那一份，': 'See your own mix clearly,',
  '便知何处舒展，何处收敛。': 'and know when to open up, when to hold back.',
}

/**
 * `{famous}` is a placeholder and stays the same in key and English. A text with the number
 * already filled in does not equal this key. 开始排盘 is also in `form.ts` and needs the same English
 * there.
 */
export const modules = {
  即时局: 'This moment',
  开始排盘: 'New Chart',
  '运限动态盘 · 真太阳时': 'Luck pillars · true solar time',
  '500 题': '500 questions',
  '题库 500 问 · 每次随机 20 题，约 3 分钟，遇见更完整的自己。':
    '500-question bank · 20 random each session · about 3 minutes.',
  '五行 · 河图洛书 · 易经 · 八字根基': 'Elements · He Tu · I Ching · BaZi',
  今日黄历: 'Almanac',
  '宜忌 · 神煞百科': 'Dos and don’ts · stars',
  '{famous} 位 · 只读参考盘': '{famous} people · read-only charts',
  '2–3 人 · 合会刑冲': '2–3 charts together',
  时间局对比: 'Side by Side',
  '2–5 人 · 四柱大运同屏': '2–5 people, one year',
  '问五行 · 问这张盘': 'Ask about elements or a chart',
  今日一签: 'Today’s Sign',
  '日签 · 甲子印谱 · 海报': 'A line · seals · posters',
  今日一读: 'Today’s Reading',
  今日一词: 'Today’s Term',
}

/**
 * 即 时 局 with blanks and 即时局 in `modules` are different keys, which is why one can be NOW and the
 * other This moment.
 */
export const day = {
  '即 时 局 · 此 刻': 'NOW · THIS MOMENT',
  '即 时 局': 'NOW',
  点此查看今日黄历: 'Tap for today’s almanac',
  '布局草稿预览 · 未发布': 'Draft layout · not published',
  '排盘记录 · 需要登录': 'Records · Sign in',
  '免费注册 / 登录': 'Sign up / Sign in',
}
