import { QC } from '../cloud/client.ts'

/** Notices are for who is signed in, while the service offers them. */
export function qwNtcOn(): boolean {
  return QC.loggedIn() && QC.siteCfg()?.notify?.on === true
}
