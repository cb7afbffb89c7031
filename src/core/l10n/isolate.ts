/**
 * Keeps a text that is read from left to right in every language, such as a phone number or `MNT-000042`, from turning
 * around inside Arabic.
 */
export function isolate(text: string): string {
  return `\u2066${text}\u2069`;
}

/** Keeps what people typed, such as a name, in one piece among words of another direction. */
export function inOwnDirection(text: string): string {
  return `\u2068${text}\u2069`;
}

/**
 * Facts in one line, in the order of the language around them whatever language each is in. Those that are not known are
 * left out.
 *
 *     <ListCard title={name} details={joinFacts([sku, quality && t(qualities[quality]), location])} />
 */
export function joinFacts(facts: readonly (string | false | null | undefined)[]): string {
  return facts.flatMap((fact) => (fact ? [inOwnDirection(fact)] : [])).join(' · ');
}

/** The text without such marks. Whoever copies a number out of an app takes them along, unseen. */
export function withoutMarks(text: string): string {
  return text.replace(/[\u200e\u200f\u061c\u202a-\u202e\u2066-\u2069]/g, '');
}
