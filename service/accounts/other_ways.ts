/** Ways of signing in that need a partner, of whom there is none: the app is told so and offers the other ways. */
import { refuse } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'

const WITHOUT_PARTNER = [
  'POST /auth/wechat',
  'POST /auth/huawei',
  'POST /auth/link/:provider',
  'DELETE /auth/links/:provider',
  'POST /auth/fusion/token',
  'POST /auth/fusion/verify',
  'POST /auth/fusion/reg-sms',
  'POST /auth/fusion/register',
  'POST /auth/fusion/reset',
] as const

export const otherWays: Route[] = [
  route('GET /auth/links', { by: 'user', answer: async () => ({ items: [] }) }),
  route('GET /auth/fusion/status', { answer: async () => ({ on: false }) }),
  route('POST /fz/diag', { answer: async () => {} }),
  // passes that let a guest see what is not published yet
  route('GET /preview/check', { answer: async () => ({ ok: false }) }),
  ...WITHOUT_PARTNER.map(at =>
    route(at, {
      async answer() {
        throw refuse(503, 'not_configured', '该方式暂未开放 · Not available yet')
      },
    }),
  ),
]
