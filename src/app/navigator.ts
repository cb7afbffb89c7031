import { sameValue } from '#core/data/same-value.ts';
import type { Handlers } from '#core/navigation/handlers.ts';
import { backHandlersProvider, type Navigator } from '#core/navigation/navigator.ts';
import { type UnsavedWork, unsavedWorkProvider } from '#core/navigation/unsaved-work.ts';
import { service } from '#core/providers/index.ts';
import { snackProvider } from '#core/ui/feedback/snack.ts';
import { openMenuProvider } from '#core/ui/menu/open-menu.ts';
import { dropModals, openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { askBeforeClosing } from '#platform/closing-window.ts';
import { locate, placeOf } from './routes/locate.ts';
import { redirect, redirectSignalsProvider, settle, startingPath } from './routes/redirects.ts';
import {
  mountedPages,
  newPage,
  nothingOpened,
  type Opened,
  opening,
  popping,
  pushing,
  returning,
  showing,
  topOf,
  type View,
} from './view.ts';

/** One entry of the browser's history. */
interface Entry {
  readonly view: View;
  readonly index: number;
  /** It lies on the entry that its top page was pushed from, so that leaving the page is going back. */
  readonly pushed: boolean;
  /** The user's stay in the shop that it belongs to. What was open before a sign-out or a lock never comes back. */
  readonly stay: string;
  /** It repeats the entry below, the app's first: see `#layFloor`. */
  readonly onFloor?: boolean;
}

interface Visit {
  readonly extra: unknown;
  readonly leave: (result: unknown) => void;
  result?: unknown;
}

interface Leaving {
  readonly write?: 'push' | 'replace';
  /** Pages whose user has agreed to lose what they have typed there. */
  readonly givenUp?: readonly UnsavedWork['pageId'][];
  /** No page stays open behind the view. Runs once they may close. */
  readonly closeAll?: () => void;
}

interface Options {
  /** The location that must show in place of a path, or nothing. */
  redirect: (path: string) => string | undefined;
  /** What takes the back button before the page does. */
  backHandlers: Handlers;
  unsavedWork: readonly UnsavedWork[];
  hasDialogs: () => boolean;
  /** They are for the page that they were opened on. */
  dropDialogs: () => void;
  /** Another page shows. */
  leavePage: () => void;
  /** The user signed out or the app was locked: whatever else shows the shop must close. */
  leaveShop: () => void;
}

/**
 * Shows locations over the browser's history: a stack of pages for each branch, and the pages that cover the shell.
 * Redirects run before anything shows.
 */
class AppNavigator implements Navigator {
  readonly #options: Options;
  readonly #watchers = new Set<() => void>();
  readonly #visits = new Map<string, Visit>();
  #opened = nothingOpened;
  #entry: Entry = { view: nothingOpened.view, index: 0, pushed: false, stay: crypto.randomUUID() };
  /** The browser goes back or forth in its own time. Until it arrives, other steps wait. */
  #travelling = false;
  readonly #steps: (() => void)[] = [];

  constructor(options: Options) {
    this.#options = options;
  }

  /** Shows what a reload left behind, or the location in the address bar. */
  start(): () => void {
    const left = history.state as Entry | null;
    if (left?.view) this.#entry = left;
    this.#show(left?.view ?? this.#viewAt(addressed()), 'replace', this.#entry.pushed);
    const end = new AbortController();
    const { signal } = end;
    addEventListener('popstate', (event) => this.#arrive(event.state as Entry | null), { signal });
    for (const touch of ['click', 'keydown']) {
      addEventListener(touch, () => this.#layFloor(), { signal, capture: true });
    }
    signal.addEventListener(
      'abort',
      askBeforeClosing(() => this.#options.unsavedWork.length > 0),
    );
    return () => end.abort();
  }

  /** What is open now; a new value after each change. */
  readonly opened = (): Opened => this.#opened;

  readonly subscribe = (changed: () => void): (() => void) => {
    this.#watchers.add(changed);
    return () => this.#watchers.delete(changed);
  };

  isShown(pageId: string): boolean {
    return topOf(this.#opened.view)?.id === pageId;
  }

  /** What a page was pushed with. */
  extraOf(pageId: string): unknown {
    return this.#visits.get(pageId)?.extra;
  }

  go(url: string): void {
    void this.#leaveTo(() => this.#viewAt(url));
  }

  async visit(url: string): Promise<void> {
    if (!(await this.#leaveTo(() => this.#viewAt(url)))) return;
    const { branch } = this.#opened.view;
    await new Promise<void>((resolve) => {
      const end = this.subscribe(() => {
        const { view } = this.#opened;
        if (view.branch === branch && view.stack.length > 0) return;
        end();
        resolve();
      });
    });
  }

  push<T>(url: string, extra?: unknown): Promise<T | undefined> {
    return new Promise((resolve) => {
      this.#next(() => {
        const page = newPage(url);
        this.#visits.set(page.id, { extra, leave: (result) => resolve(result as T | undefined) });
        this.#show(pushing(this.#opened.view, page, locate(url)?.branch === undefined), 'push', true);
      });
    });
  }

  replace(url: string): void {
    this.#next(() => {
      const below = popping(this.#opened.view);
      const view = below && pushing(below, newPage(url), locate(url)?.branch === undefined);
      this.#show(view ?? this.#viewAt(url), 'replace', this.#entry.pushed);
    });
  }

  leaveFor(url: string): void {
    this.#next(() => {
      const view = this.#viewAt(url);
      const opener = this.#entry.pushed ? popping(this.#opened.view) : undefined;
      if (sameValue(view, opener)) this.#travel(-1);
      else this.#show(view, 'replace');
    });
  }

  pop(result?: unknown): void {
    const page = topOf(this.#opened.view);
    this.#next(() => {
      const { view } = this.#opened;
      const below = popping(view);
      if (!page || !below || topOf(view)?.id !== page.id) return;
      const visit = this.#visits.get(page.id);
      if (visit) visit.result = result;
      if (this.#entry.pushed) this.#travel(-1);
      else this.#show(below, 'replace');
    });
  }

  back(): void {
    if (this.#travelling) return;
    const handle = this.#options.backHandlers.at(-1);
    if (handle) handle();
    else this.pop();
  }

  async beginAnew(change: () => void): Promise<void> {
    const place = placeOf(topOf(this.#opened.view)?.url ?? '/');
    await this.#leaveTo(() => opening(nothingOpened, place), { write: 'replace', closeAll: change });
  }

  /** Brings a branch back as it was left. */
  switchTo(branch: number, path: string): void {
    void this.#leaveTo(() => {
      const { view, stacks } = this.#opened;
      const stack = branch === view.branch ? undefined : stacks[branch];
      return stack ? { branch, stack, over: [] } : this.#viewAt(path);
    });
  }

  /** Runs the redirects again: something that they depend on has changed. */
  recheck(): void {
    this.#next(() => this.#show(this.#entry.view, 'replace', this.#entry.pushed));
  }

  /**
   * Opens another view. Who would lose by it what they have typed is asked first, in sight of it: it may stand on a page
   * that is hidden. Resolves with whether the view has opened.
   */
  #leaveTo(target: () => View, { write = 'push', givenUp = [], closeAll }: Leaving = {}): Promise<boolean> {
    return new Promise((resolve) => {
      const open = (view: View) => {
        this.#dropDialogs();
        this.#show(view, write);
      };
      this.#next(() => {
        const view = target();
        const lost = this.#lostBy(view, givenUp, closeAll && []);
        if (!lost) {
          if (closeAll) {
            this.#opened = { ...this.#opened, stacks: [] };
            closeAll();
          }
          open(view);
          resolve(true);
          return;
        }
        const { pageId, ask } = lost;
        const isHidden = pageId !== undefined && !this.isShown(pageId);
        if (isHidden) open(returning(this.#opened, pageId));
        const next = isHidden ? 'replace' : write;
        const goOn = () => this.#leaveTo(target, { write: next, givenUp: [...givenUp, pageId], closeAll });
        resolve(ask().then((isFine) => isFine && goOn()));
      });
    });
  }

  /** What is typed on a page that does not stay open behind a view, with all that is on it. */
  #lostBy(
    view: View,
    givenUp: Leaving['givenUp'] = [],
    stacks = this.#opened.stacks,
  ): UnsavedWork | undefined {
    const kept = mountedPages(showing({ view, stacks }, view)).map(({ id }) => id);
    const settled = new Set([...givenUp, ...kept]);
    return this.#options.unsavedWork.findLast(({ pageId }) => !settled.has(pageId));
  }

  #dropDialogs(): void {
    if (this.#options.hasDialogs()) this.#options.dropDialogs();
  }

  #viewAt(url: string): View {
    return opening(this.#opened, placeOf(url));
  }

  /** Shows a view, or what the redirects put in its place. */
  #show(wanted: View, write: 'push' | 'replace', pushed = false): void {
    const asked = topOf(wanted)?.url ?? '/';
    const target = settle(asked, this.#options.redirect);
    // While the app starts, the entry keeps what was asked for: it shows as soon as the start is over.
    const waits = target === startingPath;
    const view = waits || target === asked ? wanted : this.#viewAt(target);
    if (view !== wanted) this.#dropDialogs();
    const last = this.#entry;
    const adds = write === 'push' && !sameValue(view, last.view);
    const leavesShop = view.stack.length === 0 && last.view.stack.length > 0;
    this.#entry = {
      view,
      index: adds ? last.index + 1 : last.index,
      pushed: pushed && view === wanted,
      stay: leavesShop ? crypto.randomUUID() : last.stay,
      onFloor: !adds && last.onFloor === true,
    };
    history[adds ? 'pushState' : 'replaceState'](this.#entry, '', topOf(view)?.url);
    if (leavesShop) this.#options.leaveShop();
    this.#open(waits ? this.#viewAt(startingPath) : view);
  }

  #open(view: View): void {
    const last = topOf(this.#opened.view);
    this.#opened = showing(this.#opened, view);
    if (last && !this.isShown(last.id)) this.#options.leavePage();
    for (const watcher of this.#watchers) watcher();
    const mounted = new Set(mountedPages(this.#opened).map(({ id }) => id));
    for (const [id, visit] of this.#visits) {
      if (mounted.has(id)) continue;
      this.#visits.delete(id);
      visit.leave(visit.result);
    }
  }

  #next(step: () => void): void {
    this.#steps.push(step);
    this.#goOn();
  }

  #goOn(): void {
    while (!this.#travelling) {
      const step = this.#steps.shift();
      if (!step) return;
      step();
    }
  }

  #travel(distance: number): void {
    this.#travelling = true;
    history.go(distance);
  }

  /**
   * Back from the app's first entry would leave the app before anybody could close a dialog or ask about changes. So
   * that entry gets a second one on top, once the user has touched the page: browsers skip those laid earlier.
   */
  #layFloor(): void {
    if (this.#travelling || this.#entry.index > 0) return;
    this.#entry = { ...this.#entry, index: 1, onFloor: true };
    history.pushState(this.#entry, '');
  }

  /** The browser went back or forth, by itself or because `#travel` asked. */
  #arrive(entry: Entry | null): void {
    const distance = entry ? this.#entry.index - entry.index : 0;
    const ours = this.#travelling;
    const handle = ours ? undefined : this.#options.backHandlers.at(-1);
    this.#travelling = false;
    if (handle && distance !== 0) {
      this.#travel(distance);
      handle();
    } else if (distance !== 0 && !ours && entry?.stay === this.#entry.stay && this.#lostBy(entry.view)) {
      // Several steps at once go past the page that would have asked.
      this.#travel(distance);
      void this.#leaveTo(() => entry.view);
    } else {
      if (!ours && this.#entry.onFloor && entry?.index === 0) history.back();
      this.#showEntry(entry);
      this.#goOn();
    }
  }

  #showEntry(entry: Entry | null): void {
    const { stay, index } = this.#entry;
    if (entry?.stay === stay) {
      this.#entry = entry;
      this.#show(entry.view, 'replace', entry.pushed);
    } else {
      this.#entry = { ...this.#entry, index: entry?.index ?? index + 1 };
      this.#show(this.#viewAt(entry ? '/' : addressed()), 'replace');
    }
  }
}

export const appNavigatorProvider = service('appNavigator', (ref) => {
  const navigator = new AppNavigator({
    redirect: (path) => redirect(path, ref.read(redirectSignalsProvider)),
    backHandlers: ref.read(backHandlersProvider),
    unsavedWork: ref.read(unsavedWorkProvider),
    hasDialogs: () => ref.read(openModalsProvider).some(({ phase }) => phase === 'open'),
    dropDialogs: () => dropModals(ref),
    // What a menu offers is for the page that it was opened on.
    leavePage: () => ref.set(openMenuProvider, undefined),
    leaveShop: () => {
      for (const { interrupt } of ref.read(unsavedWorkProvider)) interrupt?.();
      dropModals(ref);
      ref.set(snackProvider, undefined);
    },
  });
  ref.onDispose(navigator.start());
  ref.listen(redirectSignalsProvider, () => navigator.recheck());
  return navigator;
});

/** The location in the address bar. Two slashes at its start would name another host. */
function addressed(): string {
  return location.pathname.replace(/^\/+/, '/') + location.search;
}
