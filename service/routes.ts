/** Every route of the service. A new one is written beside its like and named here. */
import { passwordSignIn } from './accounts/password_sign_in.ts'
import { profile } from './accounts/profile.ts'
import { register } from './accounts/register.ts'
import type { Route } from './http/route.ts'
import { config } from './records/config.ts'
import { charts, combos } from './records/synced.ts'

export const ROUTES: Route[] = [...config, ...charts, ...combos, ...register, ...passwordSignIn, ...profile]
