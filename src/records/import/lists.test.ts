/** Long texts keep everybody: the trained reader has learned from short ones, and is given them in passages. */
import { expect, test } from 'vitest'
import { analyze } from '../../archive/import/analyze.ts'
import { importDeps, loadPlaceTables, loadReader } from './services.ts'

// The tests call analyze directly, without the preview that otherwise loads these, so tables and
// reader have to be there before the first test runs.
await Promise.all([loadPlaceTables(), loadReader()])

const NAMES = '陈芳明 李桂平 王伟强 张霞 刘军磊 赵敏艳 黄刚超 周勇 吴洋涛 徐秀强 孙丽 马娟明'.split(' ')
/**
 * All values follow from the index, so a mix-up between neighbours shows. Index 5 is 赵敏艳, 女,
 * 1970-6-8, hour 12. Days are only 1, 8, 15 or 22, which exist in every month, solar or lunar.
 */
const PEOPLE = NAMES.map((name, i) => ({
  name,
  sex: i % 3 ? '女' : '男',
  day: [1950 + i * 4, (i % 12) + 1, ((i * 7) % 28) + 1] as const,
  hour: i + 7,
}))
type Person = (typeof PEOPLE)[number]
const inHan = ({ day: [y, m, d] }: Person) => `${y}年${m}月${d}日`

test.each<
  [name: string, write: (person: Person, i: number) => string, between: string, above?: string, below?: string]
>([
  ['a list', one => `${one.name} ${one.sex} ${inHan(one)} ${one.hour}:30`, '\n'],
  ['with numbers', (one, i) => `${i + 1}. ${one.name}，${one.sex}，${inHan(one)}，${one.hour}点`, '\n'],
  ['names above the days', one => `${one.name} ${one.sex}\n${inHan(one)}${one.hour}点半`, '\n'],
  ['in one line', one => `${one.name}${one.sex}${inHan(one)}${one.hour}点`, '，'],
  ['in sentences', one => `${one.name}的生日是${inHan(one)}${one.hour}点，${one.sex}。`, ''],
  [
    'a chat',
    (one, i) => `大刘 2024/3/${i + 1} 10:1${i % 10}\n${one.name}，${one.sex}，${inHan(one)}${one.hour}点`,
    '\n',
  ],
  ['all lunar', one => `${one.name} ${one.sex} ${inHan(one)} ${one.hour}:30`, '\n', '这些是同学的生日，都是农历的：\n'],
  ['all lunar, said behind', one => `${one.name} ${one.sex} ${inHan(one)} ${one.hour}:30`, '\n', '', '\n以上都是农历'],
])('nobody is lost: %s', (_, write, between, above = '', below = '') => {
  const { rows } = analyze(above + PEOPLE.map(write).join(between) + below, importDeps())
  // A sentence above or below the list is what makes it lunar, so either one being given changes
  // the expected calendar for everybody.
  const cal = above || below ? 'lunar' : 'solar'
  // Minutes are left out because the forms differ in them: some write 30 or 半, others only the
  // hour. Comparing the whole array also catches people who are doubled or out of order.
  const told = rows.map(({ rec }) => [rec?.name, rec?.gender, rec?.cal, rec?.y, rec?.m, rec?.d, rec?.h].join(' '))
  expect(told).toEqual(PEOPLE.map(one => [one.name, one.sex === '男' ? 1 : 0, cal, ...one.day, one.hour].join(' ')))
})

/** 林一，男，1988-11-23 14:20，杭州 as 1988-11-23 14:20，林一，男，杭州 */
const dayFirst = (person: string) => person.replace(/(.*)，(.*)，(.*)/, '$2，$1，$3')

test.each<[where: string, write: (person: string, tag: string) => string]>([
  ['behind them', (person, tag) => `${person}，${tag}`],
  ['before them', (person, tag) => `${tag}，${person}`],
  ['between blanks', (person, tag) => `${person} ${tag}`.replace(/，/g, ' ')],
  ['behind the day', (person, tag) => `${dayFirst(person)}，${tag}`],
  ['in brackets behind the place', (person, tag) => `${person}（${tag}）`],
  ['in square brackets before them', (person, tag) => `【${tag}】${person}`],
  ['in brackets with their sex', (person, tag) => person.replace(/，(.)，/, `（${tag}，$1），`)],
  ['as a label', (person, tag) => `${tag}：${dayFirst(person)}`],
])('everybody has the tag and the place of their own line: %s', (_, write) => {
  // 其他 plays two parts: the third line has it as a tag, while the second has no tag and ends in
  // 其他：无, where it is a label with nothing to tell. That line must come out with an empty rel.
  const tags = ['同事', '', '其他', '客户', '朋友']
  const places = ['杭州', '武汉', '重庆', '太原', '西安']
  const lines = tags.map((tag, i) => {
    const { name, sex, day } = PEOPLE[i]!
    const person = `${name}，${sex}，${day.join('-')} 8:30，${places[i]}`
    return tag ? write(person, tag) : `${person}，其他：无`
  })
  const deps = importDeps()
  // 客户 is added to the relations for this call only, through a copy of the dependencies with its
  // own relList.
  const relList = () => [...deps.relList!(), { v: '客户', en: 'Client' }]
  const { rows } = analyze(lines.join('\n'), { ...deps, relList })
  expect(rows.map(({ rec }) => [rec!.name, rec!.gender, rec!.rel, rec!.place!.split('|')[0]])).toEqual(
    tags.map((tag, i) => [PEOPLE[i]!.name, PEOPLE[i]!.sex === '男' ? 1 : 0, tag, places[i]]),
  )
})

test('relations behind a label move nobody to another place', () => {
  const places = ['杭州', '武汉', '重庆', '太原', '西安']
  // The relation stands right behind the place and alternates between 家人 and 朋友, so a place taken
  // from a neighbouring line would break the order compared below.
  const lines = places.map((place, i) => {
    const { name, sex, day } = PEOPLE[i]!
    return `${day.join('-')} 8:30，${name}，${sex}，${place}，关系：${i % 2 ? '朋友' : '家人'}`
  })
  const { rows } = analyze(lines.join('\n'), importDeps())
  expect(rows.map(({ rec }) => rec!.place!.split('|')[0])).toEqual(places)
})

test.each(['这些是同学的生日，都是农历的：\n%', '%\n上面的生日都是农历，谢谢'])(
  'a calendar is said once for a list of any length: %s',
  form => {
    // Twelve people ten times over make 120 lines. The repeated people have to stay separate rows,
    // and each must be lunar, however far it is from the sentence that says so.
    const lines = Array.from({ length: 10 }, () =>
      PEOPLE.map(one => `${one.name} ${one.sex} ${inHan(one)} 8:30`),
    ).flat()
    const { rows } = analyze(form.replace('%', lines.join('\n')), importDeps())
    expect(rows.filter(({ rec }) => rec?.cal === 'lunar')).toHaveLength(lines.length)
  },
)

test('people in one line take about as long as the same people in lines of their own', () => {
  const people = Array.from(
    { length: 200 },
    (_, i) => `Person${i} Hill, male, born 1990-5-6 at 8:15 am, Works Hard And Likes Old Music`,
  )
  // The row count is checked within the measured time, so a reading that is quick because it loses
  // people fails.
  const took = (text: string) => {
    const start = performance.now()
    expect(analyze(text, importDeps()).rows).toHaveLength(people.length)
    return performance.now() - start
  }
  const apart = took(people.join('\n'))
  // The bound is loose on purpose: if separate lines take 50 ms, one line may take up to 2000 ms.
  // The fixed second keeps small timings from failing by chance, while work that grows steeply
  // with the length of a line still exceeds it.
  expect(took(people.join('，'))).toBeLessThan(apart * 20 + 1000)
})
