/** The service as one function from requests to answers: routes, sessions, limits, failures. Tests call it without a port. */
import type { HttpBindings } from '@hono/node-server'
import { type Context, Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { compress } from 'hono/compress'
import { cors } from 'hono/cors'
import { etag, RETAINED_304_HEADERS } from 'hono/etag'
import { isOfDeleted, sessionUser } from './accounts/sessions.ts'
import { readFields } from './http/fields.ts'
import { countUp, networkOf, tooOften } from './http/limits.ts'
import { answerOnce } from './http/once.ts'
import { accountDeleted, blocked, notFound, refusalAnswer, refuse, signInAgain, signInFirst } from './http/refusal.ts'
import type { Call, Route, Tools } from './http/route.ts'
import { underWay } from './http/running.ts'
import { readConfig } from './records/config.ts'
import { ROUTES } from './routes.ts'
import type { User } from './store/rows.ts'

export interface ServiceOptions extends Tools {
  /** Who calls, where the connection does not tell: behind a proxy, or in tests. */
  addressOf?(request: Request): string | undefined
  /** `pub` of a configuration record, where this caller has another than everybody. */
  configOf?(request: Request, key: string): Record<string, unknown> | undefined
}

/** Bytes of a body without a file: the largest record, however it is written; less from those whom nobody knows. */
const BODY = { user: 512 * 1024, others: 128 * 1024 }

type Env = { Bindings: Partial<HttpBindings> | undefined }

export function createService(tools: ServiceOptions): Hono<Env> {
  const app = new Hono<Env>()
  // tokens travel in a header and never as a cookie, so any page may call
  app.use(
    cors({
      origin: '*',
      allowMethods: ['GET', 'POST', 'PATCH', 'DELETE'],
      allowHeaders: ['Authorization', 'Content-Type', 'Accept', 'X-QW-Install', 'X-QW-Plat', 'X-QW-TZ'],
      exposeHeaders: ['Retry-After'],
      maxAge: 86_400,
    }),
  )
  app.use(compress())
  app.use(async (c, next) => {
    await next()
    c.header('X-Content-Type-Options', 'nosniff')
  })
  // a list that has not changed since a browser has read it is not sent again
  app.get('/api/*', etag({ retainedHeaders: [...RETAINED_304_HEADERS, 'Access-Control-Allow-Origin'] }))
  const onError = () => {
    throw refuse(413, 'size_limit', '内容太大 · Too large (size_limit)')
  }
  for (const route of ROUTES) {
    const { method, path, by, upload } = route
    const maxSize = upload || BODY[by === 'user' ? 'user' : 'others']
    if (hasBody(route)) app.on(method, path, bodyLimit({ maxSize, onError }))
    app.on(method, path, c => underWay(answer(tools, route, c)))
  }
  app.notFound(() => refusalAnswer(notFound()))
  app.onError((error, c) => refusalAnswer(error, `${c.req.method} ${c.req.path}`))
  return app
}

const hasBody = ({ takes, may }: Route) => Object.keys({ ...takes, ...may }).length > 0

async function answer(tools: ServiceOptions, route: Route, c: Context<Env>): Promise<Response> {
  const address = networkOf(tools.addressOf?.(c.req.raw) ?? c.env?.incoming?.socket.remoteAddress ?? '')
  const now = tools.now()
  const token = route.by === 'anyone' ? '' : (c.req.header('Authorization') ?? '')
  let user = token ? await signedIn(tools, token) : undefined
  if (route.by === 'user' && !user) throw signInFirst()

  const limit: Call['limit'] = async (what, times, per, by) => {
    const count = await countUp(tools.store, what, per, now, by)
    if (count.times > times) throw tooOften(Math.ceil((count.until - now) / 1000))
  }
  for (const { times, per, by } of route.limits) {
    const who = by === 'user' && user ? user.id : address
    await limit(`${route.method} ${route.path} ${who}`, times, per)
  }

  let sent: Record<string, unknown> = {}
  if (hasBody(route)) {
    sent = await (route.upload ? formOf(c) : bodyOf(c))
    // it may take minutes, and whoever sends it was perhaps signed out meanwhile
    if (user) user = await signedIn(tools, token)
  }
  const may = Object.entries(route.may).filter(([name]) => sent[name] !== undefined)
  const call: Call = {
    ...tools,
    user,
    token,
    address,
    limit,
    body: { ...readFields(route.takes, sent), ...readFields(Object.fromEntries(may), sent) },
    param: name => c.req.param(name) ?? c.req.query(name) ?? '',
    header: name => c.req.header(name) ?? '',
    config: async key => tools.configOf?.(c.req.raw, key) ?? readConfig(tools.store, key),
  }
  const result = await (route.once && user ? answerOnce({ ...call, user }, route) : route.answer(call))
  if (result === undefined) return c.body(null, 204)
  if (result instanceof Response) return result
  const text = JSON.stringify(result)
  // short answers are told by their length, and not compressed
  const length = String(Buffer.byteLength(text))
  const headers = { 'Content-Type': 'application/json', 'Content-Length': length, 'Cache-Control': 'private, no-cache' }
  return c.body(text, 200, headers)
}

async function signedIn(tools: ServiceOptions, token: string): Promise<User> {
  const user = await sessionUser(tools, token)
  if (!user) throw (await isOfDeleted(tools, token)) ? accountDeleted() : signInAgain()
  if (user.blocked) throw blocked()
  return user
}

async function formOf(c: Context): Promise<Record<string, unknown>> {
  const form = await c.req.formData().catch(() => {
    throw refuse(400, 'bad_request', '请求格式不对 · The request is no form')
  })
  return Object.fromEntries(form.entries())
}

async function bodyOf(c: Context): Promise<Record<string, unknown>> {
  const text = await c.req.text()
  if (!text) return {}
  try {
    const body: unknown = JSON.parse(text)
    if (typeof body === 'object' && body && !Array.isArray(body)) return body as Record<string, unknown>
  } catch {
    // refused below
  }
  throw refuse(400, 'bad_request', '请求格式不对 · The request is not valid JSON')
}
