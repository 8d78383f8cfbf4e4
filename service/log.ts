/** What the service logs has its time, and no addresses of people, also where a mail server's answer repeats them. */
export function withoutAddresses(text: string): string {
  return text.replace(/[\p{L}\p{N}.+_%'-]+@[\p{L}\p{N}-]+(\.[\p{L}\p{N}-]+)+/gu, '…@…')
}

export function openLog(): void {
  const print = console.error.bind(console)
  console.error = (...said: unknown[]) =>
    print(new Date().toISOString(), ...said.map(part => (typeof part === 'string' ? withoutAddresses(part) : part)))
}
