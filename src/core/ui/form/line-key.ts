const keys = new WeakMap<object, number>();
let last = 0;

/** Identifies a line in any order. Stored lines have an `id`, which others' changes don't affect. */
export function lineKey(line: object): number | string {
  if ('id' in line && typeof line.id === 'string') return line.id;
  const key = keys.get(line) ?? ++last;
  keys.set(line, key);
  return key;
}

/** Gives a changed line the identity of the old one. */
export function keepLineKey(line: object, changed: object): object {
  const key = lineKey(line);
  if (typeof key === 'number') keys.set(changed, key);
  return changed;
}
