/** Why a call is refused. Thrown anywhere in a route, it becomes the answer. Messages are "中文 · English". */
import type { ErrorBody } from '../../src/cloud/wire.ts'
import { DISK_FULL } from '../store/store.ts'

export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: ErrorBody,
    /** Seconds after which the call may be made again. */
    readonly retryAfter?: number,
  ) {
    super(body.message)
  }
}

export function refuse(status: number, error: string, message: string, more?: Partial<ErrorBody>): Refusal {
  return new Refusal(status, { message, error, ...more })
}

/** A field of the body that cannot be taken. */
export function wrong(field: string, code: string, message: string): Refusal {
  return new Refusal(400, { message, data: { [field]: { code, message } } })
}

export const notFound = () => refuse(404, 'not_found', '没有找到 · Not found')
export const blocked = () => refuse(403, 'blocked', 'blocked', { by: 'user' })
export const signInAgain = () => refuse(401, 'login_required', '登录已过期，请重新登录 · Please sign in again')
export const accountDeleted = () => refuse(401, 'account_deleted', '账号已注销 · This account was deleted')
export const signInFirst = () => refuse(401, 'login_required', '请先登录 · Please sign in')

/** The answer to a call that failed. What is no refusal is a fault of the service: it is logged and not told. */
export function refusalAnswer(error: unknown, called = ''): Response {
  const { status, body, retryAfter } = refusalOf(error, called)
  const headers = new Headers({ 'Content-Type': 'application/json' })
  if (retryAfter) headers.set('Retry-After', String(retryAfter))
  return new Response(JSON.stringify(body), { status, headers })
}

function refusalOf(error: unknown, called: string): Refusal {
  if (error instanceof Refusal) return error
  const { code, stack, message } = error as { code?: string; stack?: string; message?: string }
  // whoever sent it has gone, and hears no answer
  if (code === 'ECONNRESET' && message === 'aborted')
    return refuse(400, 'bad_request', '请求中断了 · The request broke off')
  // the database's codes for a value that it cannot take: a zero byte, a number out of range
  if (/^22...$/.test(code ?? '')) return refuse(400, 'bad_request', '请求内容不对 · The request is not valid')
  if (code === DISK_FULL)
    return refuse(
      507,
      'server_full',
      '服务器空间满了，暂时存不了 · The server is full and can’t store anything for now',
    )
  // not the whole error: the database puts the values beside it, which are people's data
  console.error(`${called}:`, stack ?? error)
  return refuse(500, 'internal', '服务出错了，请稍后再试 · Something went wrong')
}
