/** The wheels of the chart form: date and time, four pillars, birthplace with its search. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { REGIONS } from '../../engine/places.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { ppPlaceEn, ppPyCap } from '../../i18n/place_names.ts'
import { i18nText } from '../../i18n/text.ts'
import { segVal } from '../../shell/segments.ts'
import { appToast } from '../../shell/toast.ts'
import { ppGZUserPick } from '../cast/pillar_births.ts'
import { placeSearch, placesReady, type SearchHit } from '../place_search.ts'
import { changed, wheelDone, wheelOpen, wheelSyncCol } from '../wheel/wheel.ts'
import { wheelLabel } from '../wheel/wheel_rules.ts'
import { ppHuSet, ppLeapSync, ppSyncDateTxt } from './date_field.ts'
import { buildPPSelects } from './form.ts'
import { ppGZBtns, ppGZFill, ppGZGet, ppGZSet, ppGZUpdate } from './pillars.ts'
import { ppSyncPlaceTxt } from './place_field.ts'
import { ppTstSync } from './preview.ts'
import { ppAutoDST, ppDstFound, ppDstLoaded } from './summer_time.ts'

const DATE = ['pp-y', 'pp-m', 'pp-d', 'pp-h', 'pp-mi']
const PILLARS = ['gz-y', 'gz-m', 'gz-d', 'gz-t']
const PLACE = ['pp-prov', 'pp-place', 'pp-dist']

function wheelOpenDate(): void {
  buildPPSelects()
  wheelOpen(segVal('cal') === 'lunar' ? '选择出生时间（农历）' : '选择出生时间', DATE, ppSyncDateTxt, {
    names: [qnT('年', 'Year'), qnT('月', 'Month'), qnT('日', 'Day'), qnT('时', 'Hour'), qnT('分', 'Minute')],
    cyclic: DATE.slice(1),
    gzRow: true,
    onCancel: keepTicks(),
  })
}

/** The dates of the pillars are looked up once the wheel is closed. */
function wheelOpenGZ(): void {
  ppGZUserPick()
  buildPPSelects()
  ppGZFill()
  const { p, yr } = ppGZGet()
  wheelOpen('选择四柱', PILLARS, ppGZBtns, {
    heads: [qnT('年柱', 'Year'), qnT('月柱', 'Month'), qnT('日柱', 'Day'), qnT('时柱', 'Hour')],
    pillars: true,
    onDone: ppGZUpdate,
    onCancel: () => {
      ppGZSet(p, yr)
      ppGZUpdate()
    },
  })
}

export function wheelOpenPlace(): void {
  buildPPSelects()
  const ticks = keepTicks()
  const options = keepOptions(PLACE)
  wheelOpen('选择出生地', PLACE, ppSyncPlaceTxt, {
    names: [qnT('地区', 'Region'), qnT('城市', 'City'), qnT('区县', 'District')],
    label: qnEn() ? englishLabel : undefined,
    search,
    onCancel: () => {
      options()
      ticks()
      ppSyncPlaceTxt()
    },
  })
  // districts and English names may still be on their way
  void placesReady().then(() => wheelSyncCol())
}

/** Remembers the ticks that follow date and place; the function that it gives puts them back. */
function keepTicks(): () => void {
  const ticked = (id: string) => !!byId<HTMLInputElement>(id)?.checked
  const [leap, dst, unknown] = [ticked('pp-leap'), ticked('pp-dst'), ticked('pp-hu')]
  const found = ppDstFound()
  const set = (id: string, on: boolean) => {
    const box = byId<HTMLInputElement>(id)
    if (box && !box.disabled) box.checked = on
  }
  return () => {
    ppLeapSync()
    set('pp-leap', leap)
    set('pp-dst', dst)
    ppHuSet(unknown, true)
    ppDstLoaded(found)
    ppSyncDateTxt()
    ppTstSync()
  }
}

/**
 * Remembers the chosen options. The place of an old record may have one of its own, which is gone once another region
 * was turned to; the function that this gives puts it back.
 */
function keepOptions(ids: readonly string[]): () => void {
  const chosen = ids.map(id => byId<HTMLSelectElement>(id)?.selectedOptions[0])
  return () => {
    for (const [i, id] of ids.entries()) {
      const select = byId<HTMLSelectElement>(id)
      const option = chosen[i]
      if (!select || !option || select.value === option.value) continue
      select.append(option)
      select.value = option.value
      changed(select)
    }
  }
}

/** A region, city or district on an English page. */
function englishLabel(option: HTMLOptionElement): string {
  const name = option.value.split('|')[0] || wheelLabel(option.text)
  const cities = REGIONS.get(byId<HTMLSelectElement>('pp-prov')?.value ?? '')
  const english = cities?.find(([city]) => city === name)?.[5]
  return english?.split(',')[0] ?? ppPyCap(i18nText(name))
}

// ---- Search ----

/** The rows that the results show. */
let hits: readonly SearchHit[] = []

async function search(text: string): Promise<Markup | null> {
  if (!text.trim()) return null
  hits = await placeSearch(text)
  return hits.length
    ? html`${hits.map(hitHtml)}`
    : html`<p class="note">没有找到。选同一时区里最近的大城市就行，相距 80 公里约差 4 分钟。</p>`
}

function hitHtml(hit: SearchHit, i: number): Markup {
  const { r, c, d, en, sub } = hit
  const name = qnEn()
    ? html`<b>${ppPlaceEn(r, c, d)}</b>`
    : html`${r} · <b>${c}</b>${d && ` · ${d}`}${en && html`<small>${en}</small>`}`
  return html`<button class="${sub && 'sub'}" data-tap="wsPickSearch" data-i="${i}">${name}</button>`
}

/** Sets the form to a place that was found. */
function wsPickSearch({ r, c, d, dv, en }: SearchHit): void {
  const choose = (id: string, fits: (value: string) => boolean): boolean => {
    const select = byId<HTMLSelectElement>(id)
    const option = Array.from(select?.options ?? []).find(({ value }) => fits(value))
    if (!select || !option) return false
    select.value = option.value
    changed(select)
    return true
  }
  const found = choose('pp-prov', value => value === r) && choose('pp-place', value => value.split('|')[0] === c)
  if (found && dv) choose('pp-dist', value => value === dv)
  ppSyncPlaceTxt()
  ppAutoDST()
  wheelDone()
  if (found) {
    appToast(qnT(`已选择 ${[r, c, d].filter(Boolean).join(' · ')}`, `Selected: ${ppPlaceEn(r, c, d)}`))
  } else {
    appToast(qnT(`没能选上「${c}」，请手动选择`, `Couldn't select "${en ?? c}" — please pick it manually`), 2600)
  }
}

actions('tap', {
  wheelOpenDate,
  wheelOpenGZ,
  wheelOpenPlace,
  wsPickSearch: el => {
    const hit = hits[Number(el.dataset.i)]
    if (hit) wsPickSearch(hit)
  },
})
