/** Who a text is about: the words for family and gender. */
import { hasSurname } from './called.ts'
import { TAKEN, take } from './taking.ts'

export interface Mark {
  from: number
  to: number
  kind: 'gender' | 'role' | 'pronoun' | 'name'
  /** Where the word says it. */
  gender?: '男' | '女'
  text: string
}

const WOMEN =
  '贱内|内人(?![士员])|拙荆|内子|其[女妻母姐妹]|继女|[学师][姐妹]|个囡(?!囡)|妹宝|[她你我]女人|老板娘|[大阿][妈娘婶母]|小女(?![孩儿生])|女主(?!持)|[舅姑姨叔伯]婆|家婆|女神|妗子|舅妈|侄媳妇?|外甥媳妇|外孙媳妇|师娘|师母|姐们儿?|妹子|闺蜜|小姨子|大姨子|小姑子|大姑子|大姑姐|女同学|女同事|妯娌|继母|老太(?![太爷])|[孕产]妇|亡妻|后妈|养母|[干义]母|干[妈娘]|[家先]母|祖母|外祖母|孩子[他她]?妈妈?|[他她]妈妈?|老母|囡女|个女(?![儿孩人生的])|[我俺咱]奶奶?|曾祖母|太婆|老太婆|太奶奶?|阿嬷|信女|前妻|老太太|小棉袄|小?公主|女主人|大?家姐|二家姐|阿嬤|长女|次女|小?丫头|小?姑娘|宝妈|孕妈妈?|准妈妈?|妈咪|[大细][女妹](?![婿儿孩夫])|老婆|妻子|太太|媳妇儿?|未婚妻|新娘子?|女朋友|女友|妈妈|母亲|老妈|[阿我俺咱他她你](?:妈妈?|娘)|奶奶|外婆|姥姥|婆婆|岳母|丈母娘|阿姨|姑姑|姑妈|姨妈|姨娘|舅妈|舅母|婶婶|伯母|姐姐|妹妹|[大二三四五六小老表堂我俺他她你](?:姐姐?|妹妹?|婶婶?|嫂[嫂子]?)|[大二三四五六小老表堂我俺他她你][姨姑](?![父丈夫妈母娘])[姨姑]?|嫂子|大嫂|弟媳|弟妹|儿媳妇?|孙媳妇?|女儿|闺女|千金|外孙女|孙女|侄女|外甥女|女士|小姐|夫人|囡囡|阿[婆嫲]|嫲嫲|wife|mother|mom|mum|daughter|sister|grandmother|grandma|granny|auntie|aunt|mummy|mommy|stepmother|stepmom|niece|girlfriend|gf|bride|wifey|fiancee|mrs|ms|miss|mdm|madam|sis|mama|oma|nan|nana|gran|aunty|grandaunt|godmother|god-?daughter|stepdaughter|jiejie|meimei|nanay|ah ma|popo'
const MEN =
  '外子(?!女)|[我吾]儿(?![子媳女孙童时])|金孙(?!女)|其[子夫父兄弟]|继子|老.头(?!痛)|[学师][兄弟哥]|学长|哥宝|弟宝|[她你我]男人|侄女婿|大[爷叔]|男主(?!持)|[姑姨][丈夫]|[舅叔伯]父|[舅姑姨叔伯]公|[我俺他她你大二三四小表堂][妹姐]夫|家公|男神|公子|大?胖小子|外甥女婿|哥们儿?|兄弟(?![姐俩])|伢子|大舅[子哥]|小舅子|小叔子|大伯子|连襟|男同学|男同事|继父|[先亡]夫|后爸|养父|[干义]父|干[爸爹]|[家先]父|[我俺咱]爷爷?|男主人|曾祖父|太公|老爹|老头|太爷爷?|祖父|外祖父|孩子[他她]?爸爸?|[他她]爸爸?|个仔|男闺蜜|信士|前夫|老爷子|老头子?|爹地|囝囝|长子|次子|幺儿|小子|小伙子?|宝爸|大佬(?!们|帮|看|求|给|能|有)|[大细]仔|老公|丈夫|未婚夫|新郎官?|男朋友|男友|爸爸|父亲|老爸|老豆|[阿我俺咱他她你](?:爸爸?|爹)|爷爷|外公|姥爷|公公|岳父|老?丈人|叔叔|伯伯|舅舅|姑父|姨父|哥哥|弟弟|细佬|[大二三四五六小老表堂我俺他她你]哥哥?|[大二三四五六小老表堂我俺他她你]弟(?![媳妇妹])弟?|[大二三四五六小老表堂我俺他她你][舅叔伯](?![父妈母公婆])[舅叔伯]?|姐夫|妹夫|外孙女婿|孙女婿|女婿|孙孙|儿子|小儿(?!子)|犬子|孙子(?![^生男女的叫是在和与跟,，、。；;\\s\\d\ue000](?:[\\s,，(（]|$))|外孙|侄子|侄儿|外甥|先生|[我阿]个?仔|仔仔|阿公|husband|father|dad|son|brother|grandfather|grandpa|uncle|daddy|stepfather|stepdad|nephew|boyfriend|bf|groom|hubby|fiance|mr|bro|papa|opa|grandad|granduncle|godfather|godson|stepson|didi|gege|tatay|kuya|ah kong|ah gong|kor kor'
/** How many characters a form stands for: the longer word is meant where two begin alike. */
const lengthOf = (form: string) =>
  form
    .replace(/\(\?!.*?\)/g, '')
    .replace(/\(\?:([^|)]*)[^)]*\)/g, '$1')
    .replace(/\[[^\]]*\]/g, '.')
    .replace(/.\?/g, '').length
const ROLES = `${WOMEN}|${MEN}`.split(/\|(?![^(]*\))/).sort((a, b) => lengthOf(b) - lengthOf(a))
const isEnglish = (word: string) => /^[a-z ?-]+$/.test(word)
const ROLE = new RegExp(`()(${ROLES.filter(word => !isEnglish(word)).join('|')})`, 'g')
const ENGLISH_ROLE = new RegExp(`(^|[^a-z])(${ROLES.filter(isEnglish).join('|')})(?![a-z])\\.?`, 'gi')
/** Said behind a name, and part of it. */
const TITLE = /^(?:先生|女士|小姐|太太|夫人)$/
/** 王奶奶 is a name, 我奶奶 is none. */
const PART_OF_NAME =
  /[^我你您他她它佢俺咱的是大小老二三四五六七表堂亲干继阿好看问下帮给替家个和与跟及说叫\P{Script=Han}]/u
const ROLE_ALONE =
  /(^|[^\u4e00-\u9fff])([父爸爹爷夫哥兄弟叔舅侄仔]|子(?=[\s:]+(?:[\u4e00-\u9fff]{2,3}(?![\u4e00-\u9fff])|\ue000))|[母妈娘妻媳姐妹姑姨奶嫂])(?=$|[^\u4e00-\u9fff])/g
const IS_WOMAN = new RegExp(`^(?:${WOMEN}|[母妈娘妻媳姐妹姑姨奶嫂])$`, 'i')
const HAS_ONE = /(?:有|(?:^|[^男女])生|求|找|没|想要?|带)[了过]?(?:[一两三几]?个)?$/

/** 2024年7月9日生了个儿子: this one is. */
const BORE = new RegExp(`${TAKEN}[^,;。\\n${TAKEN}]{0,8}生[了下过]?(?:一?个)?$`)

/** What says the gender when it stands for itself. Within a name these characters say nothing. */
const GENDER =
  /(^|[^\u4e00-\u9fff]|本人|性别|单身|离异|[已未]婚|弟子|^个|看|[和与跟](?=.方)|[^\u4e00-\u9fff]个|我?[是系]一?个?|为|的|[我阿]个?|老[大二三四五六幺]|[大二三小]宝|岁|命主|楼主|某|客户|孩子|小孩|独生|属[鼠牛虎兔龙蛇马羊猴鸡狗猪]的?)([男女])(?=$|[^\u4e00-\u9fff]|的(?!朋|友)|[性士命宝方娃]|生(?![\u4e00-\u9fff])|生一[枚个名位]|孩|仔|人(?![\u4e00-\u9fff])|子(?![\u4e00-\u9fff]))(?:的|性|士|命|宝宝?|方|娃|生|孩子?|仔|子)?/g
/** 女大学生, 男嘉宾, 那女的: what stands behind it tells that it is no part of a name. */
const SOME_SEX =
  /(^|[^妇处儿子仙织男女孙侄甥胜亚若赛如冠超似必婧静雅奕依怡佳家思梦晓春迎招盼引来换唤莉丽])([男女])(?=的(?!朋|友|[\u4e00-\u9fff]{1,3}(?:缘|运))|生(?![日辰肖活病])|孩|大?学生|嘉宾|汉子|[宝娃婴仔](?!妈|爸)|性(?!朋))/g
const FORTUNE = /(^|[^\u4e00-\u9fff]|.(?=[乾坤][造命]))([乾坤])(?:[造命]|(?![\u4e00-\u9fff]))/g
const ENGLISH = /(^|[^a-z])(female|woman|girl|lady|gal|male|man|boy|guy|bloke|lad|gentleman)(?![a-z])/gi
const LETTER = /(^|[\s,(/|:;\ue000])([fm])(?=$|[\s,)/|.;\ue000])/gi
const COUNT = '(?:an?|one|two|three|four|\\d)'
/** Two boys and a girl: said of all of them, and of none alone. */
const CHILDREN = new RegExp(
  `(^|[^a-z])${COUNT} (?:(?:boy|son)s?(?:,| and| &)? ${COUNT} (?:girl|daughter)|(?:girl|daughter)s?(?:,| and| &)? ${COUNT} (?:boy|son))s?(?![a-z])`,
  'gi',
)
/** Two people in one word, with something for each of them behind it. */
const PARENTS = new RegExp(
  `()(爸|父亲?|爹|公公?|岳父|哥)(妈|母亲?|娘|婆婆?|岳母|嫂)(?=的?(?:生日|八字)?[\\s:,]{0,2}${TAKEN})`,
  'g',
)
/** Words for somebody that say nothing of their gender. */
const ANYBODY =
  '老[大二三四五六幺](?![\u4e00-\u9fff]{0,2}说)|[大二三四小]宝|[大二三四小]的(?=叫|是|生|[男女ds,:\ue000])|我|他|她|佢|你(?=是?\ue000)|那口子|新生儿|婴儿|[甲乙]方|[店户卦缘]主|本人|宝宝|孩子|小朋友|对象|爱人|老伴儿?|老板|同桌|同学|同事|朋友(?!圈)|室友|合伙人|班主任|领导|徒弟|学生|邻居|小孩|娃娃?|宝贝|前任|现任|另一半|配偶'
const IS_COLLEAGUE = /^(?:同[桌学事]|朋友|室友|合伙人|徒弟|学生|邻居)$/
const PRONOUN = new RegExp(`()(${ANYBODY})`, 'g')
const ENGLISH_PRONOUN = /(^|[^a-z'])(i|me|myself|he|him|his|she|her)(?![a-z])/gi

/** 张敏女1983年: the character before a date is no part of the name, unless women are called so. */
const GLUED = new RegExp(`((?:^|[^\u4e00-\u9fff])[\u4e00-\u9fff]{2,3})([男女])(?=${TAKEN})`, 'g')
const BABY_OF_YEAR = /()(?:[鼠牛虎兔龙蛇马羊猴鸡狗猪]宝宝|其[他它])/g
/** 我女他男 */
const HE_MALE = new RegExp(`(${ANYBODY})([男女])(?=$|[,;。\\s我他她大二三小老${TAKEN}])`, 'g')
const CALLED_SO = /[胜亚若赛如冠超似必婧静雅一艺奕依怡佳家思梦晓小春迎招盼引来换唤莉丽]$/

/** The words for gender, family and persons in a text whose dates and times were taken out. */
export function marksIn(text: string): { marks: Mark[]; rest: string } {
  const marks: Mark[] = []
  const add = (kind: Mark['kind'], from: number, word: string, gender?: Mark['gender']) =>
    marks.push({ from, to: from + word.length, kind, text: word, ...(gender && { gender }) }) > 0
  const sex = (woman: boolean) => (woman ? '女' : '男')
  // 13年的蛇宝宝 is said of the year, and 其他 of nobody
  let rest = take(text.replace(/fianc\u00e9/gi, 'fiance'), BABY_OF_YEAR, () => true)
  rest = take(rest, CHILDREN, () => true)
  rest = take(rest, FORTUNE, ([all = '', , word], from) => add('gender', from, all, sex(word === '坤')))
  rest = take(rest, ENGLISH, ([, , word = ''], from) =>
    add('gender', from, word, sex(/^(?:f|w|gi|lady|gal)/i.test(word))),
  )
  // 爸妈 1960.1.2，1962.3.4
  rest = take(rest, PARENTS, ([, , father = '', mother = ''], from) => {
    add('role', from, father, '男')
    return add('role', from + father.length, mother, '女')
  })
  // a child that somebody has or wishes for is not the one who was born
  const role = ([, , word = '']: string[], from: number) =>
    !(/^[大细][女妹]$/.test(word) && text.charAt(from - 1) === '老') &&
    !/^节/.test(text.slice(from + word.length)) &&
    (!HAS_ONE.test(text.slice(Math.max(0, from - 5), from)) || BORE.test(text.slice(Math.max(0, from - 16), from))) &&
    add('role', from, word, sex(IS_WOMAN.test(word))) &&
    !(TITLE.test(word) || PART_OF_NAME.test(text.slice(0, from).slice(-1)))
  rest = take(rest, ROLE, role)
  rest = take(rest, ENGLISH_ROLE, role)
  rest = take(rest, GENDER, ([, , word], from, to) => {
    const said = rest.slice(from, to)
    return add(said.endsWith('方') ? 'role' : 'gender', from, said, word as '男' | '女')
  })
  rest = take(
    rest,
    SOME_SEX,
    ([, , word], from) =>
      !HAS_ONE.test(text.slice(Math.max(0, from - 5), from)) &&
      !/(?:像|不是)[^,;。]{0,6}$/.test(text.slice(Math.max(0, from - 10), from)) &&
      add('gender', from, word!, word as '男' | '女'),
  )
  rest = take(
    rest,
    GLUED,
    ([, name = '', word], from) =>
      (hasSurname(name.replace(/^[^\u4e00-\u9fff]/, '')) || /^[^\u4e00-\u9fff]?[小阿老].{1,2}$/.test(name)) &&
      !CALLED_SO.test(name) &&
      add('gender', from, word!, word as '男' | '女'),
  )
  rest = take(rest, HE_MALE, ([, , word], from) => add('gender', from, word!, word as '男' | '女'))
  rest = take(rest, ROLE_ALONE, ([, , word = ''], from) => add('role', from, word, sex(IS_WOMAN.test(word))))
  rest = take(rest, LETTER, ([, , word = ''], from) => add('gender', from, word, sex(/f/i.test(word))))
  for (const form of [PRONOUN, ENGLISH_PRONOUN]) {
    rest = take(rest, form, ([, , word = ''], from, to) => {
      const gender = /^(?:他|him|his|he)$/i.test(word) ? '男' : /^(?:她|she|her)$/i.test(word) ? '女' : undefined
      // the 三的 of 张三的儿子 is nobody
      if (/^[二三四]的/.test(word) && hasSurname(text.charAt(from - 1))) return false
      // 我同事小美 is called 小美; 我 may be part of a name
      return (
        add('pronoun', from, word, gender) &&
        IS_COLLEAGUE.test(word) &&
        /^[小阿老].(?![\u4e00-\u9fff])/.test(text.slice(to))
      )
    })
  }
  marks.sort((a, b) => a.from - b.from)
  return { marks, rest }
}

/** A date, and what stands between it and the word for the one who was born then. */
const NEAR = 30

/** The gender of whoever was born at `at`: what is said plainly, else the last word for them before the date. */
export function genderAt(marks: readonly Mark[], at: number): '男' | '女' | undefined {
  const said = new Set(marks.filter(({ kind }) => kind === 'gender').map(({ gender }) => gender))
  const words = marks.filter(({ kind }) => kind === 'role' || kind === 'pronoun')
  const before = words.filter(({ from }) => from < at)
  // behind the date it must be said right away
  const last = before[before.length - 1] ?? words.find(({ from, gender }) => gender && from - at < 30)
  if (!said.size) {
    // 外公大她三岁
    const role = before.filter(({ kind }) => kind === 'role').pop()
    if (last?.kind === 'pronoun' && last.gender && role && role.gender !== last.gender) return undefined
    // 嫂子…，哥哥 and then, far behind, the date
    const isNear = !last || Math.abs(at - last.to) < NEAR
    return isNear || words.every(({ gender }) => !gender || gender === last.gender) ? last?.gender : undefined
  }
  const [plain] = said
  // 对象1992年…，我是女的: said of somebody else
  return said.size > 1 || (last?.kind === 'role' && last.gender !== plain) ? undefined : plain
}

/** What a word for somebody of the family, or a title, says of their gender. */
export function familyGender(text: string): string {
  if (!text || text.length > 20) return ''
  const { marks } = marksIn(text)
  return (
    genderAt(marks, text.length) ??
    (/^[\u4e00-\u9fff][姐妹姨姑婶嫂太]$|^[\u4e00-\u9fff]{2}[姐姨姑婶嫂]$|.妈$/.test(text)
      ? '女'
      : /^[\u4e00-\u9fff][哥弟叔伯爷]$|^[\u4e00-\u9fff]{2}[哥叔伯爷]$|.爸$/.test(text)
        ? '男'
        : '')
  )
}

/** Whether a word only says who somebody is: 妈妈, 老大. */
export const isRole = (word: string) => marksIn(word).marks.some(({ from, to }) => from === 0 && to === word.length)

const CARD = /(?:^|[^\dA-Za-z])\d{6}(?:1[89]|20)\d\d\d{6}(\d)[\dXx](?!\d)/
/** The number before the last of an identity card is odd for men. */
export function sexOfCard(text: string): '男' | '女' | undefined {
  const [, digit] = CARD.exec(text) ?? []
  return digit ? (Number(digit) % 2 ? '男' : '女') : undefined
}
