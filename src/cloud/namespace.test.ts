// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { drafts } from '../notes/drafts.ts'
import { nsAdopt } from './namespace.ts'

test('what a guest was writing joins what the user has not saved yet', () => {
  const draft = (id: string, at: number, more?: object[]) => JSON.stringify({ id, at, d: { verdict: id }, more })
  localStorage.setItem('qw_note_draft', draft('guests', 3, [{ id: 'older', at: 1, d: {} }]))
  localStorage.setItem('qw_note_draft@u1', draft('own', 2))
  localStorage.setItem('qw_rec_sort', 'name')
  localStorage.setItem('qw_rec_sort@u1', 'recent')
  nsAdopt('u1')
  expect(drafts('qw_note_draft@u1').map(({ id }) => id)).toEqual(['guests', 'own', 'older'])
  expect(localStorage.getItem('qw_note_draft')).toBeNull()
  expect(localStorage.getItem('qw_rec_sort@u1')).toBe('recent')
})
