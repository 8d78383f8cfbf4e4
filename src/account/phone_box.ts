/**
 * A region and a phone number, as two fields side by side. `prefix` tells the boxes of a page apart: `ga` in the
 * registration form, `ad` in a dialog, whose field has the id that all dialogs give to theirs.
 */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { local } from '../base/storage.ts'
import { jqDeviceTz } from '../engine/hemisphere.ts'
import { ppTzRep0 } from '../engine/places.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { type PhoneRegion, QWPhone } from './phone_number.ts'
import { QC_REG_ERR } from './refusals.ts'

/** The region that the registration form begins with. */
export const REGION_KEY = 'qw_reg_cc'

function qwTelIds(prefix: string) {
  const input = prefix === 'ad' ? 'ad-input' : `${prefix}-tel`
  return { cc: `${prefix}-cc`, input, ccv: `${prefix}-ccv`, note: `${prefix}-telnote`, err: `${prefix}-telerr` }
}

const regionOf = (iso: string): PhoneRegion => QWPhone.region(iso) ?? QWPhone.REGIONS[0]!

/** The box. Without `required` the number may be left out. */
export function qwTelBoxHtml(prefix: string, pre: { iso: string; nsn: string } | null, required: boolean): Markup {
  const region = regionOf(pre?.iso ?? '')
  const ids = qwTelIds(prefix)
  return html`<div class="tel" data-req="${required ? 1 : 0}">
<span class="cc num"><span id="${ids.ccv}">${ccText(region)}</span>${icon('down')}<select id="${ids.cc}" aria-label="国家或地区" data-change="telRegion" data-box="${prefix}">${QWPhone.REGIONS.map(
    entry =>
      html`<option value="${entry.iso}"${entry === region && html` selected`}>${QWPhone.label(entry, APP_LANG)}</option>`,
  )}</select></span>
<label class="ask"><input id="${ids.input}" type="tel" autocomplete="tel-national" maxlength="20" placeholder=" " value="${pre?.nsn}" aria-describedby="${ids.note} ${ids.err}" data-input="telTyped" data-change="telLeft" data-box="${prefix}"><span>${telName(region, required)}</span></label>
<p class="hint num" id="${ids.note}">${example(region)}</p>
<p class="hint err" id="${ids.err}" role="alert" hidden></p></div>`
}

const ccText = ({ cc }: PhoneRegion) => (cc ? `+${cc}` : '其他')

function telName({ cc }: PhoneRegion, required: boolean): string {
  if (!cc) return '+ 区号 + 号码'
  return required ? '手机号（必填，作联系 / 通知用）' : '手机号（选填，作联系 / 通知用）'
}

const example = (region: PhoneRegion) => html`<span>例：</span>${qwTelEx(region)}`

const BLOCKS: Partial<Record<number, readonly number[]>> = {
  7: [3, 4],
  8: [4, 4],
  9: [3, 3, 3],
  10: [3, 3, 4],
  11: [3, 4, 4],
  12: [4, 4, 4],
}

/** The region's example, in blocks that the eye can take in. */
export function qwTelEx({ cc, ex }: PhoneRegion): string {
  let at = 0
  const blocks = cc ? BLOCKS[ex.length]?.map(length => ex.slice(at, (at += length))) : undefined
  return blocks?.join(' ') ?? ex
}

/** The region of the device's time zone. */
export function deviceRegion(): string {
  // a city abroad is called after its country: 美国·芝加哥
  const { prov = '', city = '' } = ppTzRep0(jqDeviceTz()) ?? {}
  const names = [city.split('·')[0], `中国${prov}`]
  return QWPhone.REGIONS.find(({ zh }) => names.includes(zh))?.iso ?? 'CN'
}

/** The number in the box, empty when it was left out and may be; null when it is wrong. `strict`: it has to be there now. */
export function qwTelChk(prefix: string, strict: boolean): { e164: string; iso: string } | null {
  const ids = qwTelIds(prefix)
  const input = byId<HTMLInputElement>(ids.input)
  if (!input) return { e164: '', iso: '' }
  const iso = byId<HTMLSelectElement>(ids.cc)?.value || 'CN'
  const required = !mayBeLeftOut(input)
  const typed = input.value.trim()
  if (!typed) {
    qwTelErr(prefix, required && strict ? QC_REG_ERR.phone_required : '')
    return required ? null : { e164: '', iso }
  }
  const number = QWPhone.normalize(typed, iso)
  qwTelErr(prefix, number.ok ? '' : QC_REG_ERR[ERRORS[number.code]])
  // "+852…" typed under another region is a number of Hong Kong all the same
  return number.ok ? { e164: number.e164, iso: number.iso } : null
}

const ERRORS = { empty: 'phone_required', cc_unknown: 'cc_unknown', invalid: 'phone_invalid' } as const

/** Says under the box what is wrong with it; an empty text takes that back. */
export function qwTelErr(prefix: string, text: string): void {
  const ids = qwTelIds(prefix)
  const line = byId(ids.err)
  if (line) {
    line.hidden = !text
    setHtml(line, html`${text}`)
  }
  const input = byId(ids.input)
  if (text) input?.setAttribute('aria-invalid', 'true')
  else input?.removeAttribute('aria-invalid')
  input?.parentElement?.classList.toggle('bad', !!text)
}

/** What is wrong with the box, as it says itself. */
export function telErrText(prefix: string): string {
  return byId(qwTelIds(prefix).err)?.textContent || QC_REG_ERR.phone_invalid
}

/** Region and number of a stored one, to begin a box with. */
export function qwTelPre(stored: string, iso = 'CN'): { iso: string; nsn: string } {
  const text = stored.trim()
  const known = QWPhone.split(text) ?? readLegacy(text)
  if (!known) return { iso, nsn: text }
  return known.iso === 'ZZ' ? { iso: 'ZZ', nsn: `+${known.nsn}` } : { iso: known.iso, nsn: known.nsn }
}

function readLegacy(text: string) {
  const number = QWPhone.legacy(text)
  return number.ok ? number : null
}

const mayBeLeftOut = (input: Element) => input.closest<HTMLElement>('.tel')?.dataset.req === '0'

/** From now on the number is required, or no longer; what is typed stays. */
export function qwTelNeed(prefix: string, required: boolean): void {
  const ids = qwTelIds(prefix)
  const input = byId<HTMLInputElement>(ids.input)
  if (!input || mayBeLeftOut(input) !== required) return
  input.closest<HTMLElement>('.tel')!.dataset.req = required ? '1' : '0'
  const region = regionOf(byId<HTMLSelectElement>(ids.cc)!.value)
  setHtml(input.nextElementSibling, html`${telName(region, required)}`)
  if (!input.value.trim()) qwTelErr(prefix, '')
}

function boxOf(el: HTMLElement): string {
  return el.dataset.box ?? ''
}

actions('change', {
  telRegion(select) {
    const prefix = boxOf(select)
    const ids = qwTelIds(prefix)
    const region = regionOf((select as HTMLSelectElement).value)
    const input = byId<HTMLInputElement>(ids.input)!
    setHtml(byId(ids.ccv), html`${ccText(region)}`)
    setHtml(input.nextElementSibling, html`${telName(region, !mayBeLeftOut(input))}`)
    setHtml(byId(ids.note), example(region))
    qwTelErr(prefix, '')
    if (prefix === 'ga') local.write(REGION_KEY, region.iso)
    if (input.value.trim()) qwTelChk(prefix, false)
  },
  telLeft: input => qwTelChk(boxOf(input), false),
})
actions('input', { telTyped: input => qwTelErr(boxOf(input), '') })
