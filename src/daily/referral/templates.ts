/** The looks of invitations, and of what there is to read. */
import type { Wx } from '../../engine/elements.ts'
import { qnEn, qwL3 } from '../../i18n/lang.ts'

export interface InviteTemplate {
  id: 'ink' | 'paper' | 'seal'
  bg: string
  ink: string
  soft: string
  acc: string
  acc2: string
  line: string
}

export const QW_INVITE_TPLS: readonly InviteTemplate[] = [
  {
    id: 'ink',
    bg: '#FBFAF6',
    ink: '#2A2A28',
    soft: '#6E6E6A',
    acc: '#3F6F73',
    acc2: '#A6392C',
    line: 'rgba(42,42,40,.16)',
  },
  {
    id: 'paper',
    bg: '#F4EEDF',
    ink: '#2E2B26',
    soft: '#6B6557',
    acc: '#A6392C',
    acc2: '#4F6B4E',
    line: 'rgba(46,43,38,.18)',
  },
  {
    id: 'seal',
    bg: '#1F1D1A',
    ink: '#F1EADB',
    soft: 'rgba(241,234,219,.72)',
    acc: '#A6392C',
    acc2: '#C9A86A',
    line: 'rgba(241,234,219,.22)',
  },
]

/** The elements on dark paper. */
export const NIGHT: Readonly<Record<Wx, string>> = {
  木: '#62B98A',
  火: '#F0776A',
  土: '#C99B6C',
  金: '#E3BF4B',
  水: '#71AFE0',
}

/** The colour of words: on the dark paper the accent would be too dark. */
export const hueOf = ({ id, acc, acc2 }: InviteTemplate) => (id === 'seal' ? acc2 : acc)

const META: Readonly<
  Record<InviteTemplate['id'], readonly [name: string, nameEn: string, headline: string, en: string]>
> = {
  ink: ['水墨', 'Ink Wash', '识本心的五行', 'See Your Five Elements'],
  paper: ['素笺', 'Plain Letter', '一封写给你的邀请', 'An Invitation, Written for You'],
  seal: ['朱印', 'Vermilion Seal', '以五行，青梧', 'Know Yourself Through the Five Elements'],
}

/** What a look is called, and what stands over an invitation in it. */
export function qwRefTplMeta(id: InviteTemplate['id']): { name: string; headline: string } {
  const [name, nameEn, headline, headlineEn] = META[id]
  return qnEn() ? { name: nameEn, headline: headlineEn } : { name: qwL3(name, ''), headline: qwL3(headline, '') }
}

export function templateOf(id: string): InviteTemplate {
  return QW_INVITE_TPLS.find(known => known.id === id) ?? QW_INVITE_TPLS[1]!
}
