/** Readings as the service keeps them: fetched, unpacked, and cleaned before they reach the page. */
import DOMPurify from 'dompurify'
import { gunzipSync, strFromU8 } from 'fflate'
import { html, type Markup, raw } from '../base/html.ts'
import { reportItem } from '../cloud/reports.ts'
import { asApiError } from '../cloud/request.ts'
import type { KeptReport } from '../cloud/wire.ts'
import { qnT } from '../i18n/lang.ts'
import type { ReadingInput } from '../reading/input.ts'
import { render } from '../reading/report/render.ts'
import type { Wording } from '../reading/wording.ts'
import { notAvailable } from '../shell/off_toast.ts'
import { modules } from '../shell/ports.ts'
import { appToast } from '../shell/toast.ts'
import { namedAgain } from './same_pillars.ts'
import { qwBnSig } from './sign.ts'
import { qwStripFamous } from './strip_famous.ts'
import { qwRqFail } from './toasts.ts'

export interface OpenedReading {
  markup: Markup
  item: KeptReport
}

/** A kept reading by its entry; null once a failure was told. */
export async function qwRqItemHtml(id: string): Promise<OpenedReading | null> {
  let item: KeptReport
  try {
    item = await reportItem(id, qnT('zh', 'en'))
  } catch (error) {
    const { refusal } = asApiError(error)
    if (refusal === 'off') notAvailable()
    else if (refusal === 'no_content') appToast(qnT('这份记录没有存报告正文', 'No saved report for this entry'), 2600)
    else qwRqFail(error, 'open')
    return null
  }
  try {
    if (item.fmt === 'chart') return { item, markup: await inThisLanguage(item) }
    const text = item.contentGz ? qwRqGunzip(item.contentGz) : (item.contentText ?? '')
    return { item, markup: item.fmt === 'html' ? ofMarkup(text) : ofText(text) }
  } catch {
    const text = qnT(
      '这个浏览器打不开存档的报告，请升级浏览器后再试',
      'This browser cannot open saved reports — please update it and try again',
    )
    appToast(text, 3200)
    return null
  }
}

/** A reading that was written in the other language, written anew: of the same chart and the same year. */
async function inThisLanguage({ chart, data }: KeptReport): Promise<Markup> {
  const reading = { ...(chart as ReadingInput), lang: qnT('zh', 'en') } as const
  const famousMatch = await namedAgain(reading)
  return ofMarkup(String(render({ ...reading, famousMatch }, data as Wording, qwBnSig()).html))
}

function ofMarkup(text: string): Markup {
  const clean = qwRqSafeHtml(text)
  return raw(modules.qwModOff('famous') ? qwStripFamous(clean) : clean)
}

function ofText(text: string): Markup {
  const lines = text
    .split(/[\r\n]+/)
    .map(line => line.trim())
    .filter(Boolean)
  return html`<div class="bj-wrap">${lines.map(line => html`<p class="bj-p">${line}</p>`)}</div>`
}

function qwRqGunzip(base64: string): string {
  return strFromU8(gunzipSync(Uint8Array.from(atob(base64), char => char.charCodeAt(0))))
}

/** The markup without anything that runs, loads or sends, and without the app's own actions. */
function qwRqSafeHtml(markup: string): string {
  return DOMPurify.sanitize(markup, {
    // a style sheet at the very beginning would be taken for the page's head
    FORCE_BODY: true,
    ADD_TAGS: ['style'],
    FORBID_TAGS: ['form', 'input', 'button', 'textarea', 'select', 'img', 'video', 'audio'],
    ALLOW_DATA_ATTR: false,
    ADD_ATTR: ['data-jq', 'pathlength'],
  })
}
