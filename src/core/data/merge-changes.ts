import { isPlain, sameValue } from './same-value.ts';

/**
 * Merges what two people have done to a record since `before`. Where both changed the same field, `mine` wins. Lists and sets
 * are merged by entry: additions of both are kept, and what either removed is gone. So are the results of named checks.
 *
 *     mergeChanges(customerAsOpened, customerAsTyped, customerAsStoredNow)
 */
export function mergeChanges<T extends object>(before: T, mine: T, theirs: T): T {
  const names = Object.keys({ ...theirs, ...mine }) as (keyof T)[];
  return Object.fromEntries(
    names.map((name) => [name, mergeValue(before[name], mine[name], theirs[name])]),
  ) as T;
}

/** Whether somebody has changed a value. Spaces around a text make no difference. */
export function isChanged(before: unknown, after: unknown): boolean {
  return !sameValue(trimmed(before), trimmed(after));
}

function trimmed(value: unknown): unknown {
  return typeof value === 'string' ? value.trim() : value;
}

/** Whether the merge drops something of `mine`: the others have taken out an entry of a list that I have changed. */
export function losesChanges(before: unknown, mine: unknown, theirs: unknown): boolean {
  if (!isChanged(before, mine)) return false;
  if (Array.isArray(before) && Array.isArray(mine) && Array.isArray(theirs)) {
    return before.some((entry) => {
      const [own, other] = [mine, theirs].map((list) => list.find((one) => isSameEntry(one, entry)));
      return (
        own !== undefined && (other === undefined ? isChanged(entry, own) : losesChanges(entry, own, other))
      );
    });
  }
  if (!isPlain(before) || !isPlain(mine) || !isPlain(theirs)) return false;
  return Object.keys(before).some((name) => losesChanges(before[name], mine[name], theirs[name]));
}

/** `mergeChanges` for a single value. */
export function mergeValue(before: unknown, mine: unknown, theirs: unknown): unknown {
  if (sameValue(mine, theirs)) return mine;
  if (!isChanged(before, mine)) return theirs;
  if (!isChanged(before, theirs)) return mine;
  if (before instanceof Set && mine instanceof Set && theirs instanceof Set) {
    return new Set(mergeLists([...before], [...mine], [...theirs]));
  }
  if (isList(before) && isList(mine) && isList(theirs)) return mergeLists(before, mine, theirs);
  if (!isByName(before) || !isByName(mine) || !isByName(theirs)) return mine;
  const merged = Object.entries(mergeChanges(before, mine, theirs));
  return Object.fromEntries(merged.filter(([, entry]) => entry !== undefined));
}

/** A text for each name, such as the result of each check. Any other object is a single value, such as a discount. */
function isByName(value: unknown): value is Readonly<Record<string, string>> {
  return isPlain(value) && Object.values(value).every((entry) => typeof entry === 'string');
}

/** Entries of a list are recognised by their `id`, or without one by their whole value. */
type Entry = string | object;

/** A list of numbers is a single value, such as an unlock pattern. */
function isList(value: unknown): value is readonly Entry[] {
  return (
    Array.isArray(value) &&
    value.every((entry) => typeof entry === 'string' || (typeof entry === 'object' && entry !== null))
  );
}

/** `mergeChanges` for a list alone. */
export function mergeLists<E extends Entry>(
  before: readonly E[],
  mine: readonly E[],
  theirs: readonly E[],
): E[] {
  const sameIn = (list: readonly E[], entry: E) => list.find((other) => isSameEntry(other, entry));
  const known = theirs.flatMap((entry) => {
    const own = sameIn(mine, entry);
    const seen = sameIn(before, entry);
    if (own === undefined) return seen === undefined ? [entry] : [];
    return [
      typeof own === 'object' && typeof seen === 'object'
        ? mergeChanges(seen, own, entry as typeof own)
        : own,
    ];
  });
  return [
    ...known,
    ...mine.filter((entry) => sameIn(before, entry) === undefined && sameIn(theirs, entry) === undefined),
  ];
}

function isSameEntry(one: Entry, other: Entry): boolean {
  const [id, otherId] = [one, other].map((entry) => (entry as { readonly id?: string }).id);
  return id === undefined ? sameValue(one, other) : id === otherId;
}
