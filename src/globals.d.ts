/** Styles are imported for their effect; large texts and tables as plain text. */
declare module '*.css'
declare module '*?raw' {
  const text: string
  export default text
}
