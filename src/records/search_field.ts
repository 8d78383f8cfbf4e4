/** The search field, and where is searched: everywhere or in one pillar. Both stay until the page is loaded anew. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, raw, setHtml } from '../base/html.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { optList } from './option_list.ts'
import { recCalls } from './ports.ts'
import { type Pillar, recQueryOf } from './search.ts'

export let recQuery = ''
export let recPillar: Pillar = ''

interface Scope {
  value: Pillar
  title: readonly [zh: string, en: string]
  about: readonly [zh: string, en: string]
}

const pillar = (value: Pillar, english: string): Scope => ({
  value,
  title: [`${value}柱`, `${english} pillar`],
  about: [`只在${value}柱里找干支`, `GanZhi in the ${english.toLowerCase()} pillar only`],
})

const b20Scope: readonly Scope[] = [
  { value: '', title: ['全局', 'All'], about: ['姓名 · 拼音 · 四柱 · 笔记一起搜', 'Name, pinyin, pillars and notes'] },
  pillar('年', 'Year'),
  pillar('月', 'Month'),
  pillar('日', 'Day'),
  pillar('时', 'Hour'),
]

/** A magnifying glass, or the four pillars with one of them filled. */
function b20ScopeIc(at: number): Markup {
  if (!at) return icon('search')
  const left = 2.5 + (at - 1) * 4.75
  return raw(
    `<svg class="cols" viewBox="0 0 24 24" aria-hidden="true" focusable="false"><rect x="${left}" y="4" width="4.75" height="16"/><path d="M2.5 4v16M7.25 4v16M12 4v16M16.75 4v16M21.5 4v16"/></svg>`,
  )
}

/**
 * Writes the scope on its button, and into the field what can be typed there. Another list that says so itself (`hint`) is
 * always searched as a whole.
 */
export function recScopeSync(hint?: readonly [zh: string, en: string]): void {
  const { title } = b20Scope.find(({ value }) => value === recPillar)!
  const button = byId('rec-scope')!
  button.hidden = !!hint
  button.classList.toggle('on', !!recPillar)
  button.setAttribute('aria-label', qwL3(`搜索范围：${title[0]}`, `Search in: ${title[1]}`))
  setHtml(button, html`${qnT(title[0], title[1].replace(' pillar', ''))}${icon('down')}`)
  byId<HTMLInputElement>('rec-search')!.placeholder = hint
    ? qwL3(...hint)
    : recPillar
      ? qwL3(`输入${title[0]}，如 甲子`, `Search the ${title[1].toLowerCase()} (GanZhi)`)
      : qwL3('搜索 姓名 · 拼音 · 干支 · 笔记', 'Search name, pinyin, GanZhi, notes')
}

async function recScopeMenu(): Promise<void> {
  const key = await appDialog({
    type: 'neutral',
    title: qnT('搜索范围', 'Search in'),
    message: optList(
      b20Scope.map(({ value, title, about }, i) => ({
        key: value || 'all',
        icon: b20ScopeIc(i),
        title: qnT(...title),
        about: qnT(...about),
        on: value === recPillar,
      })),
    ),
    buttons: [{ label: '取消', value: '' }],
    cancelValue: '',
  })
  const chosen = b20Scope.find(({ value }) => (value || 'all') === key)
  if (chosen && chosen.value !== recPillar) recSetPillar(chosen.value)
}

function recSetPillar(scope: Pillar): void {
  recPillar = scope
  recScopeSync()
  recCalls.listAnew()
}

function search(typed: string): void {
  const before = recQuery
  recQuery = recQueryOf(typed)
  byId('rec-clear')!.hidden = !typed
  recCalls.listAnew(recQuery.startsWith(before))
}

/** Empties the field and searches everywhere again, without drawing the list. */
export function forgetSearch(): void {
  byId<HTMLInputElement>('rec-search')!.value = ''
  byId('rec-clear')!.hidden = true
  recQuery = recPillar = ''
  recScopeSync()
}

actions('tap', {
  recScopeMenu,
  recSearchAll: () => recSetPillar(''),
  recSearchClear() {
    const field = byId<HTMLInputElement>('rec-search')!
    field.value = ''
    field.focus()
    search('')
  },
})
actions('input', { recSearchInput: el => search((el as HTMLInputElement).value) })
actions('change', {
  // the keyboard's own search key: what was found lies below the keyboard
  recSearchDone: el => document.documentElement.classList.contains('qw-kb-on') && el.blur(),
})
