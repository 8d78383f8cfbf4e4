/** What people are called: the names among the words of a text. */
import { TAKEN, take } from './taking.ts'
import { t2s } from './texts.ts'
import { isPartOfDay } from './time_forms.ts'

/** Words that stand between the others; none of them is part of a name. */
const LABELS =
  /()(?:微信号[\s:]*[A-Za-z][\w-]*|[Yy]ear of the [A-Za-z]+|\d{4}年?[\u4e00-\u9fff]{0,4}|坐标|现居|出生[于在地]?|出世|生于|生日是?|生辰|时[间辰]|姓名|名字|昵称|网名|微信名|性别|地点|老家|籍贯|夏令时|我[叫是的]|[他她]叫|名叫|[小大乳本]名叫?|命造|(?:客户|客人|顾客)(?![A-Za-z\d])|说[他她]?是?|法人|联系人|命主|案主|学员|宝宝|(?:老师|大师|师傅)?[你您]好|老师|大师|师[傅父]|弟子|徒弟|(?:游戏|抖音|[艺笔俗本])名|左右|大[概约]|属[鼠牛虎兔龙蛇马羊猴鸡狗猪]的?|[()[\]【】《》"“”:①-⑳])/g
/** What is no name: a phrase, or a word that such texts are full of. */
const NO_NAME =
  /[我你您他她吗呢吧啊呀哦嗯噢]|哈哈|哈$|什么|怎么|可以|一下|看看|帮忙|谢谢|感谢|麻烦|请[问教]|这个|那个|[今去明后]年|[今明昨后]天|^[一二三四五六七八九十正冬腊闰]月$|[\d一二三四五六七八九十几周虚]岁|^岁|婚|工作|事业|感情|财运|夫妻|情侣|双胞胎|龙凤胎|日期|性别|公司|成立|^不知|法人|咨询|预约|转发|资料|信息|不详|未知|不清|记得|忘[了记]|具体|实际|真实|^肖[鼠牛虎兔龙蛇马羊猴鸡狗猪]$|^(?:姐妹|兄弟|兄妹|姐弟)[俩两三四五]?$|^老[大二三四五六幺]$|^[大二三四]宝$|^小年$|^大人$|^万圣|^圣诞|订单|单号|早产|介绍|客服|助理|小助手|上学|问题|学业|^有[一几]?个|^一[枚个名位]$|身份证|户口|医院|顺产|剖腹|体重|身高|电话|微信|现在|目前|不对|不是|好不好|好不好听|怎样|[上下夜早晚加值倒本大中小苗]班$|[工老]头$|^都不|更正|其实|^分别|^依次|离异|[已未]婚|单身|公务员|汉族|刚生|收到|未定|[没待]定|同一天|回复|付款|应该|前一天|也就|以[上下]|上面|下面|都是|^[父母]姓|^(?:[冬夏]至生|立[春夏秋冬]生|生的?|[初高大][一二三四]|孩子|小孩|小朋友|对象|爱人|朋友|同事|闺蜜|家人.*|邻居|闰月?|先生|女士|小姐|太太|夫人|[和与跟及生的是在到至约多整钟号第]|天刚?亮|然后|本人|自己|求|问|想.*|[的了].*|[就不]是|还是|或者|要么|之[间前后]|[鼠牛虎兔龙蛇马羊猴鸡狗猪]年.*|[甲乙丙丁戊己庚辛壬癸][子丑寅卯辰巳午未申酉戌亥](?:年.*)?|[农阴公阳旧新国]历|西元|公元|.?[上中下]午|凌晨|傍晚|黄昏|[半午]夜前?|大?年三十|除夕|[子丑寅卯辰巳午未申酉戌亥小当按同及平有何几那这此准]时|.+(?:那天|时候|节|[秋夕宵安诞圣当那年]夜|[考生节假当同]日)|[整钟多]?出?生的?)$/
/** Regions and countries, which the table of places knows only by their cities. */
const REGION =
  /^(?:辽宁|吉林|黑龙江|江[苏西浙南]|浙江|安徽|福建|广[东西]|海南|四川|贵州|云南|陕西|甘肃|青海|台湾|内蒙古?|西藏|宁夏|新疆|[山河]东|山西|河[南北]|湖[南北]|[东西]北|华[东南北中]|[苏浙皖赣鲁豫湘鄂川陕][东南西北中]|胶东|闽南|潮汕|两广|中国|美国|日本|加拿大|澳洲|澳大利亚|新西兰|英国|法国|德国|俄罗斯|泰国|越南|马来西亚|印尼|韩国|意大利|西班牙|农村|乡下|县城|[老娘婆]家|国[内外])(?:省|人|那边|农村|的)?$/
const ENGLISH_WORDS = new Set(
  'a an and the student guardian patient intake my our your his her him me i im is was were be been am born on at in of to from for with he she it we they please can could would you check look see read hi hello hey dear thanks thank teacher master sir madam this that here around about approx approximately lunar solar calendar date time birth birthday birthdate hour hours day month year unknown known not sure name named called twins no idea what boss friend colleague cousin neighbour neighbor partner are details detail arrived have has info information client customer hours wedding marriage married engagement appointment city old years ago baby kid kids child time: between early late morning afternoon evening night th st nd rd or but so dob tob pob sex male female both think noon dusk dawn midnight woman born lady hour b christmas eve easter thanksgiving valentine usa uk us america canada china india japan korea australia germany france italy spain russia thailand malaysia indonesia vietnam philippines mexico brazil nurse engineer software doctor lawyer accountant designer manager driver single retired monday tuesday wednesday thursday friday saturday sunday'.split(
    ' ',
  ),
)

const SURNAMES = new Set(
  '王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏钟汪田任姜范方石姚谭廖邹熊金陆郝孔白崔康毛邱秦江史顾侯邵孟龙万段雷钱汤尹黎易常武乔贺赖龚文庞樊兰殷施陶洪翟安颜倪严牛温芦季俞章鲁葛伍韦申尤毕聂丛焦柳邢岳齐梅莫庄辛管祝左涂谷祁舒耿牟卜詹关苗凌费纪靳盛童欧甄项曲游裴席卫屈鲍覃霍翁隋甘景骆蒲佘粟郦冼麦包司柏宁柯阮桂闵柴华车冉房边吉饶刁瞿戚丘古米池滕晋邬臧宫苟褚廉简娄符奚穆党燕郎冀谈姬屠连晏栾郁商蒙喻窦迟敖冷卓花仇艾蓝巩仲虞卞封楚佟匡宗巫桑荆沙岑闻诸上肖付闫尚单向缪邝鞠储栗鄢谌蔺厉仝郜阚晁芮裘亓邰扈邸辜嵇苑禹路伊麻茹況况昝臧隗逄楼'.split(
    '',
  ),
)
/** Whether a word begins like a Chinese name. */
export const hasSurname = (word: string) => SURNAMES.has(t2s(word.charAt(0)))

export const CHINESE_NAME =
  /^[\u3400-\u9fff]{2,4}$|^[\u3400-\u9fff]{1,4}[A-Z][a-z]{0,11}$|^[\u3400-\u9fff]{1,8}·[\u3400-\u9fff·]{1,12}$/
export const LATIN_WORD = /^\p{Script=Latin}[\p{L}\p{M}.'’-]{0,19}$/u

/** A name that is introduced as one; 大名 before 小名. */
const CALLED = [
  /(?:姓名|名字|大名|全名|学名|原名|中文名|[本俗]名|现名|真名|[取起]名)(?:叫做?|是|为)?[\s:]*(?![像姓])([\u3400-\u9fff·]{2,8})(?![\u3400-\u9fff])/,
  /(?:名叫|[他她的儿女婆公妻夫子友妹弟姐哥]叫|[,。\s](?:叫|名(?!字|额|叫))|^叫)[\s:]*([\u3400-\u9fff·]{2,5}?)(?=是|的|属|[^\u3400-\u9fff]|$)/,
  /(?:小名|乳名)(?:叫做?|是)?[\s:]*([\u3400-\u9fff·]{2,5})(?![\u3400-\u9fff])/,
  /\b[Nn]ame(?: is|'s)?[\s:]+([A-Z][\p{L}'’-]*(?: [A-Z][\p{L}'’-]*){0,3})/u,
]

/** Where a text says what somebody is called. */
export function calledIn(plain: string): { from: number; to: number } | undefined {
  for (const form of CALLED) {
    const match = form.exec(plain)
    if (!match || !wordsIn(match[1]!).length) continue
    const to = match.index + match[0].length
    return { from: to - match[1]!.length, to }
  }
  return undefined
}

/** 李美玲小姐 is called 李美玲, 李小姐 is all that we know of her. */
const WITH_TITLE =
  /^((?!欧阳|司马|上官|诸葛|东方|皇甫|慕容|令狐|端木|夏侯)[\u3400-\u9fff]{2,3})(?:先生|女士|小姐|太太|夫人)$/

/** 胡师傅 is somebody; 老师 alone, or with a greeting behind it, is asked for help. */
const TEACHER = /^(?:老师|大师|师[傅父])$/
function isTitled(text: string, from: number, to: number): boolean {
  const isAlone = !/[\u4e00-\u9fff]/.test(text.charAt(from - 2)) || /[和与跟及]/.test(text.charAt(from - 2))
  const [name, behind] = [text.charAt(from - 1), text.slice(to)]
  return isAlone && hasSurname(name) && (BESIDE_TITLE.test(behind) || behind.replace(/^,\s?/, '').startsWith(name))
}
const BESIDE_TITLE = new RegExp(`^(?:[和与跟及、]|[\\s:]{0,2}[男女${TAKEN}])`)

/** 张伟和李娜, 李总李太 are two. */
function apart(word: string): string[] {
  const [, first = '', second = ''] =
    /^([\u4e00-\u9fff]{2,4})[和与跟及]([\u4e00-\u9fff]{2,4})$/.exec(word) ??
    /^((.).)(\2.)$/
      .exec(word)
      ?.slice(0, 4)
      .filter((_, i) => i !== 2) ??
    []
  return [first, second].every(name => hasSurname(name) || /^[小老阿]./.test(name)) ? [first, second] : [word]
}

/** Said of people rather than what they are called, though it begins like a name. */
const REMARK =
  /座$|教徒$|^(?:早产儿?|程序员|房地产|施工员?|司[机仪]|高[考中三][生]?|白领|蓝领|金融|[金木水火土]命|石油|江湖|单[位身亲]|房[东产屋]|车[祸间]|方[便脸圆]|易[怒胖]|安[静稳]|平[安时常]|常年|康复|鲁莽|汤药|贺喜|[春夏秋冬]天|梅雨季?|雷雨天?|龙抬头|祝[好福]|辛苦了?|常?熬?夜|郎才女貌|元[宵旦]|包工头|管理|农[民村]|都[有很]|应届|向来|时常|严重|麻烦|温柔|成[年绩]|毕业|高[血冷]压?|于[是今]|解[惑答析]|明[天年白]|华人)$/
const SOLAR_TERM =
  /^(?:立[春夏秋冬]|雨水|惊蛰|[春秋]分|清明|谷雨|小满|芒种|[夏冬]至|[大小][暑寒雪]|处暑|白露|寒露|霜降)$/

/** What is left of a text once labels are gone: each word with its place. */
export function wordsIn(rest: string): { text: string; at: number }[] {
  const words: { text: string; at: number }[] = []
  const plain = take(rest, LABELS, ([word = ''], from, to) => !(TEACHER.test(word) && isTitled(rest, from, to)))
  const each = new RegExp(`[^\\s${TAKEN},，、;；|/_。!！?？~～&+=*]+`, 'g')
  for (let match = each.exec(plain); match; match = each.exec(plain)) {
    // 刘星的妈妈刘梅
    if (match[0].endsWith('的') && rest.charAt(each.lastIndex) === TAKEN) continue
    // 徒弟：一灯
    if (/^:\s?[\u4e00-\u9fff]{2,4}(?![\u4e00-\u9fff])/.test(rest.slice(each.lastIndex))) continue
    // 老王和他媳妇, whose words were taken
    const isJoined = rest.charAt(each.lastIndex) === TAKEN
    for (const word of apart(isJoined ? match[0].replace(/(..)[和与跟]$/, '$1') : match[0])) {
      const text = nameIn(word)
      // 冬瓜 男 1993年11月22日 小雪 15:15, 1995年6月7日（周三）
      const isRemark = REMARK.test(text) && rest.slice(0, match.index).includes(TAKEN)
      const isOfDay = words.length && SOLAR_TERM.test(text) && !rest.slice(0, match.index).includes(text)
      if (text && !isRemark && !isOfDay && !(match.index && /^周[一二三四五六日天末]$/.test(text)))
        words.push({ text, at: match.index + match[0].lastIndexOf(text) })
    }
  }
  return words
}

/** 大宝姚子墨, 大学同学徐磊 */
const RANK =
  /^(?:[大二三四小]宝|老[大二三四五六幺]|宝宝|孩子|小孩|.{0,6}(?:邻居|同学|同事|朋友|室友|客户|员工|老板|闺蜜|徒弟|学生))([\u4e00-\u9fff]{2,3})$/

/** What may be a name in a word, without what is said before and behind it. */
function nameIn(word: string): string {
  const text = word
    .replace(/^[^\p{L}]+|[^\p{L}]+$/gu, '')
    .replace(/^(?:.{0,6}叫[做作]?|.*[那这]个|[也都]是|[也都]?在|本人|然后)(?=..)/, '')
    .replace(RANK, (all, name: string) => (hasSurname(name) ? name : all))
    .replace(/^[名做是](?=[\u4e00-\u9fff]{2,3}$)/, '')
    .replace(/^(?:太太|先生|夫人)(?=[\u4e00-\u9fff]{2,3}$)/, '')
    .replace(/^(?:[我他她]的?)?(?=学生|徒弟|同学|同事|朋友|客户|闺蜜)/, '')
    .replace(/^(?:.{0,4}员工|班长|组长|经理|主任|总监|老师|医生|教练|网友|会员|学员)(?=[\u4e00-\u9fff]{2,3}$)/, '')
    .replace(
      /^(?:[与和跟及]|老伴儿?|爱人|对象|配偶|室友|同桌|学生|徒弟|同学|同事|朋友|客户|客人|老板|邻居|闺蜜)(?=...?$)/,
      '',
    )
    .replace(/(..)(?:预约|咨询|来访|报名|下单|登记)$/, '$1')
    .replace(/(..)(?:[的是说]|[和与跟][我他她])$/, '$1')
    .replace(/^(?!欧阳|司马|上官|诸葛)..([小阿][\u4e00-\u9fff])$/, '$1')
    .replace(WITH_TITLE, '$1')
  const isWord = LATIN_WORD.test(text)
    ? !ENGLISH_WORDS.has(text.toLowerCase().replace(/['’.]/g, ''))
    : !NO_NAME.test(text) && !REGION.test(text) && !isPartOfDay(text)
  return isWord ? text : ''
}
