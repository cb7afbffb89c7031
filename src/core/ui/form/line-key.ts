const keys = new WeakMap<object, number>();
let last = 0;

/** Tells the lines of a form apart, whatever their order. A stored one keeps its `id` while others change it. */
export function lineKey(line: object): number | string {
  if ('id' in line && typeof line.id === 'string') return line.id;
  const key = keys.get(line) ?? ++last;
  keys.set(line, key);
  return key;
}

/** Says that a line is the same one with other values. */
export function keepLineKey(line: object, changed: object): object {
  const key = lineKey(line);
  if (typeof key === 'number') keys.set(changed, key);
  return changed;
}
