/** The choice of the time zone in which solar terms are shown. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { jqDeviceTz } from '../../engine/hemisphere.ts'
import { jqTzEnName, jqTzLabel, jqTzOffset, QW_JQ_ZONES, QW_TZ_ALIAS, termZone } from '../../engine/term_zone.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { s2t } from '../../i18n/s2t.ts'
import { appDialog, appDialogClose } from '../../shell/dialog.ts'
import { icon } from '../../shell/icons.ts'
import { jqSetTz } from './view.ts'
import { QW_TZ_ALL, type ZoneRow } from './zones.ts'

interface Row {
  id: string
  title: string
  note: string
  /** The device's own zone, which is followed. */
  auto?: boolean
}

/** How many zones a search lists. */
const MOST = 80

export function jqTzPick(): void {
  const hint = qnT(
    '搜索城市 / 时区，如 墨尔本、Tokyo、America/Chicago',
    'Search city / zone, e.g. Melbourne, Asia/Tokyo',
  )
  void appDialog({
    type: 'info',
    icon: 'cal',
    title: qnT('选择时区', 'Time zone'),
    message: html`<label class="search">${icon('search')}<input id="jq-tzq" type="search" autocomplete="off" autocorrect="off" spellcheck="false" placeholder="${hint}" aria-label="${hint}" data-input="jqTzSearch"></label><div id="jq-tzls"></div>`,
    cancelValue: false,
    buttons: [{ label: qnT('取消', 'Cancel'), value: false }],
  })
  jqTzList('')
  if (window.innerWidth > 700) byId('jq-tzq')?.focus()
}

/** Lists all zones by region, or those that a text is found in. */
function jqTzList(query: string): void {
  const words = query.trim().toLowerCase().replace(/\s+/g, ' ')
  const list = byId('jq-tzls')
  setHtml(list, words ? found(words) : allZones())
  if (list) list.scrollTop = 0
  fillOffsets()
}

const common = (): Row[] => QW_JQ_ZONES.map(([id, zh, , en]) => ({ id, title: qnT(zh, en), note: id }))
const cityOf = ({ id, city }: ZoneRow) => qnT(city, jqTzEnName(id))

function allZones(): Markup {
  const device = jqDeviceTz()
  const own: Row = {
    id: device,
    title: qnT('本机时区（自动）', 'Device time zone (auto)'),
    note: jqTzLabel(device, qnEn()),
    auto: true,
  }
  const regions = new Set(QW_TZ_ALL.map(({ region }) => region))
  return html`${group(qnT('本机', 'Device'), [own])}${group(qnT('常用', 'Common'), common())}${Array.from(
    regions,
    region =>
      group(
        region,
        QW_TZ_ALL.filter(row => row.region === region).map(row => ({ id: row.id, title: cityOf(row), note: row.id })),
      ),
  )}`
}

function group(name: string, rows: readonly Row[]): Markup {
  return html`<h4>${name}</h4>${rows.map(zoneRow)}`
}

function found(words: string): Markup {
  const has = (id: string, ...more: string[]) => {
    const names = [id, id.replace(/_/g, ' '), QW_TZ_ALIAS.get(id) ?? '', ...more].join(' ').toLowerCase()
    // a traditional page shows them in its own script
    return names.includes(words) || s2t(names).includes(words)
  }
  const rows = common().filter(({ id }) => {
    const [, zh, , en] = QW_JQ_ZONES.find(([zone]) => zone === id)!
    return has(id, zh, en)
  })
  for (const row of QW_TZ_ALL) {
    const { id, city, region } = row
    if (rows.length >= MOST) break
    if (!has(id, city, region) || rows.some(one => one.id === id)) continue
    rows.push({ id, title: cityOf(row), note: qnT(`${region} · ${id}`, id) })
  }
  if (rows.length) return html`${rows.map(zoneRow)}`
  return html`<p class="soft">${qnT('没有找到，试试更短的关键词', 'No match. Try a shorter keyword.')}</p>`
}

function zoneRow({ id, title, note, auto = false }: Row): Markup {
  const zone = termZone()
  const on = id === zone.tz && auto === zone.auto
  return html`<button data-tap="jqTzChoose" data-tz="${id}"${auto && html` data-auto="1"`}${on && html` class="on" aria-current="true"`}><span><b>${title}</b><small>${note}</small></span><em class="num"></em></button>`
}

let filling = 0

/** Writes the zones' offsets, those in sight first: the platform needs its time for hundreds of zones. */
function fillOffsets(): void {
  clearTimeout(filling)
  const rows = Array.from(byId('jq-tzls')?.querySelectorAll<HTMLElement>('[data-tz]') ?? [])
  const now = Date.now()
  const next = () => {
    const end = performance.now() + 8
    while (rows.length && performance.now() < end) {
      const row = rows.shift()!
      row.querySelector('em')!.textContent = jqTzOffset(row.dataset.tz!, now)
    }
    if (rows.length) filling = window.setTimeout(next)
  }
  next()
}

actions('input', { jqTzSearch: el => jqTzList((el as HTMLInputElement).value) })
actions('tap', {
  jqTzChoose({ dataset }) {
    appDialogClose(false)
    jqSetTz(dataset.tz!, dataset.auto === '1')
  },
})
