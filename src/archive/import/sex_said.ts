/** Of which sex somebody is, where a text says it of them by name: Robin is the girl, 乐乐是弟弟. */

type Gender = '男' | '女'

const IS =
  "(?:['’]s|\\s(?:is|was)|就?是)\\s?(?:(the)\\s|(?:an?|our|my)\\s|我?们?家?的?|一?个)?(?:(?:only|little|big|older|younger|elder)\\s){0,2}"
const WOMAN = 'girl|daughter|sister|女孩|女生|女宝|女儿|闺女|女的|姐姐?|妹妹?'
const MAN = 'boy|son|brother|男孩|男生|男宝|儿子|男的|哥哥?|弟弟?'
const SEX = `(?:(${WOMAN})|(${MAN}))(?![a-z]|的|[夫媳])`

/** The sex of those of whom it is said. Of two, where one is the girl, the other one is none. */
export function sexesSaid(text: string, names: readonly string[]): (Gender | undefined)[] {
  const said = names.map(name => {
    const at = name ? text.indexOf(name) : -1
    if (at < 0) return undefined
    const [, the, woman, man] =
      new RegExp(`${name.replace(/[^\p{L}\p{N}\s]/gu, '.')}${IS}${SEX}`, 'iu').exec(text.slice(at)) ?? []
    return woman || man
      ? { gender: (woman ? '女' : '男') as Gender, isOnly: !!the && /boy|girl/i.test(woman ?? man ?? '') }
      : undefined
  })
  return said.map((one, i) => {
    const other = names.length === 2 ? said[1 - i] : undefined
    return one?.gender ?? (other?.isOnly ? (other.gender === '女' ? '男' : '女') : undefined)
  })
}
