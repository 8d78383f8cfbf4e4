/** Texts in which the names are known, and variants of them with other names, other words before these and another order. */
import { readFileSync } from 'node:fs'
import { datesIn, plainText } from '../src/archive/import/dates.ts'
import { PILLAR } from '../src/archive/import/pillars.ts'
import { taken } from '../src/archive/import/taking.ts'
import { foldOf } from '../src/archive/import/texts.ts'
import { timesIn } from '../src/archive/import/times.ts'
import { isRole, marksIn } from '../src/archive/import/who.ts'
import { simplifiedText } from '../src/records/import/services.ts'

/**
 * Drawn from with pick, which takes a single UTF-16 unit: a surname of two characters put in here
 * would come out in halves.
 */
export const SURNAMES =
  '王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏钟汪田任姜范方石姚谭廖邹熊金陆郝孔白崔康毛邱秦江史顾侯邵孟龙万段雷钱汤尹黎易常武乔贺赖龚文庞樊兰殷施陶洪翟安颜倪严牛温芦季俞章鲁葛伍韦申尤毕聂丛焦柳邢岳齐梅莫庄辛管祝左涂谷祁舒耿牟卜詹关苗凌费纪靳盛童欧甄项曲游裴席卫屈鲍覃霍翁隋甘景'
/**
 * Serves for either character of a given name. A character that stands here twice is drawn twice
 * as often.
 */
export const GIVEN =
  '伟芳娜敏静丽强磊军洋勇艳杰娟涛明超秀霞平刚桂英华玉兰红梅建国志文斌波辉鹏飞宇浩然子轩涵梓萱雨欣怡佳琪思远晨曦博诗琴雪莹晓东海燕春生福贵金凤云龙俊峰立新永康小婷婉清若溪嘉豪家美玲淑惠雅慧心承恩冠廷宗翰怀瑾沐泽瑞祥庆林森鑫鸣安宁乐天一诺亦凡语嫣可梦瑶紫依洛星辰亮光耀祖德胜卫爱民翠花秋菊冬夏荷香莲珍珠宝根水火旺土木成才有学礼孝义忠信仁智仪容姿妍倩蕾薇蓉芬芝芸荣昌盛兴发达富松柏竹青山川江河湖泊露霜霖霏雯霄汉唐宋元朝阳旭昊昕晴暖希望念慈源真苗穗禾田野牧歌笛箫弦韵书墨画砚棋琳琅璐瑜璇珊珂玥玫瑰茉莉蔷桐楠榕桦枫樱桃杏梨荔柚橙檬'
export const FIRST =
  'James John Robert Michael William David Richard Joseph Thomas Charles Daniel Matthew Anthony Mark Steven Paul Andrew Joshua Kevin Brian George Edward Ronald Timothy Jason Jeffrey Ryan Jacob Gary Nicholas Eric Jonathan Stephen Larry Justin Scott Brandon Benjamin Samuel Frank Gregory Alexander Patrick Jack Dennis Jerry Tyler Aaron Henry Adam Peter Nathan Noah Ethan Liam Lucas Mason Logan Oliver Leo Felix Oscar Max Hugo Mary Patricia Jennifer Linda Elizabeth Barbara Susan Jessica Sarah Karen Lisa Nancy Betty Sandra Margaret Ashley Kimberly Emily Donna Michelle Carol Amanda Melissa Deborah Stephanie Rebecca Laura Sharon Cynthia Kathleen Amy Angela Anna Ruth Brenda Pamela Nicole Katherine Emma Samantha Christine Helen Olivia Sophia Isabella Mia Chloe Grace Zoe Hannah Lily Ella Ruby Alice Lucy Jane Rose Daisy Ivy Vivian Cindy Wendy Tina Mandy Candy Fiona Gigi Coco Yuki Hana Priya Ravi Anita Arjun Deepa Omar Aisha Fatima Ahmed Nurul Siti Jose Maria Juan Carlos Sofia Elena Ivan Olga Dmitri Natasha Pierre Marie Hans Greta Sven Ingrid Wei Ming Mei Ling Hui Xiu Jia Hao Yong Kai Boon Siew Kok Ah Seng Chee Keong Yan Ting Siu Wai Ka Man Chi Ho'.split(
    ' ',
  )
export const LAST =
  'Smith Johnson Williams Brown Jones Garcia Miller Davis Wilson Anderson Taylor Moore Jackson Martin Lee Thompson White Harris Clark Lewis Robinson Walker Young Allen King Wright Scott Hill Green Adams Baker Nelson Carter Mitchell Roberts Turner Phillips Campbell Parker Evans Edwards Collins Stewart Morris Murphy Cook Rogers Morgan Cooper Peterson Reed Bailey Bell Kelly Howard Ward Cox Diaz Richardson Wood Watson Brooks Bennett Gray Hughes Price Tan Lim Wong Chan Ng Chen Wang Li Zhang Liu Lin Huang Wu Ho Lau Cheung Leung Yeo Koh Goh Teo Ong Chua Teoh Khoo Singh Kumar Patel Sharma Shah Khan Rahman Abdullah Ismail Nguyen Tran Pham Kim Park Choi Sato Suzuki Tanaka Schmidt Muller Fischer Rossi Silva Santos Novak'.split(
    ' ',
  )
export const TITLES =
  '先生 女士 小姐 太太 太 总 老师 阿姨 叔叔 姐 哥 叔 姨 师傅 老板 医生 经理 主任 某 大爷 大妈 奶奶 爷爷'.split(' ')
/**
 * One character and then a title, so 王先生 gives 王 and 先生. The endings added behind TITLES are
 * recognised and may be kept in a variant, but are not drawn as a new title.
 */
const TITLED = new RegExp(`^(.)(${TITLES.join('|')}|婶|伯|爷|生|工|公子|大娘)$`)
/** Words for somebody that may stand right before a name. */
const BEFORE =
  '我同学 同学 朋友 我朋友 同事 我同事 客户 客人 顾客 缘主 学员 会员 老板 店主 我闺蜜 闺蜜 室友 邻居 配偶 老伴 爱人 女婿 准女婿 儿媳 未婚夫 未婚妻 表哥 表妹 堂弟 堂姐 侄子 侄女 外甥 外孙女 大宝 二宝 小宝 老大 老二 长子 次女 新郎 新娘 男方 女方 甲方 乙方 合伙人 总经理 经理 财务 出纳 主管 医生 护士 司机 助理 秘书 店长 主播 主唱 鼓手 吉他 贝斯 打野 中单 辅助 队长 班长 组长 老师 徒弟 师兄 网友 产妇 孕妇 业主 房主 法人 股东 我老公 我老婆 老婆 老公 儿子 女儿 我弟 我妹 我哥 我姐 妈妈 爸爸 孙子 孙女 对象 男友 女友 患者 学生 命主 案主 求测人 申请人 本人 我叫 叫 我是 小名 大名 姓名 名字叫'.split(
    ' ',
  )

/**
 * Parted by bars because many entries hold spaces. Colons are written out here, whereas for BEFORE
 * the code adds them.
 */
const BEFORE_LATIN =
  "my husband|my wife|husband|wife|son|daughter|our son|our daughter|sister|brother|Sister|Brother|Uncle|Aunt|Auntie|Grandpa|Grandma|Bride|Groom|Bride:|Groom:|Client|Client:|Patient:|Customer:|Student:|Name|Name:|name:|Full name:|name is|I'm|I am|This is|it's|called|call me|my friend|my boss|my cousin|my partner|Me:|Him:|Her:|Dad|Mum|Son:|Daughter:|Baby|Ms|Mr|Mrs".split(
    '|',
  )
/** What people also write; no names stand in it. */
const ASIDES = {
  han: '谢谢老师|谢谢|麻烦了|帮忙看看|帮看|求看姻缘|求看桃花|求看事业|看看财运|看合婚|在线等|急|大家好|萌新报到|老师好|你好|您好|在吗|有偿|打扰了|辛苦了|单身|离异|未婚|已婚|想换工作|最近很烦|好难过|亏死了|累死了|买房|开店|做生意|高考|考研|考公|上岸|失眠|属龙|白羊座|双子座|金牛座|摩羯座|本命年|剖腹产|顺产|足月|六斤八两|母子平安|自用|转发|备注|资料如下|信息如下|订单|客服|付款成功|第一次看|朋友介绍来的|小红书来的|闲鱼买家|买家留言|家里老人说的|身份证上的|出生证上写的|具体不详|记不清|大概|左右|对吧|哈哈|嘿嘿|无语|保密|谢邀|手滑打错|重新发|更正一下|都是农历|都是阳历|身体健康|万事如意|程序员|公务员|做工程的|护士|会计|两个人|一家人|夫妻|双胞胎|龙凤胎|合八字|择日|取名|起名|搬家|动土|开业|结婚|订婚|下周三|周六下午|明天|昨天|今年|明年|白天|晚上|天刚亮|吃饭的时候|现居上海|在北京|老家农村|出国|留学|血型A|一米七|五行缺水|命里缺金'.split(
    '|',
  ),
  latin:
    "Thanks|Thank you so much|Please check|Please help|Hi|Hello|Hey|Dear Master|Sorry|Sorry for the typo|Actually|No idea about the time|Not sure|Time unknown|Want to know about career|Looking for love|Married|Single|Divorced|Wedding in June|Married last year|Born at home|Twins|First child|Adopted|See you Thursday|See you on Monday|Tuesday|Saturday|Sunday morning|Friday night|Noon|Midnight|Couple reading|Family reading|Birthday list|Staff birthdays|Order|Paid|Passport|Hospital record|Birth certificate|Chinese calendar|Western calendar|American|Taiwanese|Canadian|Both girls|Both boys|Both are well|We got engaged|They got married|He moved|She works nights|Is it a good match|What does it say|Can you check|Could you look|Let me know|Will I get married|Any advice|No times|All solar|All lunar|Leo|Virgo|Year of the Dragon|Buddha's birthday|Happy birthday|Lol|Haha|Engineer|Nurse|Teacher|Now in Boston|Lives in Dubai|Born in Vietnam|From Wuhan|Dallas TX|Vancouver BC|London|New York|Kuala Lumpur|Penang|Singapore|Hong Kong|Sydney".split(
      '|',
    ),
}

export interface Example {
  /** Without its dates and times. */
  text: string
  /**
   * Counted in UTF-16 units, with `to` just behind the name, so that text.slice(from, to) is the
   * name. They are in ascending order and do not overlap, which varying relies on.
   */
  names: { from: number; to: number }[]
}

/**
 * Names and texts go through the same fold; otherwise indexOf would miss a name that is written in
 * another form than in its text.
 */
const fold = foldOf({ t2s: simplifiedText })

/** The texts of a file such as `births.tsv`, in its order: each as a whole, and line by line. */
export function examplesOf(file: string): Example[][] {
  const lines = readFileSync(file, 'utf8').split('\n')
  // Blank lines and those with # give no entry, so an index in the result counts the remaining
  // lines, not those of the file.
  return lines.filter(line => line && !line.startsWith('#')).map(exampleOf)
}

function exampleOf(line: string): Example[] {
  // The first column is the text; each further one is a person, whose name ends at the first bar.
  const [written = '', ...people] = line.split('\t')
  // Tabs and line breaks part the columns and rows of the file, so within a text they are written
  // as \t and \n and become real ones only here.
  const whole = plainText(written.replace(/\\n/g, '\n').replace(/\\t/g, '\t'), fold)
  // Folding comes before the Set, so two spellings that fold alike count once. Longer names go
  // first and claim their place before a shorter name contained in them. Empty names must go:
  // indexOf finds an empty string at every position, and the search below would not end.
  const names = Array.from(new Set(people.map(person => plainText(person.split('|')[0], fold))))
    .filter(name => name && name !== '*' && !isRole(name))
    .sort((a, b) => b.length - a.length)
  // "a\nb" gives three parts: "a b", "a" and "b". A text of one line gives just itself.
  const parts = whole.includes('\n') ? [whole.replace(/\s/g, ' '), ...whole.split('\n')] : [whole.replace(/\s/g, ' ')]
  return parts
    .filter(part => part.trim())
    .map(part => {
      // Dates, pillars and times are taken out before the names are sought, so the positions found
      // fit the text that is returned.
      const text = timesIn(datesIn(part).rest.replace(PILLAR, taken)).rest
      const found: Example['names'] = []
      for (const name of names) {
        for (let from = text.indexOf(name); from >= 0; from = text.indexOf(name, from + 1)) {
          const to = from + name.length
          // Al is no part of Alice
          const isCut = /[a-z]/i.test(name.charAt(0)) && /[a-z]/i.test(text.charAt(from - 1) + text.charAt(to))
          // Names may touch but not overlap. Every free occurrence is noted, not just the first.
          if (!isCut && found.every(other => other.to <= from || other.from >= to)) found.push({ from, to })
        }
      }
      // The search went by length of name; the callers need the order in the text.
      return { text, names: found.sort((a, b) => a.from - b.from) }
    })
}

export type Dice = () => number
/** The same throws at every run. */
export function dice(seed: number): Dice {
  // Must be a whole number from 1 to 2147483646. From 0 every throw would be 0.
  let state = seed
  return () => {
    // The product stays below 2^53, so it is exact. Seed 1 gives the states 16807, then 282475249;
    // a throw is above 0 and below 1.
    state = (state * 16807) % 2147483647
    return state / 2147483647
  }
}

/** Makes variants of texts, so that the words around a name are learned rather than the names. */
export function varying(examples: readonly Example[], throws: Dice): (example: Example) => Example {
  // Costs one throw. Since a throw stays below 1, the index stays within the list; an empty list
  // gives undefined in spite of the type. One more or one fewer call anywhere changes all variants
  // after it.
  const pick = <T>(list: ArrayLike<T>) => list[Math.floor(throws() * list.length)]!
  // Names are kept as often as they occur, so frequent ones are drawn more often.
  const pool = examples.flatMap(({ text, names }) => names.map(({ from, to }) => text.slice(from, to)))
  const odd = pool.filter(name => /^[\u4e00-\u9fff]+$/.test(name))
  // Runs of exactly two or three Chinese characters with no other beside them; a piece of a longer
  // run does not count.
  const ordinary = examples.flatMap(
    ({ text }) => text.match(/(?<![\u4e00-\u9fff])[\u4e00-\u9fff]{2,3}(?![\u4e00-\u9fff])/g) ?? [],
  )
  // Goes word by word: "Uncle John Smith" keeps Uncle, then gets a first and a last name. A single
  // word gets a first name, and a small initial stays small.
  const latin = (name: string) => {
    const words = name.split(' ')
    return words
      .map((word, i) => {
        if (/^(?:Mr|Mrs|Ms|Miss|Uncle|Aunt|Auntie|Mdm)\.?$/.test(word)) return word
        const other = i > 0 && i === words.length - 1 ? pick(LAST) : pick(FIRST)
        return /^\p{Ll}/u.test(word) ? other.toLowerCase() : other
      })
      .join(' ')
  }
  // The first case that fits decides, so the order matters: 小王 must be caught before the general
  // case to keep its 小. Names in Chinese of one character or more than three come back unchanged.
  const other = (name: string): string => {
    if (/^\p{Script=Latin}/u.test(name)) return latin(name)
    if (!/^[\u4e00-\u9fff]{2,3}$/.test(name)) return name
    // About 7 % of these Chinese names become Latin ones, half of them with a last name.
    if (throws() < 0.07) return throws() < 0.5 ? pick(FIRST) : `${pick(FIRST)} ${pick(LAST)}`
    const [, title] = TITLED.exec(name)?.slice(1) ?? []
    if (title) return pick(SURNAMES) + (throws() < 0.5 ? title : pick(TITLES))
    if (/^[小阿老大]/.test(name)) return name.charAt(0) + pick(throws() < 0.5 ? SURNAMES : GIVEN)
    if (/^(.)\1$/.test(name)) return pick(GIVEN).repeat(2)
    if (throws() < 0.15) return pick(odd)
    // somebody may be called by any word, and only what stands around tells it
    if (throws() < 0.12) return pick(ordinary)
    // Keeps the length: two characters give two, three give three. In 12 % the first character is
    // no surname from the list, so a variant does not always begin with one.
    const surname = pick(throws() < 0.12 ? GIVEN : SURNAMES)
    return surname + pick(GIVEN) + (name.length > 2 ? pick(GIVEN) : '')
  }
  const withAside = (marked: string) => {
    if (throws() < 0.5) return marked
    // The names count too, and a tie goes to Chinese.
    const isLatin = (marked.match(/[a-z]/gi)?.length ?? 0) > (marked.match(/[\u4e00-\u9fff]/g)?.length ?? 0)
    const aside = pick(isLatin ? ASIDES.latin : ASIDES.han)
    const sign = pick(isLatin ? ['. ', ', ', ' ', '! '] : [',', ' ', '。', '!', '~'])
    return throws() < 0.5 ? `${aside}${sign}${marked}` : `${marked}${sign}${aside}`
  }
  // Works on a text with its names in angle brackets, so that words can move and be added without
  // reckoning positions; unmarked counts them anew at the end.
  return ({ text, names }) => {
    // Somebody named twice in a text gets the same new name both times; the next text starts
    // afresh.
    const called = new Map<string, string>()
    let marked = ''
    let end = 0
    for (const { from, to } of names) {
      const name = text.slice(from, to)
      if (!called.has(name)) called.set(name, other(name))
      marked += `${text.slice(end, from)}<${called.get(name)}>`
      end = to
    }
    marked += text.slice(end)
    // Comes before the words for somebody are added, or shuffling could part "my husband" from the
    // name.
    if (throws() < 0.3) marked = shuffled(marked, throws)
    // each name may have a word for somebody before it
    marked = marked
      .replace(/(^|[\s,;|/\ue000])<(?=[\u4e00-\u9fff])/g, (all, sign: string) => {
        if (throws() < 0.7) return all
        // A colon in 15 %, a space in 25 % of the other 85 %, about 21 %, and nothing between in
        // the rest.
        const joint = throws() < 0.15 ? ':' : throws() < 0.25 ? ' ' : ''
        return `${sign}${pick(BEFORE)}${joint}<`
      })
      .replace(/(^|[\s,;|/])<(?=[A-Z])/g, (all, sign: string) =>
        throws() < 0.75 ? all : `${sign}${pick(BEFORE_LATIN)} <`,
      )
    return unmarked(withAside(marked))
  }
}

/** 张三，男，1990-5-6 as 男，1990-5-6，张三 */
function shuffled(text: string, throws: Dice): string {
  // Words land at even places and the separators at odd ones. The lookahead refuses separators
  // inside brackets, so <Mary Tan> stays one word.
  const parts = text.split(/([,;|/ ]+)(?![^<]*>)/)
  const words = parts.filter((_, i) => i % 2 === 0)
  const isList = words.length > 2 && words.length < 9 && words.every(word => word.replace(/\ue000+/g, '.').length < 12)
  if (!isList) return text
  for (let i = words.length - 1; i > 0; i--) {
    // j may equal i, which leaves the word in place; without that, not every order could come up.
    const j = Math.floor(throws() * (i + 1))
    ;[words[i], words[j]] = [words[j]!, words[i]!]
  }
  // Separators keep their places and only the words between them change.
  return parts.map((part, i) => (i % 2 ? part : words[i / 2]!)).join('')
}

/** A text with <names>. */
export function unmarked(marked: string): Example {
  const names: Example['names'] = []
  let text = ''
  for (const char of marked) {
    // "<张三>,男" gives the text "张三,男" with a name from 0 to 2. The end is 0 only until the closing
    // bracket sets it.
    if (char === '<') names.push({ from: text.length, to: 0 })
    else if (char === '>' && names.length) names[names.length - 1]!.to = text.length
    else text += char
  }
  return { text, names }
}

export const marksOf = (text: string) => marksIn(text).marks
