import { expect, test } from 'vitest'
import { networkOf } from './limits.ts'

test('a caller belongs to one network, however their address is written', () => {
  const cases = {
    '1.2.3.4': '1.2.3.4',
    '1.2.3.4:5000': '1.2.3.4',
    '::ffff:1.2.3.4': '1.2.3.4',
    '2001:db8::7': '2001:db8:0:0',
    '[2001:db8::7]:5000': '2001:db8:0:0',
  }
  for (const [address, network] of Object.entries(cases)) expect(networkOf(address), address).toBe(network)
})
