const mention = /@\[[^\]\n]{1,100}\]\(user:([0-9a-fA-F-]{36})\)/g;

/** Whom a note mentions, each once. A colleague's name stands in it with who that is: `@[Karim](user:0197…)`. */
export function mentionedUsers(body: string): string[] {
  return [...new Set(Array.from(body.matchAll(mention), ([, id]) => id!.toLowerCase()))];
}
