import { readJson } from '#core/data/json.ts';
import type { PreferencesStore } from '#platform/preferences-store.ts';

/**
 * A list that the device stores as one text. If the text cannot be read, the list is empty, and the next change saves
 * the old text under another key, so that nothing is lost.
 */
export interface StoredList<T> {
  load(): T[];
  save(items: readonly T[]): Promise<void>;
}

interface Form<T> {
  readonly read: (stored: unknown) => T;
  readonly write: (item: T) => unknown;
}

export function storedList<T>(store: PreferencesStore, key: string, { read, write }: Form<T>): StoredList<T> {
  function parse(): T[] | undefined {
    const text = store.read(key);
    if (text === undefined) return [];
    try {
      const stored = readJson(text);
      return Array.isArray(stored) ? stored.map(read) : undefined;
    } catch {
      return undefined;
    }
  }
  return {
    load: () => parse() ?? [],
    async save(items) {
      const former = store.read(key);
      if (former !== undefined && !parse()) await store.write(`${key}.unreadable`, former);
      await store.write(key, JSON.stringify(items.map(write)));
    },
  };
}
