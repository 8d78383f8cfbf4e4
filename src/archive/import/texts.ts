/** How texts from outside are made comparable: width, script, blanks. */

/** A text-to-text function that brings both Chinese scripts together, character by character. */
export type Fold = (text: string) => string

/** Traditional characters, each followed by its simplified one: those that headers, dates and places are written with. */
const PAIRS =
  '別别曆历歷历農农陰阴陽阳舊旧時时間间閏闰點点貫贯區区縣县關关係系標标記记備备註注筆笔說说號号稱称暱昵創创屬属歲岁臘腊鐘钟錶表週周無无' +
  '實实選选擇择樣样範范長长東东廣广豐丰蘇苏遼辽寧宁龍龙雲云貴贵臺台灣湾門门黃黄濟济慶庆漢汉陝陕島岛嶺岭華华滬沪鄭郑齊齐爾尔烏乌魯鲁莊庄' +
  '瀋沈陸陆寶宝興兴撫抚錦锦營营鐵铁連连紹绍溫温麗丽揚扬鎮镇荊荆隨随張张劉刘陳陈楊杨趙赵吳吴孫孙馬马羅罗謝谢許许韓韩馮冯鄧邓蕭萧葉叶' +
  '盧卢蔣蒋賈贾閻阎餘余鍾钟譚谭鄒邹顧顾萬万錢钱湯汤喬乔賀贺賴赖龔龚類类組组戶户詳详況况確确認认碼码後后夥伙們们數数據据資资訊讯鄉乡國国' +
  '與与倫伦約约於于'

const SIMPLE = new Map(PAIRS.match(/../g)!.map((pair): [string, string] => [pair.charAt(0), pair.charAt(1)]))
const TRADITIONAL = new RegExp(`[${Array.from(SIMPLE.keys()).join('')}]`, 'g')

/** Missing values are empty, all others are read as texts. */
export function textOf(value: unknown): string {
  return value == null ? '' : String(value)
}

export function t2s(text: unknown): string {
  return textOf(text).replace(TRADITIONAL, char => SIMPLE.get(char)!)
}

/** Full-width letters, digits, signs and blanks as ASCII, and the narrow blank that phones put before PM; lengths stay. */
export function halfWidth(text: string): string {
  return text.replace(/[\uff01-\uff5e\u3000\u00a0\u2000-\u200a\u202f]/g, char =>
    char < '\uff00' ? ' ' : String.fromCharCode(char.charCodeAt(0) - 0xfee0),
  )
}

const TICKED = /[☑☒✅■]|[(（[] ?[√✓✔xX] ?[)）\]]/g
const UNTICKED = /[□☐]|[(（[] {1,3}[)）\]]/g
/** What forms let people choose from; a list of things to do in somebody's notes stays as it is. */
const OPTION = '(?:男[性生士]?|女[性生士]?|female|male|[农農阴陰旧舊公阳陽新国國][历曆])'
const BOX_BEHIND = new RegExp(`^[^☑□]*${OPTION} ?[☑□]`, 'i')
const [OPEN_AHEAD, TICKED_AHEAD] = [new RegExp(`${OPTION} ?□`, 'gi'), new RegExp(`(${OPTION}) ?☑`, 'gi')]
const [OPEN_BEHIND, TICKED_BEHIND] = [new RegExp(`□ ?${OPTION}`, 'gi'), new RegExp(`☑ ?(${OPTION})`, 'gi')]
/** 男√ 女, 男/√女 */
const ONE_TICKED = /([男女]) ?[√✓✔☑✅](?: ?[/、] ?| )[男女](?!\p{L})|[男女](?: ?[/、] ?| )[√✓✔☑✅] ?([男女])(?!\p{L})/gu

/** A printed form as it was meant: of 男☑ 女□ only 男 is left. */
export function chosen(text: string): string {
  if (!/[□☐√✓✔☑☒✅■]|[[(（][ xX][)）\]]/.test(text)) return text
  const lines = text.split('\n').map(line => {
    const form = line.replace(TICKED, '☑').replace(UNTICKED, '□')
    if (!form.includes('☑') || !form.includes('□')) return line.replace(ONE_TICKED, '$1$2')
    const [open, taken] = BOX_BEHIND.test(form) ? [OPEN_AHEAD, TICKED_AHEAD] : [OPEN_BEHIND, TICKED_BEHIND]
    const meant = form.replace(open, '').replace(taken, '$1')
    return meant === form ? line : meant
  })
  return lines.join('\n')
}

/** The fold of an import: the own table, then the app's larger one where there is one. */
export function foldOf(deps: { t2s?: Fold } | undefined): Fold {
  const more = deps?.t2s
  return text => {
    // nothing to fold: most cells of a table are empty or numbers
    if (!/[^\x20-\x7e]/.test(text)) return text
    const folded = t2s(text)
    return more ? attempt(() => more(folded), folded) : folded
  }
}

/** The words for both calendars. */
export const LUNAR = /[农阴旧老古夏]历|lunar|chinese calendar/i
export const SOLAR = /[公阳新西国]历|西元|公元|solar|gregorian/i

/** What a service of the app answers; `otherwise` when it fails. */
export function attempt<T>(ask: () => T, otherwise: T): T {
  try {
    return ask()
  } catch {
    return otherwise
  }
}

/** A cell without the marks by which sheets keep a text from being read as a formula. */
export function cleanCell(value: unknown): string {
  let text = textOf(value).trim()
  if (/^'[=+\-@\t\r]/.test(text)) text = text.slice(1)
  while (/^[=+\-@\t\r]/.test(text)) text = text.slice(1).trim()
  return text
}

/** So many answers are kept. */
const KEPT = 400

/** A reading that answers from memory: one text is looked at by several steps, each of which needs the same of it. */
export function remembered<T, More>(read: (text: string, more?: More) => T) {
  const known = new Map<string, T>()
  return (text: string, about = '', more?: More): T => {
    const key = `${about}|${text}`
    let answer = known.get(key)
    if (answer === undefined) {
      if (known.size > KEPT) known.clear()
      answer = read(text, more)
      known.set(key, answer)
    }
    return answer
  }
}
