/** Every route of the service. A new one is written beside its like and named here. */
import { email } from './accounts/email.ts'
import { mailbox } from './accounts/mailbox.ts'
import { memberId } from './accounts/member_id.ts'
import { oneTap } from './accounts/one_tap.ts'
import { passwordSignIn } from './accounts/password_sign_in.ts'
import { phone } from './accounts/phone.ts'
import { profile } from './accounts/profile.ts'
import { providers } from './accounts/providers.ts'
import { register } from './accounts/register.ts'
import { access } from './ai/access.ts'
import { reports as answerReports } from './ai/reports.ts'
import { threads } from './ai/threads.ts'
import { turns } from './ai/turns.ts'
import { content } from './content/content.ts'
import { widgetFeed } from './content/widget_feed.ts'
import type { Route } from './http/route.ts'
import { feedback } from './notices/feedback.ts'
import { notices } from './notices/notices.ts'
import { mailExport } from './readings/mail_export.ts'
import { reports } from './readings/reports.ts'
import { requests } from './readings/requests.ts'
import { config } from './records/config.ts'
import { files } from './records/files.ts'
import { lists } from './records/lists.ts'
import { logs } from './records/logs.ts'
import { charts, clear, combos } from './records/synced.ts'
import { links } from './sharing/links.ts'
import { pages } from './sharing/pages.ts'
import { referrals } from './sharing/referrals.ts'

export const ROUTES: Route[] = [
  config,
  files,
  lists,
  charts,
  combos,
  clear,
  logs,
  register,
  passwordSignIn,
  email,
  mailbox,
  phone,
  providers,
  oneTap,
  profile,
  memberId,
  notices,
  feedback,
  content,
  widgetFeed,
  reports,
  requests,
  mailExport,
  access,
  turns,
  threads,
  answerReports,
  links,
  referrals,
  pages,
].flat()
