/** Words by which a date is told to be that of something else than a birth. */

/** What years are said of, other than of a birth. */
export const EVENT =
  /[婚证]|工作|上[班学初高大小幼]|[入离辞]职|毕业|高考|[考读升]|开[学业店的]|搬|买|卖|去世|[过逝]世|走的|没了|不在了|退休|入伍|当兵|参军|退伍|手术|[生得]病|[住出]过?院|认识|在一起|分手|注册|成立|运|姻缘|感情|财|流年|[今明去前后]年|预产|怀|备孕|结的|计划|打算|移民|出国|回国|来[的了]|到[的了]|皈依|拿到|开始|以[前后来]|至今|到现在|due|married|graduat|since|moved|work|died/i

/** What somebody did then, whatever it was: 在一起的, 进的, 分的. */
export const DONE_THEN =
  /^(?!时辰)(?:[早晚]上|[上下]午)?[^\s,;。:\d生产剖出世属男女历时点分岁前后左右旧新大小是早晚午有记忘清知我你他她爸妈爷奶公婆哥姐弟妹]{1,7}[的了过](?=$|[\s,;。!?])/
