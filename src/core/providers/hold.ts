import type { Container } from './container.ts';
import type { Provider } from './provider.ts';

/** Remembers what a page's components watch, and keeps those providers alive while the page is hidden. */
export class Hold {
  readonly #watched = new Map<string, { provider: Provider<unknown>; times: number }>();

  /** Called when a component starts watching. Returns the function that ends it. */
  readonly watching = (provider: Provider<unknown>): (() => void) => {
    const entry = this.#watched.get(provider.name) ?? { provider, times: 0 };
    this.#watched.set(provider.name, entry);
    entry.times++;
    return () => {
      if (--entry.times === 0) this.#watched.delete(provider.name);
    };
  };

  /** Keeps exactly what is watched at this moment alive, not for instance a search from an hour ago. */
  keep(container: Container): () => void {
    const ends = [...this.#watched.values()].map(({ provider }) =>
      container.subscribe(provider, () => {}, { isHidden: () => true }),
    );
    return () => {
      for (const end of ends) end();
    };
  }
}
