/*
 * Starts the service on port 4791 of this machine with the model from standInModel, and prints
 * where it listens.
 */
import { openModel } from '../service/ai/model.ts'
import { standInModel } from '../service/ai/stand_in.ts'
import { startServer } from '../service/server.ts'
import { testDoor } from '../service/test_door.ts'
const door = testDoor()
const standIn = await standInModel()
const s = await startServer({ page: '/tmp/ai/dist', port: 4791, host: '127.0.0.1', post: door.post, model: openModel(standIn), door })
console.log(s.address)
