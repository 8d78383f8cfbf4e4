/** The captcha that the service may want before it sends an SMS. Who has one plugs it in; without it there is none. */
import { port } from '../../base/port.ts'
import { asRecord } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import type { ApiError } from '../../cloud/request.ts'
import { APP_LANG } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'

/** What the captcha's provider wants to know. */
export interface CaptchaSettings {
  region: string
  prefix: string
  sceneId: string
  lang: 'cn' | 'tw' | 'en'
}

const captcha = port({
  /** Lets the user solve it; answers what the service takes as a proof. */
  solve: (_settings: CaptchaSettings): Promise<string> => Promise.reject(new Error('there is no captcha')),
})

type Challenge = { on?: unknown; mode?: unknown; region?: unknown; prefix?: unknown; sceneId?: unknown }

const usable = ({ prefix, sceneId }: Challenge) => !!prefix && !!sceneId

/** The configured captcha; null when none is in use. */
export function qwCapCfg(): Challenge | null {
  const { captcha } = QC.authCfg()
  return captcha.on && captcha.mode !== 'off' && usable(captcha) ? captcha : null
}

/** Whether a refusal wants a captcha first. */
export function challenged({ status, refusal }: ApiError): boolean {
  return status === 428 || refusal === 'challenge_required'
}

/** The proof for what the service has asked for, else for the configured captcha; null when there is none, and then the user has been told. */
export async function qwCapRun(asked: unknown): Promise<string | null> {
  const challenge = asked ? (asRecord(asked) as Challenge) : qwCapCfg()
  if (!challenge || !usable(challenge)) {
    appToast('请用邮箱验证码或稍后再试')
    return null
  }
  const { region, prefix, sceneId } = challenge
  try {
    return await captcha.solve({
      region: region === 'sgp' ? 'sgp' : 'cn',
      prefix: String(prefix),
      sceneId: String(sceneId),
      lang: APP_LANG === 'zh' ? 'cn' : APP_LANG,
    })
  } catch {
    appToast('人机验证加载失败，请用邮箱注册或稍后再试')
    return null
  }
}
