/** What a widget says on a day, by the stem of the day: one small thing to do, in simplified and traditional script and in English. */
export const DAY_LINES: Readonly<Record<string, readonly [zh: string, tw: string, en: string]>> = {
  甲: ['先开口的那句，留给别人。', '先開口的那句，留給別人。', 'Let somebody else speak first.'],
  乙: ['说「随便」之前，想想爱吃什么。', '說「隨便」之前，想想愛吃什麼。', 'Before you say “anything”, pick a dish.'],
  丙: ['路过熟人门口，打个招呼。', '路過熟人門口，打個招呼。', 'Say hello to somebody on your way.'],
  丁: ['记得的那件小事，说给他听。', '記得的那件小事，說給他聽。', 'You remembered a small thing. Mention it.'],
  戊: ['坐久了，挪一下椅子。', '坐久了，挪一下椅子。', 'Been sitting long? Move your chair.'],
  己: ['今天少答应一件事。', '今天少答應一件事。', 'Say yes to one thing less today.'],
  庚: ['话到嘴边，先喝口水。', '話到嘴邊，先喝口水。', 'Take a sip of water before you say it.'],
  辛: ['那个字写歪了，就让它歪着。', '那個字寫歪了，就讓它歪著。', 'One crooked letter may stay crooked.'],
  壬: ['换一条路回家。', '換一條路回家。', 'Take another way home.'],
  癸: ['别人没说完的话，等一等。', '別人沒說完的話，等一等。', 'Wait for the end of their sentence.'],
}
