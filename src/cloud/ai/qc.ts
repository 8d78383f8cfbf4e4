/** The cloud client with everything that the chat asks of it, for those who are loaded with the chat. */
import { QC as client } from '../qc.ts'
import * as chat from './chat.ts'
import * as gateway from './gateway.ts'

export const QC = Object.assign(client, { ...chat, ...gateway })
