/**
 * The whole cloud client. `client.ts` has the part of `QC` that home reads before its first paint; whoever is loaded
 * later imports the same object from here, with everything that it can do: each file below adds what it exports.
 */
import * as aiAccess from './ai/access.ts'
import * as aiThreads from './ai/threads.ts'
import { QC as client } from './client.ts'
import * as config from './config.ts'
import { cfgPrefetch } from './config_refresh.ts'
import * as deletion from './delete_account.ts'
import * as email from './email.ts'
import * as namespace from './namespace.ts'
import { nick } from './nickname.ts'
import * as oneTap from './one_tap.ts'
import * as phone from './phone.ts'
import { previewCheck } from './preview.ts'
import * as profile from './profile.ts'
import * as referral from './referral.ts'
import * as request from './request.ts'
import { logout } from './session_changes.ts'
import * as share from './share.ts'
import * as signIn from './sign_in.ts'
import { AUTH_DEF, TERM_LIM } from './site_config.ts'
import * as social from './social.ts'
import * as sync from './sync_switch.ts'

const people = {
  logout,
  nick,
  ...signIn,
  ...namespace,
  ...email,
  ...phone,
  ...social,
  ...oneTap,
  previewCheck,
  ...profile,
  ...referral,
  ...share,
  ...deletion,
  ...sync,
  ...aiAccess,
  ...aiThreads,
}

export const QC = Object.assign(client, { ...request, ...people, ...config, cfgPrefetch, AUTH_DEF, TERM_LIM })
