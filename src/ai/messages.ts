/** What the user is told when there is no answer, by the codes of service and gateway. */
import { asRecord } from '../base/storage.ts'
import { two } from '../base/text.ts'
import { howLong } from '../cloud/message.ts'
import { serviceTime } from '../cloud/service_time.ts'
import { EN_MONTHS } from '../i18n/en_names.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { qwAiName } from './availability.ts'

/** A moment in a few words; '' when it is none. */
function qwAiWhen(moment: unknown): string {
  const at = new Date(serviceTime(moment))
  // The time of an invalid Date is NaN; without this check the text would read NaN月NaN日.
  if (Number.isNaN(at.getTime())) return ''
  const time = `${two(at.getHours())}:${two(at.getMinutes())}`
  // In the time zone of the device. getMonth() counts from 0: March is 2, so the Chinese text adds
  // 1 and EN_MONTHS is indexed with 2 itself.
  return qnT(`${at.getMonth() + 1}月${at.getDate()}日 ${time}`, `${EN_MONTHS[at.getMonth()]} ${at.getDate()} ${time}`)
}

/**
 * With '' for `until`, which is what an unreadable moment gives, the sentence leaves the date out.
 */
function suspended(until: string): string {
  if (qnEn()) return until ? `Temporarily unavailable until ${until}` : 'Temporarily unavailable'
  return until ? `暂时无法使用，${until} 后恢复` : '暂时无法使用'
}

/**
 * Codes that come to the same for the reader share one text, and a code that is not listed gets
 * the general one, so callers may pass on whatever a failed call gave them. `data` is read for
 * `suspended` (until) and for the two rate codes (retryAfter) alone.
 */
export function qwAiMsg(code: string, data: Record<string, unknown> = {}): string {
  const name = qwAiName()
  switch (code) {
    case 'offline':
      return qnT('网络不可用，联网后再试', "No network. Try again once you're online")
    case 'interrupted':
    case 'provider_error':
    case 'timeout':
      return qnT('回答中断了，可以重试', 'Interrupted. You can retry')
    case 'busy':
      return qnT('上一个回答还没结束', "The previous answer isn't finished yet")
    case 'suspended':
      return suspended(qwAiWhen(data.until))
    case 'region_closed':
      return qnT('当前版本暂未开放', 'Not available in this version')
    case 'phone_required':
      return qnT(`先绑定手机号，再来问${name}`, 'Link a phone number first')
    case 'verify_required':
      return qnT(`先验证邮箱，再来问${name}`, 'Verify your email first')
    case 'not_eligible':
      return qnT(`${name}还在内测`, 'In closed testing for now')
    case 'too_long':
    case 'bad_request':
      return qnT('问题太长了，精简一下再问', 'Too long. Please shorten your question')
    case 'bad_messages':
    case 'bad_chart':
      return qnT('出了点问题，请重试', 'Something went wrong. Please retry')
    case 'content_risk':
      return qnT(`这个问题${name}不能回答，换个问题试试`, `${name} can't answer that. Try another question`)
    case 'too_many_requests':
    case 'ip_rate': {
      // The wait may lie in a nested `data` or beside it; the nested one goes first. Without
      // either, Number(undefined) is NaN, and NaN > 90 is false, so the short text below is used.
      // A wait of 90 gets that text too, 91 is spelled out.
      const wait = Number(asRecord(data.data).retryAfter ?? data.retryAfter)
      if (wait > 90)
        return qnT(`问得够多了，${howLong(wait)}后再来`, `That’s plenty for now. Come back in ${howLong(wait)}`)
      return qnT('问得有点快，稍等一下再试', 'Too fast. Please wait a moment')
    }
    case 'login_required':
      return qnT('请先登录', 'Please sign in first')
    case 'thread_not_found':
      return qnT(
        '这段对话已不存在，下一问会开新对话',
        'This conversation no longer exists; your next question starts a new one',
      )
    case 'unavailable':
    case 'ai_not_configured':
    case 'gw_disabled':
    case 'no_key':
    case 'pb_unreachable':
    case 'model_not_allowed':
      return qnT(`${name}在休息，稍后再来`, `${name} is resting. Please come back later`)
    default:
      return qnT('出错了，请稍后再试', 'Something went wrong. Please try again later')
  }
}
