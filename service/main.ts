/** `npm start`: serves the app that has been built, and the service, on one address. */
import { startServer } from './server.ts'

const { PORT = '4173', DATABASE_URL: server, DATA_DIR: folder = 'data', PUBLIC_URL } = process.env

const { address } = await startServer({
  page: 'dist',
  database: server ? { server } : { folder: `${folder}/database` },
  port: Number(PORT),
  publicAddress: PUBLIC_URL,
  async send({ to, subject, text }) {
    console.log(`\n${to}\n${subject}\n\n${text}\n`)
  },
})
console.log(address)
