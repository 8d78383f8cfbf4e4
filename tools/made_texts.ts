/** Texts that are made of words from `name_words.txt`: lists, sentences and notes, of people who may be called anything. */
import { readFileSync } from 'node:fs'
import { TAKEN } from '../src/archive/import/taking.ts'
import { type Dice, type Example, FIRST, GIVEN, LAST, SURNAMES, TITLES, unmarked } from './name_texts.ts'
import { CHINA } from './places_list.ts'

/**
 * Each section starts at a line beginning with "# ", and its first line is the title. What stands
 * before the first line break followed by "# " is dropped, so a heading on the very first line of
 * the word file would lose its section.
 */
const sections = new Map(
  readFileSync('tools/name_words.txt', 'utf8')
    .split('\n# ')
    .slice(1)
    .map(section => {
      const [title = '', ...lines] = section.trim().split('\n')
      // Remarks hold spaces, so they are kept one to a line, and a "|" within one would cut it in
      // two. In the other sections line ends count as spaces, and a doubled space would give an
      // empty word.
      return [title, lines.join(title === 'remarks' ? '|' : ' ').split(title === 'remarks' ? '|' : ' ')] as const
    }),
)
/**
 * The order of the titles must match that of the names on the left. The casts hide a title that
 * the word file lacks, and it would only fail when something is picked from it.
 */
const [ROLES, NICKNAMES, PEOPLES, REMARKS] = ['roles', 'nicknames', 'peoples', 'remarks'].map(
  title => sections.get(title)!,
) as [string[], string[], string[], string[]]
/**
 * One string serves as a list of surnames, since `pick` takes a single UTF-16 unit by its index.
 * Surnames of two characters therefore belong in COMPOUND.
 */
const RARE =
  '骆蒲佘粟郦冼麦包司柏宁柯阮桂闵柴华车冉房边吉饶刁瞿戚丘古米池滕晋邬臧宫苟褚廉简娄符奚穆党燕郎冀谈姬屠连晏栾郁商蒙喻窦迟敖冷卓花仇艾蓝巩仲虞卞封楚佟匡宗巫桑荆沙岑闻诸上肖付闫尚单向缪邝鞠储栗鄢谌蔺厉仝郜阚晁芮裘亓邰扈邸辜嵇苑禹路伊麻茹况昝隗逄楼干钮言练官第过是由年那操展银佴揭时宋计雍空寿茅暴盘勾母光鲜敬雪青水木干'
const COMPOUND = sections.get('surnames')!
/**
 * Takes runs of two to four Chinese characters; of a run of five the first four are taken and the
 * last is lost.
 */
const PLACES = CHINA.match(/[\u4e00-\u9fff]{2,4}/g)!

const LATIN_ROLES =
  'coworker|my coworker|colleague|roommate|boss|client|student|captain|coach|goalie|striker|keeper|drummer|singer|bass|guitar|cook|nurse|neighbour|neighbor|best friend|cousin|fiancé|fiancée|partner|husband|wife|son|daughter|girl|boy|baby|stepdad|stepmom|half-sister|stepbrother|brother-in-law|mother-in-law|nephew|niece|grandson|the intern|first mate|skipper|host|teacher|DEF|MID|GK|FW|CEO|CTO|HR|PM|Dad|Mom|Mum|Sis|Bro|Uncle|Aunt|Grandma|Grandpa|Nana|Bride|Groom|Client 1|Room 2|No. 3'.split(
    '|',
  )
const LATIN_REMARKS =
  'thanks|thank you!|please check my career|will I find love|is 2026 good for moving|when will I get married|first visit|paid|not sure about the time|from sales|from legal|new here|married|single|lives in Perth|born in Lagos|Chicago|Toronto|Manila|Nairobi|Lisbon|Dublin|Jakarta|Seoul|Melbourne|for the reading|love life|money question|sorry for the late reply|see you Sunday|the twins are next|he works nights|she moved last year|username below|no middle name|the youngest|the eldest|retired|nurse|engineer'.split(
    '|',
  )

const capital = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

/**
 * Every choice comes from `throws`, so the same throws give the same texts, and one draw more or
 * less shifts all that follow. The makers below put names between angle brackets and TAKEN where a
 * birth is told; the finished text then goes through `unmarked`.
 */
export function making(throws: Dice): () => Example {
  // Needs throws from 0 up to but not including 1: with four entries 0.7 gives index 2, while 1
  // would reach past the end. An entry that is listed twice comes twice as often.
  const pick = <T>(list: ArrayLike<T>) => list[Math.floor(throws() * list.length)]!
  const chance = (part: number) => throws() < part
  // The text is a function so that its own throws are only used up when it is wanted.
  const maybe = (part: number, text: () => string) => (chance(part) ? text() : '')
  const given = () => pick(GIVEN) + maybe(0.7, () => pick(GIVEN))

  const chinese = (): string => {
    // The limits below add up, so the share of a kind is the gap to the limit before: nicknames
    // get 0.62 - 0.3, or 32 in 100.
    const way = throws()
    // Of 100 surnames about 65 are common, 30 rare (0.35 * 0.85) and 5 compound.
    const surname = () => (chance(0.65) ? pick(SURNAMES) : chance(0.85) ? pick(RARE) : pick(COMPOUND))
    if (way < 0.3) return surname() + given()
    if (way < 0.62) return pick(NICKNAMES)
    if (way < 0.67) return pick(PEOPLES) + maybe(0.2, () => `·${pick(PEOPLES)}`)
    if (way < 0.71) return pick('阿小老大') + pick(chance(0.5) ? SURNAMES : GIVEN)
    if (way < 0.77) return surname() + pick(TITLES)
    if (way < 0.8) return pick(GIVEN) + pick('哥姐叔姨妹仔嫂婶伯爷总工')
    if (way < 0.83) return pick(GIVEN).repeat(2) + maybe(0.4, () => pick('妈爸姐哥'))
    if (way < 0.86) return given() + pick(GIVEN) + maybe(0.3, () => pick(GIVEN))
    if (way < 0.87) return pick(['阿', '小', '老', '大']) + pick(FIRST)
    if (way < 0.92) return pick(FIRST) + maybe(0.2, () => ` ${pick(LAST)}`)
    if (way < 0.95) return pick(NICKNAMES) + pick(['', '的', '不是', '爱', '吃']) + pick(NICKNAMES)
    // 半糖去冰, 云朵偷喝了酒
    if (way < 0.995)
      return (pick(NICKNAMES).slice(0, 3) + pick(chance(0.5) ? REMARKS : NICKNAMES).slice(0, 4)).replace(/[|]$/, '')
    return pick(REMARKS).slice(0, 6)
  }
  const latin = () => {
    const first = pick(FIRST) + maybe(0.1, () => ` ${pick(FIRST)}`)
    // Names in small letters get no last name, so about 40 in 100 have one (0.9 * 0.45).
    return chance(0.1) ? first.toLowerCase() : first + maybe(0.45, () => ` ${pick(LAST)}`)
  }

  const sex = () => pick(['男', '女', '男', '女', '男的', '女的', '男孩', '女宝', '女生'])
  const birth = () =>
    pick([`${TAKEN}${TAKEN} ${TAKEN}`, TAKEN, `${TAKEN},${TAKEN}`, `${TAKEN} ${TAKEN}`]) +
    maybe(0.1, () => pick(['生', '生的', '左右', '出生']))
  const place = () =>
    pick(['', '', '', '现居', '老家', '坐标', '在']) +
    pick(PLACES) +
    maybe(0.1, () => `${pick(PLACES)}`) +
    maybe(0.1, () => '人')
  const aside = () => (chance(0.4) ? place() : pick(REMARKS))
  // Swaps from the end, each place with one at or before it, so that all orders are equally
  // likely. It changes the array it is given. Empty parts are dropped last, or joining would leave
  // two signs in a row.
  const shuffled = (parts: string[]) => {
    for (let i = parts.length - 1; i > 0; i--) {
      const j = Math.floor(throws() * (i + 1))
      ;[parts[i], parts[j]] = [parts[j]!, parts[i]!]
    }
    return parts.filter(Boolean)
  }

  /** Several people with a word for each, in the same way. */
  const list = () => {
    // Drawn once for the whole list, so that all its people are written with the same signs.
    const [joint, sign, end] = [
      pick(['', '', ' ', ' ', ' ', ':', ' - ']),
      pick([' ', ' ', ',', '/', '|']),
      pick([' ', ' ', ';', ',', '、', '。']),
    ]
    const [hasRole, hasSex, number, isRoleBehind, isBracketed] = [
      chance(0.75),
      chance(0.5),
      chance(0.2),
      chance(0.12),
      chance(0.15),
    ]
    const title = maybe(0.4, () => `${pick(REMARKS)}${pick([':', ' ', ',', ':'])}`)
    // One role for everybody; when it is there, nobody gets a role of their own in front.
    const group = maybe(0.1, () => `${pick(ROLES)}${sign}`)
    const people = Array.from({ length: 1 + Math.floor(throws() * 4) }, (_, i) => {
      const role = group || (hasRole && !isRoleBehind ? pick(ROLES) + maybe(0.05, () => pick(ROLES)) + joint : '')
      const about = [hasSex && sex(), birth(), isRoleBehind && pick(ROLES), maybe(0.25, aside)].filter(Boolean)
      const name = `<${chinese()}>`
      // With numbers, ":" as joint and "/" as sign, the second person may read
      // "2.role:<name>/女/birth".
      return `${number ? `${i + 1}${pick('.、')}` : ''}${role}${name}${isBracketed ? `(${about.join(',')})` : sign + about.join(sign)}`
    })
    return title + people.join(end)
  }
  /** One person: the parts in any order. */
  const note = () => {
    const name = `<${chinese()}>`
    const called = chance(0.65)
      ? name
      : pick([
          '我叫_',
          '叫_',
          '网名_',
          '昵称:_',
          '昵称_',
          '小名_',
          '外号_',
          '叫我_就好',
          '大家叫我_',
          '都喊我_',
          '名字_',
          '姓名:_',
          '我是_',
          '名_',
          '这是_',
          '真名_',
          '_是我',
          '_,中文名不想说',
          '名讳_',
          '我叫_,真名不方便说',
          '_(真名)',
          '_,网名',
          '我姓陈,_',
          '小名_,大名还没取',
          '人称_',
          '笔名"_"',
          '@_',
          '用户_',
        ]).replace('_', name)
    const sign = pick([' ', ' ', ',', ',', ',', '。', ';', '/'])
    return shuffled([called, sex(), birth(), maybe(0.6, aside), maybe(0.3, aside), maybe(0.15, aside)]).join(sign)
  }
  /** Nobody is named. */
  const nameless = () => {
    // The whole array is built before one entry is picked, so three roles are drawn even when none
    // is used.
    const who = maybe(0.5, () => pick(['本人', '我', '我自己', pick(ROLES), `我${pick(ROLES)}`, `帮${pick(ROLES)}问`]))
    return shuffled([who, sex(), birth(), aside(), maybe(0.5, aside), maybe(0.3, aside)]).join(
      pick([' ', ',', ',', '。']),
    )
  }
  /** Somebody's relative or friend, in a sentence. */
  const told = () =>
    pick([
      '我R_,B',
      '我R_B生的',
      '我R叫_,B',
      '_是我R,B',
      '_(我R)B',
      '_,我R,B,S',
      '_,我R的R,S,B',
      '帮我R_看看,B',
      '替我R_问一下,B',
      '帮R_问,S,B',
      '我R_昨天找我,让我帮忙看看,B',
      '我家R_,B',
      '我R的R_,B,A',
      '麻烦看下_(我R),B',
      'R_托我问的,B',
      '给R_看,B,A',
      'R_,S,B;R_,S,B',
      '我和R_,我B,_B',
      '_和_,一个B,一个B',
      '_(我)S B _(R)B',
      '我爸叫_,B,我妈_B',
      'R家的孩子_,S,B',
      '我R_的,B',
      'R_的生日B',
      '我R_是B生的',
      '我R和R_,B,B',
      '_是我的R,B',
      'R姓李,_,B',
      '我R,A,B',
      '_家的老大_,S,B',
    ]).replace(/[_RBSA]/g, sign =>
      sign === '_'
        ? `<${chinese()}>`
        : sign === 'R'
          ? pick(ROLES)
          : sign === 'B'
            ? birth()
            : sign === 'S'
              ? sex()
              : aside(),
    )
  const english = () => {
    const role = () => (chance(0.4) ? capital(pick(LATIN_ROLES)) : pick(LATIN_ROLES))
    const she = () => pick(['female', 'male', 'F', 'M', 'she', 'he', 'woman', 'man', 'girl', 'boy'])
    const forms = [
      '_, S, B, A',
      '_ - S - B',
      'R _, B',
      'R: _, B',
      'my R _, S, B',
      '_, my R, B',
      '_ (my R) B',
      'A. _, S, B',
      'A? S, B, _',
      'S, B. _',
      'S, B, A. _',
      'A? S, B, A. _',
      'A. S, B, A',
      'R _ B R _ B R _ B',
      'R _, B; R _, B',
      'My R _, B, and her R _, B',
      'My kids are _, S, born B, _, S, born B, and _, S, B',
      '_ A (S, B), _ A (S, B)',
      'username _, S, B',
      "I'm _, S, born B, A",
      'R - _ - B R - _ - B',
      'Mr. _, b. B Mrs. _, b. B',
      '_, S, B, _, S, B',
      'Me - _, R - B',
      "My R _'s birthday is B",
      'Dr. _, S, B',
      '_ (R) B _ (R) B _ (R) B',
      'R (_): B',
    ]
    // Each letter is drawn anew wherever it stands, so "R _, B; R _, B" gives two different draws.
    // The underscore counts as part of a word: a letter right beside it would not be replaced, so
    // forms need a space or sign between them. What is put in is not searched again.
    return pick(forms).replace(/\b[RSBA]\b|_/g, sign =>
      sign === '_'
        ? `<${latin()}>`
        : sign === 'R'
          ? role()
          : sign === 'B'
            ? birth()
            : sign === 'S'
              ? she()
              : pick(LATIN_REMARKS),
    )
  }
  return () => {
    const way = throws()
    // Shares in 100: lists 32, notes 21, nameless 17, told 18, English 12. Only the chosen maker
    // runs and uses up throws.
    const text = way < 0.32 ? list() : way < 0.53 ? note() : way < 0.7 ? nameless() : way < 0.88 ? told() : english()
    return unmarked(text)
  }
}
