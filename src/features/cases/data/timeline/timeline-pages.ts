import type { TimelineEvent, TimelineKind } from './timeline-event.ts';
import type { TimelinePage } from './timeline-page.ts';

/** The pages of a history that have been loaded. */
export interface LoadedTimeline {
  /** Undefined until the first page has arrived. */
  readonly events: readonly TimelineEvent[] | undefined;
  readonly next: string | undefined;
  readonly isLoading: boolean;
  readonly error?: unknown;
}

export const nothingLoaded: LoadedTimeline = { events: undefined, next: undefined, isLoading: false };

type FetchPage = (kinds: ReadonlySet<TimelineKind>, cursor: string | undefined) => Promise<TimelinePage>;

/**
 * Loads a history page by page. Old events stay on the screen until new ones arrive. If other kinds are asked for
 * meanwhile, a late answer is ignored.
 */
export class TimelinePages {
  readonly #fetch: FetchPage;
  readonly #show: (loaded: LoadedTimeline) => void;
  #loaded = nothingLoaded;
  #kinds: ReadonlySet<TimelineKind> = new Set();
  /** Where the last requested page begins. */
  #cursor: string | undefined;
  #question = 0;

  constructor(fetch: FetchPage, show: (loaded: LoadedTimeline) => void) {
    this.#fetch = fetch;
    this.#show = show;
  }

  /** Loads the newest events of these kinds. They replace what is shown. */
  readonly begin = (kinds: ReadonlySet<TimelineKind>): Promise<void> => {
    this.#kinds = kinds;
    return this.#load(undefined);
  };

  readonly loadMore = async (): Promise<void> => {
    if (!this.#loaded.isLoading && this.#loaded.next !== undefined) await this.#load(this.#loaded.next);
  };

  /** Requests the page again that could not be loaded. */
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
