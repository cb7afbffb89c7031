import { sameValue } from './same-value.ts';

/**
 * A record that two people have changed since `before`: each field as the one left it who changed it, as `mine` has it
 * where both did. Lines with an `id` are merged one by one; one that either has taken out is gone.
 *
 *     mergeChanges(customerAsOpened, customerAsTyped, customerAsStoredNow)
 */
export function mergeChanges<T extends object>(before: T, mine: T, theirs: T): T {
  const names = Object.keys({ ...theirs, ...mine }) as (keyof T)[];
  return Object.fromEntries(
    names.map((name) => [name, mergeValue(before[name], mine[name], theirs[name])]),
  ) as T;
}

/** Whether somebody has changed a value. A blank before or after a text is no difference. */
export function isChanged(before: unknown, after: unknown): boolean {
  return !sameValue(trimmed(before), trimmed(after));
}

function trimmed(value: unknown): unknown {
  return typeof value === 'string' ? value.trim() : value;
}

function mergeValue(before: unknown, mine: unknown, theirs: unknown): unknown {
  if (sameValue(mine, theirs)) return mine;
  if (!isChanged(before, mine)) return theirs;
  if (!isChanged(before, theirs) || !areLines(theirs)) return mine;
  return Array.isArray(before) && Array.isArray(mine) ? mergeLines(before, mine, theirs) : mine;
}

function areLines(value: unknown): value is readonly Line[] {
  return Array.isArray(value) && value.every((line) => typeof line?.id === 'string');
}

interface Line {
  /** One that was just added may have none yet. */
  readonly id?: string | undefined;
}

/** `mergeChanges` for a list of lines alone. */
export function mergeLines<L extends Line>(
  before: readonly L[],
  mine: readonly L[],
  theirs: readonly L[],
): L[] {
  const sameIn = (lines: readonly L[], { id }: L) =>
    id === undefined ? undefined : lines.find((line) => line.id === id);
  const known = theirs.flatMap((line) => {
    const own = sameIn(mine, line);
    const seen = sameIn(before, line);
    if (own) return [seen ? mergeChanges(seen, own, line) : own];
    return seen ? [] : [line];
  });
  return [...known, ...mine.filter((line) => !sameIn(before, line) && !sameIn(theirs, line))];
}
