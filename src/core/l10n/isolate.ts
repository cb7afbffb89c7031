/** Keeps a text that is read from left to right in every language from turning around inside Arabic. */
export function isolate(text: string): string {
  return `\u2066${text}\u2069`;
}
