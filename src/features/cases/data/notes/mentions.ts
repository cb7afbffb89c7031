const mention = /@\[([^\]\n]{1,100})\]\(user:([0-9a-fA-F-]{36})\)/g;

export interface Colleague {
  readonly id: string;
  readonly name: string;
}

/** A piece of a note: plain text, or a mention such as `@Karim`. */
interface NotePiece {
  readonly text: string;
  readonly userId?: string;
}

/**
 * The ids of the colleagues that a stored note mentions, each once. A mention is stored as `@[Karim](user:0197…)`.
 */
export function mentionedUsers(body: string): string[] {
  return [...new Set(splitMentions(body).flatMap(({ userId }) => userId ?? []))];
}

/**
 * Splits a stored note into what is shown: `splitMentions('Vois @[Karim](user:0197…)')` ends with `{ text: '@Karim',
 * userId }`.
 */
export function splitMentions(body: string): NotePiece[] {
  const pieces: NotePiece[] = [];
  let end = 0;
  for (const found of body.matchAll(mention)) {
    const [token, name, id] = found;
    pieces.push({ text: body.slice(end, found.index) }, { text: `@${name}`, userId: id!.toLowerCase() });
    end = found.index + token.length;
  }
  return [...pieces, { text: body.slice(end) }].filter(({ text }) => text !== '');
}

/** A stored note as plain text, without the ids of mentioned colleagues. */
export function withoutTokens(body: string): string {
  return splitMentions(body)
    .map(({ text }) => text)
    .join('');
}

/** Turns a typed note into its stored form: each `@Karim` that was picked from the list gets that colleague's id. */
export function encodeMentions(typed: string, picked: readonly Colleague[]): string {
  // Longest names first, in a single pass: `@Karim` must not match the beginning of `@Karima`.
  const longestFirst = picked.toSorted((a, b) => b.name.length - a.name.length);
  let encoded = '';
  for (let rest = typed; rest; ) {
    const found = longestFirst.find(({ name }) => rest.startsWith(`@${name}`));
    encoded += found ? `@[${found.name.replaceAll(']', '')}](user:${found.id})` : rest[0];
    rest = rest.slice(found ? found.name.length + 1 : 1);
  }
  return encoded;
}

const LONGEST_QUERY = 30;

/** The part of a name that is typed after an `@`, up to the caret. Undefined if the caret is not in a mention. */
export function mentionAt(typed: string, caret: number): string | undefined {
  const before = typed.slice(0, caret);
  const start = before.lastIndexOf('@');
  if (start < 0 || (start > 0 && !/\s/.test(before[start - 1]!))) return undefined;
  const query = before.slice(start + 1);
  return query.includes('\n') || query.length > LONGEST_QUERY ? undefined : query;
}

/** Replaces the typed part of a name by the picked one, and returns where the caret goes. */
export function completeMention(typed: string, caret: number, name: string): { text: string; caret: number } {
  const start = typed.slice(0, caret).lastIndexOf('@');
  const before = `${typed.slice(0, start)}@${name} `;
  return { text: before + typed.slice(caret), caret: before.length };
}
