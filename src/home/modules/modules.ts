/**
 * The modules: everything that home, tabs, links and the floating button lead to. The layout of the service orders
 * and hides them, takes them down, and adds tiles of its own; it is read anew at every call.
 */
import { tapAction, whenLoaded } from '../../base/actions.ts'
import { guard } from '../../base/guard.ts'
import { asRecord } from '../../base/storage.ts'
import { QC } from '../../cloud/client.ts'
import { qwInBucket } from '../../cloud/identity.ts'
import { qwTerm } from '../../i18n/brand.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import type { IconName } from '../../shell/icons.ts'
import { qwOpenExt } from '../../shell/links.ts'
import { notAvailable } from '../../shell/off_toast.ts'
import { appToast } from '../../shell/toast.ts'
import { access } from '../ports.ts'
import { type ExtraTile, extraTiles, type LayoutEntry, layoutEntries, mergeLayout, qwLinkMod } from './layout_rules.ts'
import { qwFamousCount, qwLibCounts } from './library_counts.ts'

export interface ModuleDef {
  readonly kind: 'live' | 'main' | 'sub' | 'link' | 'card'
  readonly title: string
  /** Under the title of a tile. */
  readonly featSub?: string
  /** Over the module's button on a web page. */
  readonly sub?: string
  readonly icon?: IconName
  /** Needs a signed-in user; with `demo` it opens for guests all the same. */
  readonly login?: boolean
  readonly demo?: boolean
  /** A tile that the service has added. */
  readonly extra?: ExtraTile
  go(): unknown
}

/**
 * Runs the tap action that opens a part of the app. That registration is all that a part needs to be reached from here;
 * one that nobody has registered once the whole app is loaded needs a service, and there is none.
 */
function opens(action: string): () => unknown {
  const open = () => {
    const run = tapAction(action)
    return run ? run(document.body, new Event('module')) : notAvailable()
  }
  return () => (tapAction(action) ? open() : whenLoaded(open))
}

export const QW_MODULES: Map<string, ModuleDef> = new Map<string, ModuleDef>([
  ['live', { kind: 'live', title: '即时局', go: () => !qwModOff('huangli') && QW_MODULES.get('huangli')?.go() }],
  [
    'paipan',
    {
      kind: 'main',
      get title() {
        return qwTerm('tPaipanGo')
      },
      featSub: '运限动态盘 · 真太阳时',
      icon: 'paipan',
      go: opens('openPaiPan'),
    },
  ],
  [
    'quiz',
    {
      kind: 'main',
      title: '开始青梧',
      featSub: '500 题',
      sub: '题库 500 问 · 每次随机 20 题，约 3 分钟，遇见更完整的自己。',
      icon: 'eye',
      go: opens('startQuiz'),
    },
  ],
  [
    'knowledge',
    {
      kind: 'sub',
      title: '五行启蒙',
      featSub: '五行 · 河图洛书 · 易经 · 八字根基',
      icon: 'sprout',
      go: opens('openKnowledge'),
    },
  ],
  [
    'library',
    {
      kind: 'sub',
      title: '经典文献库',
      featSub: '{books} 部典籍 · {quotes} 条名句',
      icon: 'book',
      go: opens('openLibrary'),
    },
  ],
  [
    'huangli',
    { kind: 'sub', title: '今日黄历', featSub: '宜忌 · 神煞百科', icon: 'calendar', go: opens('openHuangLi') },
  ],
  ['records', { kind: 'sub', title: '排盘记录', icon: 'records', login: true, go: opens('openRecords') }],
  [
    'famous',
    { kind: 'sub', title: '名人库', featSub: '{famous} 位 · 只读参考盘', icon: 'star', go: opens('openFamous') },
  ],
  ['hepan', { kind: 'sub', title: '时间局合盘', featSub: '2–3 人 · 合会刑冲', icon: 'hepan', go: opens('openHePan') }],
  [
    'duibi',
    { kind: 'sub', title: '时间局对比', featSub: '2–5 人 · 四柱大运同屏', icon: 'duibi', go: opens('openDuiBi') },
  ],
  [
    'ai',
    {
      kind: 'sub',
      title: 'AI 小助理',
      featSub: '问五行 · 问这张盘',
      icon: 'ai',
      login: true,
      demo: true,
      go: opens('qwAiOpen'),
    },
  ],
  ['daily', { kind: 'link', title: '今日一签', featSub: '日签 · 甲子印谱 · 海报', go: opens('dailyCard') }],
  ['read', { kind: 'card', title: '今日一读', icon: 'book', go: opens('openReading') }],
  ['word', { kind: 'card', title: '今日一词', icon: 'sprout', go: opens('openWord') }],
])

/** The layout of an app that no service has told another one. */
const QW_HOME_DEFAULT: readonly LayoutEntry[] = [
  'live',
  'paipan',
  '-quiz',
  'knowledge',
  'library',
  'huangli',
  'records',
  '-famous',
  'daily',
  'read',
  'word',
  '-hepan',
  'duibi',
  '-ai',
].map(mark => ({ id: mark.replace('-', ''), on: !mark.startsWith('-') }))

/** Modules that `off` takes down. */
const QW_MOD_TAKEDOWN: readonly string[] = [
  'knowledge',
  'library',
  'huangli',
  'famous',
  'quiz',
  'daily',
  'read',
  'word',
  'live',
]
/** Modules that are taken down when they are not on. */
const QW_MOD_OFF_HARD: readonly string[] = ['hepan', 'duibi']

let registeredFor: unknown
let registered: readonly string[] = []

/** Makes the extra tiles of a layout modules, in place of those of the layout before. */
function register(layout: unknown): readonly string[] {
  if (layout === registeredFor) return registered
  const tiles = extraTiles(asRecord(layout).entries)
  for (const id of registered) QW_MODULES.delete(id)
  for (const tile of tiles) {
    const { id, title, sub, icon } = tile
    QW_MODULES.set(id, { kind: 'sub', title, featSub: sub, icon, extra: tile, go: () => openExtra(tile) })
  }
  registeredFor = layout
  registered = tiles.map(({ id }) => id)
  return registered
}

const openExpert = opens('qwExpertTile')

function openExtra({ act, url, title, titleEn }: ExtraTile): void {
  if (act === 'url') qwOpenExt(url)
  else if (act === 'expert') openExpert()
  else appToast(qnT(`「${title}」即将上线，敬请期待`, `"${titleEn || title}" is coming soon. Stay tuned.`), 2400)
}

/** What the layout on screen says about all modules, in their order. */
export function qwLayoutMods(): LayoutEntry[] {
  const layout = guard('layout', () => QC.layout(), null)
  const extra = guard('extra tiles', () => register(layout), [])
  return mergeLayout(layoutEntries(layout?.modules), QW_HOME_DEFAULT, extra, id => QW_MODULES.has(id))
}

export function qwModCfg(id: string): LayoutEntry {
  return qwLayoutMods().find(entry => entry.id === id) ?? { id, on: true }
}

/** What decides on taking a module down: the published layout, also while a draft is on screen. */
function qwModOffCfg(id: string): LayoutEntry {
  return layoutEntries(QC.layoutLive()?.modules).find(entry => entry.id === id) ?? qwModCfg(id)
}

/** Whether a module is taken down. */
export function qwModOff(id: string): boolean {
  const off = () => {
    if (QW_MOD_TAKEDOWN.includes(id)) return qwModOffCfg(id).off === true
    return QW_MOD_OFF_HARD.includes(id) && qwModOffCfg(id).on === false
  }
  return guard('module off', off, false)
}

/** Whether a module must wait for a sign-in. Without a cloud service nobody can sign in, and nothing waits for it. */
export function qwModNeedLogin(id: string): boolean {
  return QW_MODULES.get(id)?.login === true && guard('sign-in', () => QC.base !== '' && !QC.loggedIn(), true)
}

/** Whether an entry of the layout is shown on home. */
export function qwModVisible(entry: LayoutEntry): boolean {
  const { id, on, pct } = entry
  if (on === false || qwModOff(id)) return false
  const url = QW_MODULES.get(id)?.extra?.url
  if (url && qwLinkOff(url)) return false
  if (id === 'ai' && !access.qwAiEntryOn()) return false
  return qwInBucket(`mod:${id}`, pct)
}

/** Whether a link leads to a module that is taken down. */
export function qwLinkOff(link: unknown): boolean {
  const id = qwLinkMod(link)
  return id === 'ai' ? !access.qwAiPublic() : id !== '' && qwModOff(id)
}

/** Puts the present numbers into the placeholders of a title or subtitle. */
export function qwTierFill(text: string | null | undefined): string {
  if (!text?.includes('{')) return text ?? ''
  const { books, quotes } = qwLibCounts()
  return text
    .replace(/\{famous\}/g, String(qwFamousCount()))
    .replace(/\{books\}/g, String(books))
    .replace(/\{quotes\}/g, String(quotes))
}

/** The title of a module on home: the layout's, else its own. */
export function moduleTitle(entry: LayoutEntry, english = qnEn()): string {
  const module = QW_MODULES.get(entry.id)
  if (module?.extra) return (english && module.extra.titleEn) || entry.title || module.title
  return qwTierFill(entry.title || module?.title)
}
