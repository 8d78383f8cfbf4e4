/** Words chosen from a list or written by the user: the temperament of a person, the structures of a chart. */
import { actions } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { afterPress } from '../base/press.ts'
import { qnT } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { appToast } from '../shell/toast.ts'
import { focusKey } from './controls.ts'
import { QN_LIM, qnLen } from './limits.ts'
import { noteView } from './ports.ts'
import { type CaseNotes, qnNorm } from './record.ts'
import { QN, qnTouch } from './saving.ts'
import { QN_PATS, QN_TRAITS, qnWord } from './words.ts'

interface Kind {
  list(notes?: CaseNotes): string[]
  /** The key of its input, and so of its broken limits. */
  key: string
  words: readonly string[]
  max: number
  add(): string
  full(max: number): string
  long(max: number): string
}

const KINDS: Readonly<Record<'traits' | 'patterns', Kind>> = {
  traits: {
    list: (notes = QN.d!) => notes.ren.traits,
    key: 'ren.traits',
    words: QN_TRAITS,
    max: QN_LIM.traits,
    add: () => qnT('＋ 标签', '+ Tag'),
    full: max => qnT(`性情标签最多 ${max} 个`, `Up to ${max} tags`),
    long: max => qnT(`一个标签不超过 ${max} 字`, `A tag can be up to ${max} characters`),
  },
  patterns: {
    list: (notes = QN.d!) => notes.jian.patterns,
    key: 'jian.patterns',
    words: QN_PATS,
    max: QN_LIM.pat,
    add: () => qnT('＋ 添加', '+ Add'),
    full: max => qnT(`格局最多 ${max} 个`, `Up to ${max} structures`),
    long: max => qnT(`一个格局不超过 ${max} 字`, `Up to ${max} characters each`),
  },
}

export type TagKind = keyof typeof KINDS

/** The chosen words, and while the box is open those that can still be chosen. */
export function tagsHtml(kind: TagKind): Markup {
  const { list, key, words, add } = KINDS[kind]
  const chosen = list()
  const open = QN.edit === kind
  const remove = qnT('点按移除', 'Tap to remove')
  return html`<div class="nt-tags">${chosen.map(
    (word, i) =>
      html`<button class="chip" data-tap="qnTagDel" data-kind="${kind}" data-i="${i}" aria-pressed="true" title="${remove}">${qnWord(word, words)}${icon('x')}</button>`,
  )}<button class="chip add" data-tap="qnTagBox" data-kind="${kind}" aria-expanded="${String(open)}">${add()}</button>${
    open &&
    html`<div class="nt-box">${words.map(
      (word, i) =>
        !chosen.includes(word) &&
        html`<button class="chip" data-tap="qnTagSug" data-kind="${kind}" data-i="${i}">${qnWord(word, words)}</button>`,
    )}<input data-k="${key}" data-kind="${kind}" enterkeyhint="done" autocomplete="off" placeholder="${qnT('自己写一个，回车添加', 'Write your own, press Enter')}" aria-label="${add()}"></div>`
  }</div>`
}

/** Adds a word. False when it was refused, which the user has been told. */
function push(kind: TagKind, text: string): boolean {
  const { list, max, full, long } = KINDS[kind]
  const word = text.trim()
  if (!word || list().includes(word)) return true
  const refused = list().length >= max ? full(max) : qnLen(word) > QN_LIM.text && long(QN_LIM.text)
  if (refused) {
    appToast(refused)
    return false
  }
  list().push(word)
  qnTouch()
  return true
}

/** Adds what was typed; with `again` the user goes on typing. */
export function tagTyped(input: HTMLInputElement, again: boolean): void {
  const kind = input.dataset.kind as TagKind
  if (!input.value.trim() || !push(kind, input.value)) return
  input.value = ''
  afterPress(() => {
    noteView.redrawRow(kind)
    if (again) focusKey(KINDS[kind].key)
  })
}

/** The notes with the word that is being typed, if there is one. */
export function notesWithWord(): CaseNotes | undefined {
  const input = document.activeElement
  const word = input instanceof HTMLInputElement && input.dataset.kind && input.value.trim()
  if (!word || !QN.d) return undefined
  const notes = qnNorm(QN.d)
  KINDS[kindOf(input)].list(notes).push(word)
  return notes
}

const kindOf = (el: HTMLElement) => el.dataset.kind as TagKind

actions('tap', {
  qnTagBox(el) {
    const kind = kindOf(el)
    const open = QN.edit !== kind
    QN.edit = open ? kind : ''
    noteView.redrawRow(kind)
    if (open) focusKey(KINDS[kind].key)
  },
  qnTagSug(el) {
    const kind = kindOf(el)
    if (push(kind, KINDS[kind].words[Number(el.dataset.i)] ?? '')) noteView.redrawRow(kind)
  },
  qnTagDel(el) {
    const kind = kindOf(el)
    KINDS[kind].list().splice(Number(el.dataset.i), 1)
    qnTouch()
    noteView.redrawRow(kind)
  },
})
