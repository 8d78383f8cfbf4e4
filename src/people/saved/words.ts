/** What is said of saved matches (`hp`) and comparisons (`db`). */
import type { ComboKind, ComboRecord } from '../../archive/ports.ts'
import type { Markup } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'

type Words = readonly [zh: string, en: string]

interface Texts {
  /** A name for one of so many people. */
  title(people: number): Words
  none: Words
  /** What is offered where none are saved, and the action behind it. */
  next: Words
  tap: string
  rename: Words
  hint: Words
  remove: Words
  removeMany(n: number): Words
  /** What a deletion takes, with and without a copy in the cloud. */
  onlyCloud: Words
  only: Words
  /** Below the list: kept in the cloud, not kept there yet, or only on this device. */
  foot: readonly [Words, Words, Words]
  /** On this device although charts are kept in the cloud. */
  local: Words
  localHint: Words
  /** For files. */
  file: string
  word: string
  type: string
}

const foot = (word: string, many: string): Texts['foot'] => {
  const stays = `各人的排盘记录不受影响。`
  const staysEn = 'each person’s chart record stays.'
  return [
    [
      `${word}记录已随云同步备份，换设备登录即可恢复；删除后无法恢复（不进「最近删除」，云端备份一起删除），${stays}`,
      `${many} are backed up with Cloud Sync and come back when you sign in on another device. Deleting one can’t be undone (it skips Recently deleted; the cloud copy is deleted too); ${staysEn}`,
    ],
    [
      `${word}记录暂只存本机（暂未云端备份）；删除后无法恢复（不进「最近删除」），${stays}`,
      `${many} are kept on this device only for now (not backed up yet). Deleting one can’t be undone (it skips Recently deleted); ${staysEn}`,
    ],
    [
      `${word}记录只存本机（未开云端备份）；删除后无法恢复（不进「最近删除」），${stays}`,
      `${many} are kept on this device only (cloud backup off). Deleting one can’t be undone (it skips Recently deleted); ${staysEn}`,
    ],
  ]
}

export const GROUP_TEXTS: Readonly<Record<ComboKind, Texts>> = {
  hp: {
    title: people => [`${people} 人合盘`, `Match · ${people}`],
    none: ['还没有合盘记录。每次合盘会自动存在这里。', 'No saved matches yet. Each one is saved here automatically.'],
    next: ['选人合盘', 'Match people'],
    tap: 'openHePan',
    rename: ['合盘记录改名', 'Rename comparison'],
    hint: ['给这次合盘起个名字', 'Name this comparison'],
    remove: ['删除这条合盘记录？', 'Delete this comparison?'],
    removeMany: n => [`删除 ${n} 条合盘记录`, `Delete ${n} ${n > 1 ? 'matches' : 'match'}`],
    onlyCloud: [
      '只删合盘记录（云端备份一起删除），各人的排盘记录不受影响。',
      'Only the comparison is deleted (the cloud copy is deleted too); each person’s chart record stays.',
    ],
    only: [
      '只删合盘记录，各人的排盘记录不受影响。',
      'Only the comparison is deleted; each person’s chart record stays.',
    ],
    foot: foot('合盘', 'Matches'),
    local: ['只存本机（合盘记录暂未云端备份）', 'On this device only (matches are not backed up yet)'],
    localHint: [
      '合盘记录暂未云端备份 · 排盘记录云端备份照常',
      'Matches are not backed up yet · your charts are, as always',
    ],
    file: 'qingwu-match',
    word: '合盘',
    type: 'qingwu_hepan',
  },
  db: {
    title: people => [`${people} 人对比`, `Board · ${people}`],
    none: [
      '还没有对比记录。排盘记录右滑「加入对比」，或在对比盘里加人，都会自动存在这里。',
      'No saved boards yet. Swipe a record right → Compare, or add people on the board; it is saved here automatically.',
    ],
    next: ['打开对比盘', 'Open the board'],
    tap: 'openDuiBi',
    rename: ['对比记录改名', 'Rename board'],
    hint: ['给这组对比起个名字', 'Name this board'],
    remove: ['删除这条对比记录？', 'Delete this board?'],
    removeMany: n => [`删除 ${n} 条对比记录`, `Delete ${n} ${n > 1 ? 'boards' : 'board'}`],
    onlyCloud: [
      '只删对比记录（云端备份一起删除），各人的排盘记录不受影响。',
      'Only the board is deleted (the cloud copy is deleted too); each person’s chart record stays.',
    ],
    only: ['只删对比记录，各人的排盘记录不受影响。', 'Only the board is deleted; each person’s chart record stays.'],
    foot: foot('对比', 'Boards'),
    local: ['只存本机（对比记录暂未云端备份）', 'On this device only (boards are not backed up yet)'],
    localHint: [
      '对比记录暂未云端备份 · 排盘记录云端备份照常',
      'Boards are not backed up yet · your charts are, as always',
    ],
    file: 'qingwu-compare',
    word: '对比',
    type: 'qingwu_duibi',
  },
}

/** The name that the user gave, else how many people there are. */
export const titleOf = ({ name, named, people }: ComboRecord, kind: ComboKind): Markup | string =>
  named && name ? qnRaw(name) : qnT(...GROUP_TEXTS[kind].title(people.length))
