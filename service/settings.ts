/** What whoever runs the service has set (README, "Configure the service"), looked at before anything begins. */

/** A setting that cannot work. Its message is all that somebody needs to put it right. */
export class WrongSetting extends Error {}

export function readSettings(env: Record<string, string | undefined>) {
  const set = (name: string) => env[name]?.trim() || undefined
  const address = (name: string, forms: string[], example: string) => {
    const text = set(name)
    if (!text) return undefined
    const url = URL.canParse(text) ? new URL(text) : undefined
    if (!url || !forms.includes(url.protocol))
      throw new WrongSetting(
        `${name} is no address of the form ${example}. Signs like @ : / # in a password are written %40 %3A %2F %23.`,
      )
    return text
  }
  const port = Number(set('PORT') ?? 4173)
  if (!Number.isInteger(port) || port < 0 || port > 65_535) throw new WrongSetting('PORT is no number from 0 to 65535.')
  const behindProxy = set('BEHIND_PROXY') === '1'
  return {
    port,
    behindProxy,
    // beside a proxy nobody else may name the caller
    host: set('HOST') ?? (behindProxy ? '127.0.0.1' : undefined),
    folder: set('DATA_DIR') ?? 'data',
    database: address('DATABASE_URL', ['postgres:', 'postgresql:'], 'postgres://user:password@host/database'),
    page: address('PUBLIC_URL', ['http:', 'https:'], 'https://app.example'),
    mail: address('SMTP_URL', ['smtp:', 'smtps:'], 'smtps://user:password@host'),
    from: set('MAIL_FROM'),
    desk: set('DESK_EMAIL'),
    sms: set('SMS_SENDER'),
    partners: set('SIGN_IN_PARTNERS'),
    model: address('AI_URL', ['http:', 'https:'], 'https://host/v1'),
    modelKey: set('AI_KEY'),
    modelName: set('AI_MODEL'),
    chatKey: env.CHAT_KEY,
  }
}
