import { sameValue } from '#core/data/same-value.ts';
import type { Stream } from '#core/providers/index.ts';
import { tablesRead } from './touched-tables.ts';
import { VisibleFirst } from './visible-first.ts';
import type { Reader } from './writer.ts';

/** Tells the listener after each commit which tables were written. Returns the function that stops it. */
export type Commits = (listener: (tables: ReadonlySet<string>) => void) => () => void;

/**
 * After a slow query, its next run waits this many times as long as it took: frequent commits must not keep the device busy
 * all day.
 */
const REST = 3;
/** Still, changes show within a second, unless the query itself takes more than half of that. */
const SOON_MS = 1000;

interface Surroundings {
  readonly order?: VisibleFirst;
  /** Reads in one trip what several queries ask for at the same moment. */
  readonly together?: Reader;
}

/** Emits what `load` reads: at once, and again after each commit that changed the result. */
export function watchQuery<T>(
  load: (read: Reader) => Promise<T>,
  reader: Reader,
  commits: Commits,
  { order = new VisibleFirst(), together = reader }: Surroundings = {},
): Stream<T> {
  return (emit, fail, isHidden = () => false) => {
    const tables = new Set<string>();
    // What a page shows first comes as soon as it is read, and what a write changed on it all at once.
    const readerNow = () => (last ? together : reader);
    const noted: Reader = {
      all: (query, shape) => {
        note(query.text);
        return readerNow().all(query, shape);
      },
      first: (query, shape) => {
        note(query.text);
        return readerNow().first(query, shape);
      },
    };
    let last: { value: T } | undefined;
    let outdated = true;
    let busy = false;
    let stopped = false;
    let rest: ReturnType<typeof setTimeout> | undefined;

    function note(statement: string) {
      for (const table of tablesRead(statement)) tables.add(table);
    }

    async function refresh(): Promise<void> {
      if (busy || stopped) return;
      busy = true;
      let started = 0;
      try {
        const value = await order.run(
          () => last !== undefined && isHidden(),
          () => {
            outdated = false;
            started = performance.now();
            return load(noted);
          },
        );
        if (!stopped && !(last && sameValue(last.value, value))) {
          last = { value };
          emit(value);
        }
      } catch (error) {
        last = undefined;
        if (!stopped) fail(error);
      }
      rest = setTimeout(
        () => {
          busy = false;
          if (outdated) void refresh();
        },
        restAfter(performance.now() - started),
      );
    }

    const stopListening = commits((written) => {
      if (![...written].some((table) => tables.has(table))) return;
      outdated = true;
      void refresh();
    });
    void refresh();
    return () => {
      stopped = true;
      clearTimeout(rest);
      stopListening();
    };
  };
}

function restAfter(duration: number): number {
  return Math.min(duration * REST, Math.max(duration, SOON_MS - duration), SOON_MS);
}
