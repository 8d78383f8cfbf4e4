/** The luck levels of the result, and the diagram of its pillars. */
export const flow = {
  流通: 'Flow',
  宫位: 'Palace',
  六亲: 'Kin',
  '天 干 流 通（相邻）': 'Flow between Stems',
  '地 支 流 通（相邻）': 'Flow between Branches',
  '干 支 同 柱': 'Within Each Pillar',
  各柱: 'Pillars',
  '绿=相生': 'Green = feeds',
  '红=相克': 'Red = controls',
  '灰=同类相助。气流通(生/助)则顺，阻塞(克/冲)则滞。':
    'Grey = helps, being the same element. Where qi flows (feeding, helping) things go smoothly; where it is blocked (controlling, clashing) they stall.',
  '‹ 返回时间局': '‹ Back to the chart',
}

export const palaces = {
  时间: 'Time',
  空间: 'Space',
  身体: 'Body',
  人际: 'People',
  祖辈宫: 'Ancestors',
  父母宫: 'Parents',
  夫妻宫: 'Spouse',
  子女宫: 'Children',
  少年: 'Youth',
  青年: 'Young adult',
  中年: 'Midlife',
  晚年: 'Later years',
  远方: 'Afar',
  家乡: 'Home\u00adtown',
  住所: 'Resi\u00addence',
  门户: 'Doorway',
  头颈: 'Head & neck',
  胸背: 'Chest & back',
  腹脏: 'Abdomen',
  下肢: 'Lower limbs',
  外人: 'Outsiders',
  至亲: 'Close kin',
  晚辈: 'Juniors',
  '时间：少年1-18 / 青年18-36 / 中年36-48 / 晚年48后。日干为「自己」，日支为配偶宫。':
    'Time: youth 1–18, young adult 18–36, midlife 36–48, later years from 48. The day stem is the person, the day branch the spouse palace.',
}

/**
 * The two long entries differ by one character in the key, 男 or 女, and by “man's” or “woman's” in
 * the English, so a change to one belongs in the other too. A middle dot is allowed inside an
 * identifier, so keys like 女婿·孙 need no quotes.
 */
export const kin = {
  自己: 'Self',
  兄弟: 'Brothers',
  姐妹: 'Sisters',
  女婿·孙: 'Son-in-law · Grandson',
  祖母·孙女: 'Grandma, grand\u00addaughter',
  父亲: 'Father',
  妻子: 'Wife',
  儿子: 'Son',
  女儿: 'Daughter',
  祖父·继母: 'Grandpa, stepmum',
  母亲: 'Mother',
  父辈: "Father's side",
  偏夫: 'Lover',
  丈夫: 'Husband',
  '依「十神配六亲」传统取主要关系（地支按本气藏干），本盘按男命。更远的亲戚不在其中。':
    "By the tradition that matches Ten Gods to kin: the main relations, branches by their main hidden stem, as in a man's chart. More distant kin are left out.",
  '依「十神配六亲」传统取主要关系（地支按本气藏干），本盘按女命。更远的亲戚不在其中。':
    "By the tradition that matches Ten Gods to kin: the main relations, branches by their main hidden stem, as in a woman's chart. More distant kin are left out.",
}
