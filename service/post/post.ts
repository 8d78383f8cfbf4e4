/** How letters leave the house: by SMTP, or into an outbox on this machine where none is set. */
import { createTransport } from 'nodemailer'
import { isSms, type Letter } from './letters.ts'
import type { Outbox } from './outbox.ts'

export interface Post {
  /** Whether text messages can be sent. */
  sms: boolean
  /** Where the people behind the app read what users ask of them. */
  desk: string
  /** Fails when the letter was not taken. */
  send(letter: Letter): Promise<void>
  /** Of a server that may be away: asks whether it will take letters; fails with its reason. */
  check?(): Promise<unknown>
}

/** `server`: smtp://user:password@host:port, or smtps:// */
export function smtpPost(server: string, from: string, desk = from): Post {
  const transport = createTransport(
    { url: server, connectionTimeout: 10_000, greetingTimeout: 10_000, socketTimeout: 60_000 },
    { from },
  )
  return {
    sms: false,
    desk,
    check: () => transport.verify(),
    async send({ to, subject, text, file }) {
      const attachments = file && [{ filename: file.name, contentType: file.type, content: Buffer.from(file.bytes) }]
      await transport.sendMail({ to, subject, text, attachments })
    },
  }
}

export function outboxPost(outbox: Outbox): Post {
  return { sms: true, desk: 'desk', send: letter => outbox.keep(letter) }
}

/** Sends one text message; fails when it was not taken. */
export type SendSms = (phone: string, text: string, code: string) => Promise<unknown>

/** The same post, with text messages that somebody else sends. */
export function withSms(post: Post, send: SendSms): Post {
  return {
    ...post,
    sms: true,
    send: letter =>
      isSms(letter) ? send(letter.to, letter.text, letter.code ?? '').then(() => {}) : post.send(letter),
  }
}

/** Sends without waiting, so that the time of an answer does not tell whether there was anybody to write to. */
export function drop(post: Post, letter: Letter): void {
  post.send(letter).catch(error => console.error('letter:', error.message))
}
