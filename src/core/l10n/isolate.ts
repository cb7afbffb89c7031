/** Keeps a left-to-right text, such as a phone number or `MNT-000042`, in order inside Arabic. */
export function isolate(text: string): string {
  return `\u2066${text}\u2069`;
}

/** Keeps a typed text, such as a name, in order among words of another direction. */
export function inOwnDirection(text: string): string {
  return `\u2068${text}\u2069`;
}

/**
 * Joins facts into one line, in the direction of the present language, whatever language each is in. Missing ones are left
 * out.
 *
 *     <ListCard title={name} details={joinFacts([sku, quality && t(qualities[quality]), location])} />
 */
export function joinFacts(facts: readonly (string | false | null | undefined)[]): string {
  return facts.flatMap((fact) => (fact ? [inOwnDirection(fact)] : [])).join(' · ');
}

/** Lists words with the comma of their own script: `listed(['القبة', 'الجزائر'])`. Missing ones are left out. */
export function listed(words: readonly (string | false | null | undefined)[]): string {
  const known = words.filter((word) => typeof word === 'string' && word !== '');
  return known.join(known.some((word) => /\p{Script=Arabic}/u.test(word as string)) ? '، ' : ', ');
}

/** Removes invisible direction marks, which are copied along with a number from other apps. */
export function withoutMarks(text: string): string {
  return text.replace(/[\u200e\u200f\u061c\u202a-\u202e\u2066-\u2069]/g, '');
}
