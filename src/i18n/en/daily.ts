/** The daily sign, its seals, birthdays and invitations. */
export const sign = {
  '今 日 一 签': "TODAY'S SIGN",
  '分享 · 存图': 'Share · save as a picture',
  收下今日: 'Take Today',
  '保存 · 分享今日一签 ›': 'Save · Share Today’s Sign ›',
  此刻: 'Now',
  '初次见面 · 欢迎来到青梧道': 'Nice to meet you · Welcome to QingWu Dao',
  '愿你在这里，照见更完整的自己': 'May you find a fuller self here',
  '今日一签暂时休息，稍后再来': "Today's Sign is taking a break — check back later",
}

/**
 * Numbers such as 60 and 7 are part of the sentences, in the key as well as in the English. When
 * the Chinese wording changes, the key has to change with it, or the table no longer finds the
 * text.
 */
export const seals = {
  甲子印谱: 'Seal Album',
  '六 十 甲 子 印': 'SIXTY JIAZI SEALS',
  '节 气 限 定 章': 'SOLAR TERM STAMPS',
  '每日开签，即得当日干支印 · 六十甲子集齐为一轮 · 节气当天另得限定节气章':
    "Open Today’s Sign to collect that day's GanZhi seal · 60 seals complete a cycle · solar-term days add a limited-edition seal",
  '印章只记历法之日与修习足迹，不涉吉凶。':
    'Seals only record calendar days and your practice — nothing about fortune.',
  '每连修 7 日，得「闰日」一枚：哪天忙忘了，它替你守住连修不断。':
    'Every 7-day streak earns a Leap Day: if you miss a day, it keeps your streak alive.',
}

/**
 * 上一位 and 下一位 are general words, and all areas end in one map: their English here holds wherever
 * else the same text appears.
 */
export const birthdays = {
  生日快乐: 'Happy Birthday',
  亲友: 'Friend',
  上一位: 'Previous',
  下一位: 'Next',
  '谢谢，开心收下': 'Thank you!',
  '生成生日海报 · 分享': 'Share as a picture',
}

/**
 * The limits, six characters and seven days, are written out in both languages and not filled in
 * from a setting, so both sides need the same edit. Values with a straight apostrophe stand in
 * double quotes.
 */
export const referral = {
  我的分享码: 'My Share Code',
  分享码: 'Share code',
  海报: 'Poster',
  复制: 'Copy',
  换一句: 'Another line',
  '朋友扫海报上的二维码注册，会自动填上你为推荐人；也可以在注册时填你的分享码。':
    'Friends who scan the QR code on your poster get you filled in as their referrer, or they can enter your share code when signing up.',
  '正在读取邀请记录…': 'Loading your invites…',
  '暂时取不到邀请记录，稍后再试': "Couldn't load your invites — try again later",
  '还没有邀请记录。朋友用你的链接或海报注册后，会出现在这里。':
    'No invites yet. Friends who sign up from your link or poster will show up here.',
  推荐人: 'Referrer',
  未填写: 'Not set',
  已绑定: 'Linked',
  补填推荐人: 'Add referrer',
  '推荐人分享码（6 位）': "Referrer's share code (6 characters)",
  '注册后 7 天内可补填一次，填好后不能修改；不能填自己的分享码。也可以粘贴朋友发来的分享链接。':
    "You can add it once within 7 days of signing up and can't change it afterwards; it can't be your own code. You can also paste the share link a friend sent you.",
}
