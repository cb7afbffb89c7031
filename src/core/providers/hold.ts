import type { Container } from './container.ts';
import type { Provider } from './provider.ts';

/** Knows which providers a page is watching, and keeps those alive while the page is hidden. */
export class Hold {
  readonly #watched = new Map<string, { provider: Provider<unknown>; times: number }>();

  /** A component began to watch; what is returned ends that. */
  readonly watching = (provider: Provider<unknown>): (() => void) => {
    const entry = this.#watched.get(provider.name) ?? { provider, times: 0 };
    this.#watched.set(provider.name, entry);
    entry.times++;
    return () => {
      if (--entry.times === 0) this.#watched.delete(provider.name);
    };
  };

  /** Keeps what is watched now, and only that: a search of an hour ago must not go on running. */
  keep(container: Container): () => void {
    const ends = [...this.#watched.values()].map(({ provider }) => container.subscribe(provider, () => {}));
    return () => {
      for (const end of ends) end();
    };
  }
}
