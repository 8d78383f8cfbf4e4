/** Phone numbers in international form: "+", calling code, number. */
import { sql } from '../store/sql.ts'
import type { Store } from '../store/store.ts'

/** The number, or '' when it is none. Numbers without "+" are read as mainland Chinese ones where they can be. */
export function phoneNumber(typed: string, iso = ''): string {
  const number = typed.replace(/[\s()-]/g, '')
  if (/^1[3-9]\d{9}$/.test(number) && (!iso || iso === 'CN')) return `+86${number}`
  if (number.startsWith('+86')) return /^\+861\d{10}$/.test(number) ? number : ''
  return /^\+[1-9]\d{6,14}$/.test(number) ? number : ''
}

/** Whether an account has proved that the number is its own. */
export async function phoneTaken(store: Store, phone: string, except = ''): Promise<boolean> {
  const user = await store.one(sql`select id from users where phone = ${phone} and phone_verified and id <> ${except}`)
  return user !== undefined
}

/** How many accounts name the number. */
export async function usesOf(store: Store, phone: string): Promise<number> {
  return (await store.one<{ n: number }>(
    sql`select count(*)::int as n from users where phone = ${phone} and phone <> ''`,
  ))!.n
}
