/** How stems and branches meet: ten kinds of relation with their groups, explained. */
import { QN_WX } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'
import { inkOf } from '../words.ts'
import texts from './relations.txt?raw'

export type Relation =
  'tiangan' | 'tianganchong' | 'liuhe' | 'sanhe' | 'sanhui' | 'liuchong' | 'liuhai' | 'sanxing' | 'lianpo' | 'anhe'

export interface RelationGroup {
  /** Its stems or branches, in the order in which they are joined. */
  readonly members: string
  /** What they become, or what this form of the relation is called; empty for what only opposes. */
  readonly becomes: string
  /** The same in the language of the page. */
  readonly becomesText: string
  readonly note: string
}

interface RelationKind {
  readonly name: string
  readonly intro: string
  readonly groups: RelationGroup[]
}

export const GZ_REL = new Map<Relation, RelationKind>()

for (const line of texts.trim().split('\n')) {
  const [first = '', second = '', third = '', ...english] = line.split(' | ')
  if (line.startsWith('# ')) {
    GZ_REL.set(first.slice(2) as Relation, { name: second, intro: qnT(third, english[0]!), groups: [] })
    continue
  }
  const [becomesText, note] = qnT([second, third], english) as [string, string]
  Array.from(GZ_REL.values()).pop()!.groups.push({ members: first, becomes: second, becomesText, note })
}

/** The groups of a kind that a stem or branch takes part in. */
export function gzMembers(kind: Relation, char: string): RelationGroup[] {
  return GZ_REL.get(kind)?.groups.filter(({ members }) => members.includes(char)) ?? []
}

/** What joins has the colour of the element that it becomes; what only opposes is drawn in ink. */
export function gzGroupColor({ becomes }: RelationGroup): string {
  return inkOf(QN_WX.find(wx => becomes.includes(wx)) ?? '')
}

/** Stems that combine with the main stem hidden in their own branch. */
export const RIZHU = qnT(
  '日干与自己坐下地支的本气相合，也是暗合，共有四柱：戊子、辛巳、壬午、丁亥。好比心里有一份自己才知道的牵挂。',
  'A day stem that combines with the main stem of the branch below it is a hidden combination too. There are four such pillars: 戊子, 辛巳, 壬午 and 丁亥. It is like an attachment that only the heart itself knows of.',
)

export const CLASSICAL =
  '《三命通会·论支元六合》引《广录》：「寅午往来有甲己土气，子巳往来有戊癸火气，巳酉往来有丙辛水气，卯申往来有乙庚金气，亥午往来有丁壬木气，皆在禄上。」说的就是通禄合。书中又讲合禄、合马、合贵：「甲生人以寅为禄，不见寅而见亥，谓之合禄；寅生人以申为马，不见申而见巳，谓之合马；甲戊庚人以丑未为贵，不见丑未而见子午，谓之合贵。」要的那一支不在，却见到与它相合的一支。'
