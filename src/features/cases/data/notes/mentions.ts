const mention = /@\[([^\]\n]{1,100})\]\(user:([0-9a-fA-F-]{36})\)/g;

/** A colleague whom a note can mention. */
export interface Colleague {
  readonly id: string;
  readonly name: string;
}

/** A piece of a note. One that mentions somebody reads `@Karim`. */
interface NotePiece {
  readonly text: string;
  readonly userId?: string;
}

/** Whom a note mentions, each once. A colleague's name stands in it with who that is: `@[Karim](user:0197…)`. */
export function mentionedUsers(body: string): string[] {
  return [...new Set(splitMentions(body).flatMap(({ userId }) => userId ?? []))];
}

/** A stored note as it is shown: `splitMentions('Vois @[Karim](user:0197…)')` ends with `{ text: '@Karim', userId }`. */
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

/** A stored note in plain words. */
export function withoutTokens(body: string): string {
  return splitMentions(body)
    .map(({ text }) => text)
    .join('');
}

/** What somebody typed as it is stored: each `@Karim` that they picked says who that is. */
export function encodeMentions(typed: string, picked: readonly Colleague[]): string {
  // A name may begin with another one, so the longest is looked for first, and what was found is not looked at again.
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

/** The beginning of a name that is being typed after an `@`; nothing where the caret stands elsewhere. */
export function mentionAt(typed: string, caret: number): string | undefined {
  const before = typed.slice(0, caret);
  const start = before.lastIndexOf('@');
  if (start < 0 || (start > 0 && !/\s/.test(before[start - 1]!))) return undefined;
  const query = before.slice(start + 1);
  return query.includes('\n') || query.length > LONGEST_QUERY ? undefined : query;
}

/** Puts a picked name in place of its typed beginning, and says where the caret goes. */
export function completeMention(typed: string, caret: number, name: string): { text: string; caret: number } {
  const start = typed.slice(0, caret).lastIndexOf('@');
  const before = `${typed.slice(0, start)}@${name} `;
  return { text: before + typed.slice(caret), caret: before.length };
}
