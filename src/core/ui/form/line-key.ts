const keys = new WeakMap<object, number>();
let last = 0;

/** Tells the lines of a form apart, whatever their order. */
export function lineKey(line: object): number {
  const key = keys.get(line) ?? ++last;
  keys.set(line, key);
  return key;
}

/** Says that a line is the same one with other values. */
export function keepLineKey(line: object, changed: object): object {
  keys.set(changed, lineKey(line));
  return changed;
}
