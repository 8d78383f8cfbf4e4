/** Who a text speaks of, and how: 我老婆 is one person, and 我妈 of 我妈说我是早上生的 only tells. */
import { hasSurname } from './called.ts'
import { TAKEN } from './taking.ts'
import type { Mark } from './who.ts'

export interface Mention {
  from: number
  to: number
  /** 我, 他 and 她 stand for somebody, the others name them. */
  kind: 'me' | 'they' | 'role' | 'name'
  /** The same word is the same person. */
  key: string
  name?: string
  gender?: '男' | '女'
  /** The word for them, without whose relative they are. */
  word: string
  /** Whose relative: the key of 我, 儿子 and so on. */
  of?: string
  /** What follows is about them; a `weak` one only asks or has asked, an `aside` tells or is compared with. */
  way: 'subject' | 'weak' | 'aside'
  /** 我和老婆: they are spoken of together. */
  joined?: true
  /** 我是妹妹 says something of me, and names nobody else. */
  predicate?: true
  /** 他们, 我俩 */
  plural?: true
  /** 早上8点生的我: what stands before is about them. */
  born?: true
}

const ME = /^(?:我|本人|自己|i|me|myself)$/i
const SAME: readonly [RegExp, string][] = [
  [/妈|母亲|娘$|^母$|mother|mum|mom/i, '妈'],
  [/爸|父亲|爹|^父$|老豆|father|dad/i, '爸'],
  [/^(?:女儿|闺女|千金|daughter)$/i, '女儿'],
  [/^(?:儿子|son)$/i, '儿子'],
  [/^(?:老公|丈夫|husband|hubby|先生)$/i, '老公'],
  [/^(?:老婆|妻子?|媳妇儿?|太太|wife)$/i, '老婆'],
  [/^(?:男朋友|男友|boyfriend)$/i, '男友'],
  [/^(?:女朋友|女友|girlfriend)$/i, '女友'],
]
/** 我妈, 妈妈 and 母亲 are one person. */
const keyOf = (word: string) => {
  const own = word.replace(/^[我俺咱阿]家?(?=.)/, '').toLowerCase()
  return (
    SAME.find(([form]) => own.length < 5 && !/[外奶姑姨舅伯婶岳丈公婆干后继]/.test(own) && form.test(own))?.[1] ?? own
  )
}

/** What stands between two words of one mention: whose relative, or what somebody is called. */
const POSSESSIVE =
  /^(?:[们家]{0,2}(?:里|自己)?的?(?:那个|这个)?(?:双胞胎|亲|前|好|干|最[大小好]的?|第[一二三四]个|唯一的?|[两俩]个?|[二三四五几]个)?|['’]s )$/
const CALLED =
  /^(?:的?(?:信息|资料|生日|八字|情况))?\.?(?:'m| am| is)?\s?(?:[,:(]\s?|名?叫做?|就?是|名字叫?|姓名:?|大名|本名|小名|乳名|昵称|俗名|网名|[,\s]{1,2}叫|\s)?\s?$/
const AND = /^\s?(?:和|跟|与|同|及|以及|还有|、|&|and)[^,;。\n说讲]{0,4}$/i
/** 爸爸妈妈 are two. */
const PAIR =
  /^(?:[我俺咱]?(?:爸爸?|父|爷爷|[外阿]公|姥爷|公公|岳父|老公|哥哥?|弟弟?|儿子)(?:妈妈?|母|奶奶|[外阿]婆|阿[嬷嫲]|嫲嫲|姥姥|婆婆|岳母|老婆|姐姐?|妹妹?|女儿)|[我俺咱]?(?:妈妈爸爸|女儿女婿|儿子儿?媳妇?|[哥姐妹弟][哥姐妹弟]?(?:嫂子?|姐夫|妹夫|弟媳妇?)|[我俺咱]?[大二三小]?[伯叔舅][伯叔舅父]?[大二三小]?(?:[大伯]?娘|伯母|婶[婶子]?|舅[妈母]|妗子)|[我俺咱]?[大二三小]?[姑姨][姑姨妈]?[大二三小]?[姑姨][父丈夫]|奶奶爷爷|外婆外公|姥姥姥爷|女儿儿子|(?:哥哥?|弟弟?|姐姐?|妹妹?)(?:哥哥|弟弟|姐姐|妹妹)))$/

const TELLS =
  /^(?:也|就|都|只|才|还|非要?|硬|偏|一直|老是?|总是?|当时|刚才?|后来|[跟和给对][我他她]|自己){0,2}(?:说(?!的是)|讲|话(?=是)|告诉|记得|记着|记不|回忆|提过|提到|以为|觉得|猜|介绍|[打写填记发说]错|[给发写留]的|提供|[让叫要催]我|\s?(?:always |also )?(?:says?|said|thinks?|told|insists?|remembers?|swears?|is (?:very |quite )?sure)|生(?:的)?(?=[我他她你老大二])|的?(?:电话|手机|微信|地址))/
const ASKS =
  /^(?:也|就|还|又|先|再|一直|特别|很|现在|最近){0,2}(?:想|要|来|发|帮|看|需要|打算|准备|不太?|找|问|[跟给和][您你]|給|求|能|可以|该|算|把|有|這邊|这边|would|want|need|have)/
const HELPED = /(?:帮忙?|给|发|替|请|让|叫|找|麻烦|为|教|问|谢谢|告诉|[给帮]忙?看看|tell|help|for|give)\s?$/
const COMPARED = /(?:比|像|随|较|than)\s?$/
/** 外公大她三岁, 我爸大我妈三岁 */
const OLDER = /[大小长差少多]了?$/
const IS =
  /(?:^|[^\u4e00-\u9fff不]|[他她我的生人])(?:就?是|系)(?:[我他她你佢][们的家]{0,2}|一?个|一?位|家里的?|这个|an? |the )?$/

/** 姐，帮我看看; 师弟，两个病人托我问: who is spoken to. */
const CALLED_UPON = /^[,~!\s]\s?(?:帮|我|麻烦|请|能|看|你|您|给|这[是个]|在吗|[两几有]个?|想|急)/

const TITLE = /^(?:先生|女士|小姐|太太|夫人)$/

/** Behind the name of whoever writes: 小明：我89年的; 程女士：您好，我是… */
const WRITES = /^:\s?(?:(?:[您你]|老师)好|在吗|hi|hello)?[,!。~\s]*$/i
const SEVERAL = /(?:^|[^\d\ue000])(?:[两俩]个?|[二三四五六几]个)$/
const PLURAL = /^(?:们(?=[,;。\s都均是俩两的\ue000]|$)|俩|两|倆|夫妻|夫妇)/
/** 我们公司 */
const OF_OURS = /^们(?![,;。\s都均是俩两的\ue000]|$)/

/** The mentions of a line, from its marks and the words around them. `plain` has no dates where they were taken out. */
export function mentionsIn(plain: string, marks: readonly Mark[], isSign: (at: number) => boolean): Mention[] {
  const result: Mention[] = []
  let writer: Mention | undefined
  for (const mark of marks) {
    const last = result[result.length - 1]
    if (mark.kind === 'gender') continue
    const one = mentionOf(mark, plain)
    const gap = last ? plain.slice(last.to, mark.from) : ''
    if (one.kind === 'me' && last && last.kind !== 'me' && result.length === 1 && WRITES.test(gap)) {
      writer = Object.assign(last, { to: mark.to, kind: 'me' as const })
      continue
    }
    if (one.kind === 'me' && writer) Object.assign(one, { key: writer.key, name: writer.name, gender: writer.gender })
    if (last && isMore(last, one, gap)) continue
    if (last && gap.length < 8) {
      const isPair = PAIR.test(last.word + one.word)
      if (mark.kind !== 'name' && POSSESSIVE.test(gap) && !isPair && one.kind !== 'me') {
        // 我老婆, 我妹妹的儿子
        const ofMe = last.kind === 'me'
        Object.assign(one, ofMe ? { of: '我' } : { of: last.key, key: `${last.key}的${one.key}` })
        if (last !== writer) one.from = result.pop()!.from
      } else if (AND.test(gap) || (!gap && (isPair || (last.name && one.name)))) {
        one.joined = true
      }
    }
    result.push(spoken(one, plain, isSign))
  }
  return result
}

function mentionOf({ from, to, kind, gender, text }: Mark, plain: string): Mention {
  const one = { from, to, word: text, way: 'subject' as const, ...(gender && { gender }) }
  if (kind === 'name') return { ...one, kind, key: text, name: text }
  if (kind === 'pronoun' && ME.test(text)) return { ...one, kind: 'me', key: '我' }
  // 程女士
  const name = plain.charAt(from - 1) + text
  if (TITLE.test(text) && hasSurname(name) && !/[\u4e00-\u9fff]/.test(plain.charAt(from - 2)))
    return { ...one, from: from - 1, kind: 'name', key: name, name }
  if (/^(?:他|她|佢|he|him|his|she|her)$/i.test(text)) return { ...one, kind: 'they', key: text }
  // 大女儿, 二女儿: two of them
  const [order = ''] = /^.儿|^儿子|^闺女|^孙|^外|^侄|^女婿/.test(text)
    ? (/(?:^|[^老最两])([大二三四五小])$/.exec(plain.slice(0, from)) ?? []).slice(1)
    : []
  return { ...one, from: from - order.length, word: order + text, kind: 'role', key: order + keyOf(text) }
}

/** Whether a mention only says more of the last one, such as what they are called; then the last one has it. */
function isMore(last: Mention, one: Mention, gap: string): boolean {
  const { to, name, word, gender } = one
  const more = (about: Partial<Mention>) => !!Object.assign(last, { to: Math.max(to, last.to) }, about)
  // 庄先生, 王奶奶
  if (one.from < last.to) {
    last.gender ??= gender
    return more(name ? { kind: 'name', key: name, name } : {})
  }
  if (one.kind === 'name' && name && last.name) {
    // 李娜（Lina）
    return /^\s?\($/.test(gap) && more({})
  }
  if (gap.length > 7) return false
  if (one.kind === 'name' && name && last.kind !== 'name') {
    return CALLED.test(gap) && more({ name })
  }
  // 郑凯（老公）
  const isRole = one.kind === 'role' && last.kind === 'name' && /^\s?\(\s?$/.test(gap)
  return isRole && more({ word, kind: 'role', key: one.key, ...(gender && { gender }) })
}

/** What the words on either side say of a mention. */
function spoken(one: Mention, plain: string, isSign: (at: number) => boolean): Mention {
  let start = one.from
  while (start > 0 && one.from - start < 16 && !isSign(start - 1)) start--
  const [before, behind] = [plain.slice(start, one.from), plain.slice(one.to, one.to + 16)]
  const isRole = one.kind === 'role'
  if ((isRole && SEVERAL.test(before)) || PLURAL.test(behind)) one.plural = true
  const isCompared = COMPARED.test(before) || (OLDER.test(before) && /^(?:me|they)$/.test(one.kind))
  const isCalled = isRole && !before.trim() && CALLED_UPON.test(behind)
  // 刚出生的男宝，求起名，爸爸姓郭
  const givesName = isRole && /^姓.(?![\u4e00-\u9fff])/.test(behind) && !plain.slice(one.to).includes(TAKEN)
  if (isCompared || isCalled || givesName || TELLS.test(behind) || OF_OURS.test(behind)) one.way = 'aside'
  else if ((one.kind === 'me' && HELPED.test(before)) || ASKS.test(behind)) one.way = 'weak'
  if (/生(?:的|了|下)?(?:一?个)?$/.test(before) && /^(?:$|[,;。!\s\n]|的时候)/.test(behind)) one.born = true
  if (isRole && IS.test(before) && !/^[这那以下]/.test(before) && !behind.startsWith(TAKEN)) one.predicate = true
  return one
}
