/**
 * What a text says of the gender of its people: by a plain word, by the word for somebody, or by who else is spoken of.
 * Whoever speaks of their husband or wife may be either, and is asked.
 */
import type { Clause } from './clauses.ts'
import { minuteOf } from './english.ts'
import { cnNum } from './numerals.ts'
import { isBorn, type Person } from './persons.ts'
import { type Mark, sexOfCard } from './who.ts'

type Gender = '男' | '女'
const other = (gender: Gender): Gender => (gender === '男' ? '女' : '男')

/** The gender of each person, as far as it is told. */
export function gendersOf(persons: readonly Person[], plain: string): Map<Person, Gender> {
  // The rules are handed this same map, so that a later one can build on what an earlier one
  // found.
  const found = new Map<Person, Gender>()
  const doubted = new Set<Person>()
  for (const person of persons) {
    const said = saidOf(person, plain)
    if (said.size === 1) found.set(person, Array.from(said)[0]!)
    else if (said.size) doubted.add(person)
  }
  // The order of the rules counts: whoever has a gender keeps it, and whoever was told two is
  // given none by any rule.
  for (const rule of RULES) {
    for (const [person, gender] of rule(persons, plain, found)) {
      if (person && gender && !found.has(person) && !doubted.has(person)) found.set(person, gender)
    }
  }
  // 我姐也找你看过。1950年1月25日，石俊杰，男
  const [born, ...more] = persons.filter(isBorn)
  // Looks for somebody else, neither the speaker nor of a known gender, whose clauses hold a mark
  // that differs from what was found for the one born. Then it is unclear whose gender that is,
  // and the finding is taken back if only one person was born.
  const isOther = persons.some(
    person =>
      person !== born &&
      !person.gender &&
      !person.isMe &&
      person.clauses.some(({ genders }) => genders.some(({ gender }) => gender !== found.get(born!))),
  )
  if (born?.gender && !more.length && isOther) found.delete(born)
  return found
}

/** What is said of somebody themselves; two genders where the words contradict each other. */
function saidOf({ clauses, shared, gender, mixed }: Person, plain: string): Set<Gender> {
  // Two genders put the person among the doubted, which also keeps the rules from guessing.
  if (mixed) return new Set(['男', '女'])
  const words = [...clauses, ...shared]
  // 这个女孩跟我儿子配不配
  const isOfOther = ({ mentions }: Clause, mark: Mark) =>
    mentions.some(({ from, gender: own }) => own && own !== mark.gender && from - mark.to < 3 && from > mark.from)
  // A mark is left out if a mention of the other gender begins less than three characters behind
  // it: with a mark that ends at 4, a mention from 6 on drops it and one from 7 on does not.
  const said = new Set(
    words.flatMap(clause => clause.genders.flatMap(mark => (isOfOther(clause, mark) ? [] : (mark.gender ?? [])))),
  )
  if (gender) said.add(gender)
  // This counts only where no words told a gender, so it can never cause a contradiction.
  const card = words.map(({ from, to }) => sexOfCard(plain.slice(from, to))).find(Boolean)
  if (card && !said.size) said.add(card)
  return said
}

/**
 * A rule may return undefined for either half of a pair; gendersOf passes over those.
 */
type Rule = (
  persons: readonly Person[],
  plain: string,
  found: ReadonlyMap<Person, Gender>,
) => readonly (readonly [Person | undefined, Gender | undefined])[]

const PARTNER = /^(?:老伴儿?|爱人|配偶|另一半)$/

/** 帮我阿姨问的, look at my grandma */
const FOR_THEM = /(?:帮|给|替|为|看下?|看看|\b(?:my|our)(?: [a-z-]+)?)\s?$/i

/** Who is spoken of first, and then called by a name: 帮我阿姨问的，陈淑贞，…; my grandma? Rosalind, …. */
function introduced(persons: readonly Person[], plain: string): Gender | undefined {
  const [first, second, ...more] = persons
  // The first person must have a gender and no birth, the second a name and a birth but no word
  // for who they are. Another birth further on makes it unclear who is meant.
  if (!first?.gender || !second?.name || second.word || more.some(isBorn) || isBorn(first) || !isBorn(second))
    return undefined
  const [mention, ...others] = first.clauses.flatMap(({ mentions }) => mentions)
  const isMeant = mention && !others.length && !first.name && mention.kind === 'role' && mention.way !== 'aside'
  return isMeant && FOR_THEM.test(plain.slice(0, mention.from)) ? first.gender : undefined
}

const RULES: readonly Rule[] = [
  (persons, plain) => [[persons[1], introduced(persons, plain)]],
  // 两个儿子一个女儿，分别是…
  (persons, plain) => {
    // Genders are dealt out in the order of the text, and only if there are as many as nameless
    // people.
    const [each, nameless] = [countedIn(plain), persons.filter(({ anonymous }) => anonymous)]
    return each.length === nameless.length ? nameless.map((person, i) => [person, each[i]]) : []
  },
  pairIn,
  // 两个女儿，大的…，小的…
  (persons, plain) => {
    // These words take in the speaker as well. With others, such as 两个女儿, the speaker is left out.
    const isWhole =
      /(?:[姐姊]妹|兄弟|弟兄|闺蜜)[俩仨两三四五六]|都是?[男女]|[三四五六]个女的|[三四五六]个男的|\bboth\b/.test(plain)
    const gender = genderOfAll(plain)
    return persons.length > 1 ? persons.map(person => [person.isMe && !isWhole ? undefined : person, gender]) : []
  },
  // 潘金宝，男，…，老伴儿王秀莲
  (persons, _plain, found) => {
    // The partner belongs to the speaker or, if there is none, to the person named just before.
    // Whichever of the two has a gender gives the other one the opposite.
    const partner = persons.find(({ word }) => PARTNER.test(word))
    const one = partner && (persons.find(({ isMe }) => isMe) ?? persons[persons.indexOf(partner) - 1])
    if (!partner || !one) return []
    const [a, b] = [found.get(partner), found.get(one)]
    return [
      [partner, b && other(b)],
      [one, a && other(a)],
    ]
  },
  persons => [
    [persons.find(({ word, name }) => (word || name) === '老板' && persons.some(one => one.word === '老板娘')), '男'],
  ],
  // 父亲姓陆，母亲姓程，男孩，2025年: said of the one who was born
  persons => {
    // Needs exactly one birth, and exactly one mark among the others that differs from their own
    // gender: 男孩 in the clause of the mother goes to the child. With two such marks nothing is
    // given.
    const [born, ...more] = persons.filter(isBorn)
    const said = persons.flatMap(person =>
      isBorn(person)
        ? []
        : person.clauses.flatMap(({ genders }) =>
            genders.flatMap(mark => (mark.gender === person.gender ? [] : (mark.gender ?? []))),
          ),
    )
    return more.length || said.length !== 1 ? [] : [[born, said[0]]]
  },
]

/** 两个儿子一个女儿 are 男, 男, 女, and so are two boys and a girl. */
function countedIn(plain: string): Gender[] {
  const all =
    plain.match(
      /[一两俩二三四五]个?(?:儿子|男[孩娃宝]|女儿|闺女|女[孩娃宝])|\b(?:an?|one|two|three|four) (?:boy|son|girl(?! ?friend)|daughter)/gi,
    ) ?? []
  return all.flatMap(words => {
    // 俩 is turned into 二 before it is read. English number words go to minuteOf, and what neither
    // can read counts as one.
    const count = cnNum(words.charAt(0).replace('俩', '二'))
    return Array<Gender>(count || minuteOf(words.split(' ')[0]!) || 1).fill(
      /女|girl|daughter/i.test(words) ? '女' : '男',
    )
  })
}

const MANY_WOMEN = '女(?!婿|友|朋|方)|闺女|闺蜜|小?姑娘|小?公主|千金|丫头|[姐姊]妹|外?孙女|侄女|外甥女'
const MANY_MEN = '男(?!友|朋|方)|儿子|小子|小伙|兄弟|弟兄|哥(?=[俩仨])|哥们|外甥(?!女)|侄子|外?孙(?![女辈])'
const SEVERAL = '(?:双胞胎|(?:^|[^前后其])(?:[两俩仨二三四五六]个?)|都是?|全是?)'
/**
 * A word for women or men is not enough; it needs a number or the like before it, or 俩, 们 or a
 * number behind it.
 */
const GROUPS: readonly [RegExp, Gender][] = (
  [
    [MANY_WOMEN, 'girls|sisters|daughters|women|ladies|she\\b', '女'],
    [MANY_MEN, 'boys|brothers|sons|men|guys|he\\b', '男'],
  ] as const
).map(([words, english, gender]) => [
  new RegExp(
    `${SEVERAL}(?:${words})|(?:${words})(?:[俩仨们两三四五六])|\\b(?:two|three|four|both|all|our|my|twin|triplet)\\s(?:[a-z]+\\s)?(?:${english})`,
    'i',
  ),
  gender,
])

/** 两个女儿, 都是男生, 姐妹俩, our girls */
function genderOfAll(plain: string): Gender | undefined {
  // A text that counts both sons and daughters, or that fits both groups, has no gender for all.
  if (new Set(countedIn(plain)).size > 1) return undefined
  const [group, ...others] = GROUPS.filter(([form]) => form.test(plain))
  return others.length ? undefined : group?.[1]
}

/** Two people by one word, the elder first. */
const PAIRS: readonly [RegExp, Gender, Gender][] = [
  [/父子|爷俩/, '男', '男'],
  [/母女|婆媳|娘俩/, '女', '女'],
  [/父女/, '男', '女'],
  [/母子|姐弟/, '女', '男'],
  [/兄妹/, '男', '女'],
]

/** 父子，老陶1963年，小陶1995年 */
function pairIn(persons: readonly Person[], plain: string): [Person, Gender][] {
  const pair = PAIRS.find(([form]) => form.test(plain))
  const yearOf = ({ clauses }: Person) => clauses.flatMap(({ dates }) => dates)[0]?.y ?? 0
  // People without a year drop out, and exactly two must be left. The earlier year is the elder:
  // for 母子 with 1963 and 1995, the one of 1963 is 女 and the other 男. Sorting works on the filtered
  // copy, so the order of persons stays.
  const [elder, younger, ...more] = persons.filter(yearOf).sort((a, b) => yearOf(a) - yearOf(b))
  if (!pair || !elder || !younger || more.length) return []
  return [
    [elder, pair[1]],
    [younger, pair[2]],
  ]
}
