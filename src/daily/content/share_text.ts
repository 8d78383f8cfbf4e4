/** An item as a text to send, and the link that leads to it. */
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { inScript, qnEn } from '../../i18n/lang.ts'
import {
  isShareLink,
  qwMyRefCode,
  qwShareFallback,
  qwShareParams,
  qwShortUrl,
  qwShortUrlNow,
} from '../../shell/sharing/share_links.ts'
import { srcEnOf } from './english.ts'
import { sourceLine } from './items.ts'

const paramsOf = ({ id }: ContentItem) => qwShareParams({ c: id })

/** Asks for the link of an item, so that it is known when the item is shared. */
export const linkSoon = (item: ContentItem) => qwShortUrl('content', paramsOf(item), '')

/** Where a picture's code leads: to the item, else to whoever sends it. */
export function qwCtShareUrl(item: ContentItem): string {
  return qwShortUrlNow('content', paramsOf(item), qwShortUrlNow('invite', { ref: qwMyRefCode() }, qwShareFallback()))
}

/** The same where it is short and leads to something. */
function qwCtShareLinkShort(item: ContentItem): string {
  const link = qwCtShareUrl(item)
  return isShareLink(link) && /\/(s\/[a-z0-9]{6,12}|u\/[a-z0-9]{6})$/i.test(link) ? link : ''
}

function shareText(k: ContentKind, item: ContentItem): string {
  const { text, text_en, term, term_en, brief, brief_en, detail, detail_en } = item
  if (k === 'word') {
    return qnEn() ? `${term_en || term}: ${brief_en || detail_en || ''}` : `${term}：${brief || detail || ''}`
  }
  const source = sourceLine(item)
  return qnEn() ? `"${text_en || text}" — ${srcEnOf(item) || source}` : `「${text}」——${source}`
}

/** The text in the page's script, and the link below it. */
export function caption(k: ContentKind, item: ContentItem): string {
  return [inScript(shareText(k, item)), qwCtShareLinkShort(item)].filter(Boolean).join('\n')
}
