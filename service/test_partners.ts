/** Sign-in partners for tests: the code "li" is the account of that name, and a verified number is its own token. */
import type { Partners } from './http/partners.ts'

export const testPartners: Partners = {
  person: async (_provider, code) => (/^[a-z]\w*$/.test(code) ? { id: code, nick: code } : null),
  parameters: async () => ({ token: 'parameters', scheme: 'test', tpl: { login: '7' }, ttl: 900 }),
  number: async token => (token.startsWith('+') ? token.replace(/ .*/, '') : null),
}
