/** Every route of the service. A new one is written beside its like and named here. */
import { email } from './accounts/email.ts'
import { memberId } from './accounts/member_id.ts'
import { otherWays } from './accounts/other_ways.ts'
import { passwordSignIn } from './accounts/password_sign_in.ts'
import { phone } from './accounts/phone.ts'
import { profile } from './accounts/profile.ts'
import { register } from './accounts/register.ts'
import type { Route } from './http/route.ts'
import { mailExport } from './readings/mail_export.ts'
import { reports } from './readings/reports.ts'
import { requests } from './readings/requests.ts'
import { config } from './records/config.ts'
import { lists } from './records/lists.ts'
import { logs } from './records/logs.ts'
import { charts, combos } from './records/synced.ts'

export const ROUTES: Route[] = [
  ...[config, lists, charts, combos, logs],
  ...[register, passwordSignIn, email, phone, otherWays, profile, memberId],
  ...[reports, requests, mailExport],
].flat()
