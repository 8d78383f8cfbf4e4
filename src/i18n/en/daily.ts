/** The daily sign, its seals, birthdays and invitations. What the sign says stays Chinese. */
export const sign = {
  '今 日 一 签': "TODAY'S SIGN",
  '分享 · 存图': 'Share · save as a picture',
  收下今日: 'Take Today',
  '保存 · 分享今日一签 ›': "Save · Share today's sign ›",
  此刻: 'Now',
  '初次见面 · 欢迎来到青梧道': 'Nice to meet you · Welcome to QingWu Dao',
  '愿你在这里，照见更完整的自己': 'May you find a fuller self here',
  '今日一签暂时休息，稍后再来': "Today's Sign is taking a break — check back later",
}

export const seals = {
  甲子印谱: 'Seal Album',
  '六 十 甲 子 印': 'SIXTY JIAZI SEALS',
  '节 气 限 定 章': 'SOLAR TERM STAMPS',
  '每日开签，即得当日干支印 · 六十甲子集齐为一轮 · 节气当天另得限定节气章':
    "Open the daily sign to collect that day's GanZhi seal · 60 seals complete a cycle · solar-term days add a limited-edition seal",
  '印章只记历法之日与修习足迹，不涉吉凶。':
    'Seals only record calendar days and your practice — nothing about fortune.',
  '每连修 7 日，得「闰日」一枚：哪天忙忘了，它替你守住连修不断。':
    'Every 7-day streak earns a Leap Day: if you miss a day, it keeps your streak alive.',
}

export const birthdays = {
  生日快乐: 'Happy Birthday',
  亲友: 'Friend',
  上一位: 'Previous',
  下一位: 'Next',
  '谢谢，开心收下': 'Thank you!',
  '生成生日海报 · 分享': 'Make a birthday picture · Share',
}
