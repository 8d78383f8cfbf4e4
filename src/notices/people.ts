/** The ways to the people behind the app, loaded when somebody takes one. */
export { qwFeedbackDialog } from './feedback.ts'
export { qwSupportSheet } from './support.ts'
