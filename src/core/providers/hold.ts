import type { Container } from './container.ts';
import type { Provider } from './provider.ts';

/**
 * Remembers what a page's components watch, and keeps those providers alive while the page is hidden. Where all that is `around`
 * it hides, too, such as behind a form, what somebody chose on the page stays, and its data are read again afterwards.
 */
export class Hold {
  readonly #watched = new Map<string, { provider: Provider<unknown>; times: number }>();
  readonly #around: Hold | undefined;
  #chosen: readonly Provider<unknown>[] = [];

  constructor(around?: Hold) {
    this.#around = around;
  }

  /** Called when a component starts watching. Returns the function that ends it. */
  readonly watching = (provider: Provider<unknown>): (() => void) => {
    const entry = this.#watched.get(provider.name) ?? { provider, times: 0 };
    this.#watched.set(provider.name, entry);
    entry.times++;
    const end = provider.kind === 'live' ? undefined : this.#around?.watching(provider);
    return () => {
      if (--entry.times === 0) this.#watched.delete(provider.name);
      end?.();
    };
  };

  /** Called when the page hides, by itself or with what is around it, and before its components stop watching. */
  readonly hiding = (): void => {
    this.#chosen = this.#providers().filter(({ kind }) => kind !== 'live');
  };

  /** Keeps exactly what is watched at this moment alive, not for instance a search from an hour ago. */
  keep(container: Container): () => void {
    // Nothing in a hidden page watches any more when what is around it comes back.
    const kept = this.#watched.size > 0 ? this.#providers() : this.#chosen;
    const ends = kept.map((provider) => container.subscribe(provider, () => {}, { isHidden: () => true }));
    const chosen = this.#around && kept.filter(({ kind }) => kind !== 'live').map(this.#around.watching);
    return () => {
      for (const end of ends) end();
      // What is around it hides right after, and has to find them.
      queueMicrotask(() => chosen?.map((end) => end()));
    };
  }

  #providers(): Provider<unknown>[] {
    return [...this.#watched.values()].map(({ provider }) => provider);
  }
}
