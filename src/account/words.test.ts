// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { qwBiMsg } from '../cloud/message.ts'
import { ApiError } from '../cloud/request.ts'
import { qwNickInitial } from './chips.ts'
import { qwDelWordOk } from './deletion.ts'
import { qwTelEx, qwTelPre } from './phone_box.ts'
import { QWPhone } from './phone_number.ts'
import { qcLockMsg, qcRefErr, qcRegCode } from './refusals.ts'

test('the letter of a name is its first character, if that is one', () => {
  // The emoji, the space, the zero-width space, the variation selector and the lone half of a
  // surrogate pair all count as no letter, and give 己 like an empty or missing name. 𠮷 takes two
  // UTF-16 units, so taking the first unit alone would break it.
  const names = ['花🌸', '🌸花', ' 花', '\u200b花', '\ufe0f', '\ud842', '𠮷野', '', undefined]
  expect(names.map(qwNickInitial)).toEqual(['花', '己', '己', '己', '己', '己', '𠮷', '己', '己'])
})

test('of a message in two languages, the page shows its own', () => {
  // Only a last part in the other language is cut off: two Chinese parts stay together, and so do
  // two Latin ones.
  const messages = ['密码不对 · Wrong password', '甲 · 乙 · Both', '甲 · 乙', 'A · B', '', undefined]
  expect(messages.map(qwBiMsg)).toEqual(['密码不对', '甲 · 乙', '甲 · 乙', 'A · B', '', ''])
})

test('refused fields are found in the order in which they matter', () => {
  const refusal = (data: object) => new ApiError('x', { status: 400, data: { data } })
  const email = { code: 'email_invalid' }
  // The email comes first in the object, yet ftok is reported, so the order of the keys does not
  // decide.
  expect(qcRegCode(refusal({ email, ftok: { code: 'too_fast' } }))).toEqual({ f: 'ftok', c: 'too_fast' })
  // A field that holds plain text instead of an object with a code counts as not refused.
  expect(qcRegCode(refusal({ email: 'no' }))).toEqual({ f: '', c: '' })
  expect(qcRegCode(new ApiError('offline', { offline: true }))).toEqual({ f: '', c: '' })
  expect(qcRefErr(refusal({ referrer: { code: 'ref_self' } }))).toBe('ref_self')
  expect([qcLockMsg(refusal({ reason: 'locked' })), qcLockMsg(refusal({ email }))]).toEqual([
    expect.stringContaining('15 分钟'),
    '',
  ])
})

test('a phone box begins with the stored number and shows an example in blocks', () => {
  // A known country code is taken off, as in +852; an unknown one stays in the number under ZZ.
  // Without a plus the text is kept as it is, under CN, even where it is no number.
  expect(['+85251234567', '+99912345678', '13812345678', 'what?', ''].map(text => qwTelPre(text))).toEqual([
    { iso: 'HK', nsn: '51234567' },
    { iso: 'ZZ', nsn: '+99912345678' },
    { iso: 'CN', nsn: '13812345678' },
    { iso: 'CN', nsn: 'what?' },
    { iso: 'CN', nsn: '' },
  ])
  expect(['CN', 'HK', 'ZZ'].map(iso => qwTelEx(QWPhone.region(iso)!))).toEqual([
    '138 1234 5678',
    '5123 4567',
    '+00 0000 0000',
  ])
})

test('the word that confirms a deletion', () => {
  // The second argument tells which language the word is expected in. In Chinese, spaces and
  // traditional or mixed characters are accepted; in English, upper and lower case are alike and
  // the Chinese word is refused.
  expect(['注 销', '註銷', '註销', '注册', 'delete'].map(word => qwDelWordOk(word, false))).toEqual([
    true,
    true,
    true,
    false,
    false,
  ])
  expect(['Delete', 'DELETE', '注销'].map(word => qwDelWordOk(word, true))).toEqual([true, true, false])
})
