import type { TimelineEvent, TimelineKind } from './timeline-event.ts';
import type { TimelinePage } from './timeline-page.ts';

/** How much of the server's history is here. */
export interface LoadedTimeline {
  /** Nothing until the first page has arrived. */
  readonly events: readonly TimelineEvent[] | undefined;
  readonly next: string | undefined;
  readonly isLoading: boolean;
  readonly error?: unknown;
}

export const nothingLoaded: LoadedTimeline = { events: undefined, next: undefined, isLoading: false };

type FetchPage = (kinds: ReadonlySet<TimelineKind>, cursor: string | undefined) => Promise<TimelinePage>;

/**
 * Loads a history page by page. What was loaded stays until something newer arrives; an answer to an earlier question is
 * dropped.
 */
export class TimelinePages {
  readonly #fetch: FetchPage;
  readonly #show: (loaded: LoadedTimeline) => void;
  #loaded = nothingLoaded;
  #kinds: ReadonlySet<TimelineKind> = new Set();
  /** Where the last page that was asked for begins. */
  #cursor: string | undefined;
  #question = 0;

  constructor(fetch: FetchPage, show: (loaded: LoadedTimeline) => void) {
    this.#fetch = fetch;
    this.#show = show;
  }

  /** Loads the newest events of these kinds, in place of all that is here. */
  readonly begin = (kinds: ReadonlySet<TimelineKind>): Promise<void> => {
    this.#kinds = kinds;
    return this.#load(undefined);
  };

  readonly loadMore = async (): Promise<void> => {
    if (!this.#loaded.isLoading && this.#loaded.next !== undefined) await this.#load(this.#loaded.next);
  };

  /** Asks again for the page that could not be loaded. */
  readonly retry = (): Promise<void> => this.#load(this.#cursor);

  async #load(cursor: string | undefined): Promise<void> {
    const question = ++this.#question;
    this.#cursor = cursor;
    const { events: known = [], next } = this.#loaded;
    this.#set({ events: this.#loaded.events, next, isLoading: true });
    let answer: LoadedTimeline;
    try {
      const page = await this.#fetch(this.#kinds, cursor);
      const events = cursor === undefined ? page.events : [...known, ...page.events];
      answer = { events, next: page.next, isLoading: false };
    } catch (error) {
      answer = { ...this.#loaded, isLoading: false, error };
    }
    if (question === this.#question) this.#set(answer);
  }

  #set(loaded: LoadedTimeline): void {
    this.#loaded = loaded;
    this.#show(loaded);
  }
}
