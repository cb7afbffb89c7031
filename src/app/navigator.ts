import { sameValue } from '#core/data/same-value.ts';
import { type Handlers, presentHandler } from '#core/navigation/handlers.ts';
import { backHandlersProvider, type Navigator } from '#core/navigation/navigator.ts';
import {
  interruptionsProvider,
  type UnsavedWork,
  unsavedWorkProvider,
} from '#core/navigation/unsaved-work.ts';
import { service } from '#core/providers/index.ts';
import { snackProvider } from '#core/ui/feedback/snack.ts';
import { openMenuProvider } from '#core/ui/menu/open-menu.ts';
import { dropModals, openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { askBeforeClosing } from '#platform/closing-window.ts';
import { HistorySteps } from './history-steps.ts';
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

/** The state of one entry in the browser's history. */
interface Entry {
  readonly view: View;
  readonly index: number;
  /** Whether its top page was pushed from the entry before, so that closing the page means going back. */
  readonly pushed: boolean;
  /** Changes with each sign-out or lock, so that earlier entries of the history cannot be shown again. */
  readonly stay: string;
  /** Whether this is the copy of the app's first entry that `#layFloor` adds. */
  readonly onFloor?: boolean;
}

interface Visit {
  readonly extra: unknown;
  readonly leave: (result: unknown) => void;
  result?: unknown;
}

interface Leaving {
  readonly write?: 'push' | 'replace';
  /** Pages whose unsaved input the user has agreed to lose. */
  readonly givenUp?: readonly UnsavedWork['pageId'][];
  /** Set if all open pages have to close. Called once the user has agreed. */
  readonly closeAll?: () => void;
}

interface Options {
  /** The location to show instead of a path. Undefined if the path itself can be shown. */
  redirect: (path: string) => string | undefined;
  /** Handlers that take the back button before the page does. */
  backHandlers: Handlers;
  unsavedWork: readonly UnsavedWork[];
  hasDialogs: () => boolean;
  /** Closes all dialogs, because they belong to the page that they were opened on. */
  dropDialogs: () => void;
  /** Called when another page is shown. */
  leavePage: () => void;
  /** Called when the user signs out or the app is locked. Everything else that shows the shop must close. */
  leaveShop: () => void;
}

/**
 * Keeps the open pages in step with the browser's history: a stack of pages for each branch of the navigation, and
 * pages that cover the shell. Redirects run before a page is shown.
 */
class AppNavigator implements Navigator {
  readonly #options: Options;
  readonly #watchers = new Set<() => void>();
  readonly #visits = new Map<string, Visit>();
  #opened = nothingOpened;
  #entry: Entry = { view: nothingOpened.view, index: 0, pushed: false, stay: crypto.randomUUID() };
  readonly #steps = new HistorySteps();

  constructor(options: Options) {
    this.#options = options;
  }

  /** Restores the pages after a reload, or opens the location in the address bar. */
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

  /** The pages that are open now. The object is a new one after each change. */
  readonly opened = (): Opened => this.#opened;

  readonly subscribe = (changed: () => void): (() => void) => {
    this.#watchers.add(changed);
    return () => this.#watchers.delete(changed);
  };

  isShown(pageId: string): boolean {
    return topOf(this.#opened.view)?.id === pageId;
  }

  /** The data that was passed when a page was pushed. */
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
      this.#steps.add(() => {
        const page = newPage(url);
        this.#visits.set(page.id, { extra, leave: (result) => resolve(result as T | undefined) });
        this.#show(pushing(this.#opened.view, page, locate(url)?.branch === undefined), 'push', true);
      });
    });
  }

  replace(url: string): void {
    this.#steps.add(() => {
      const below = popping(this.#opened.view);
      const view = below && pushing(below, newPage(url), locate(url)?.branch === undefined);
      this.#show(view ?? this.#viewAt(url), 'replace', this.#entry.pushed);
    });
  }

  leaveFor(url: string): void {
    this.#steps.add(() => {
      const view = this.#viewAt(url);
      const opener = this.#entry.pushed ? popping(this.#opened.view) : undefined;
      if (sameValue(view, opener)) this.#steps.travel(-1);
      else this.#show(view, 'replace');
    });
  }

  pop(result?: unknown): void {
    const page = topOf(this.#opened.view);
    this.#steps.add(() => {
      const { view } = this.#opened;
      const below = popping(view);
      if (!page || !below || topOf(view)?.id !== page.id) return;
      const visit = this.#visits.get(page.id);
      if (visit) visit.result = result;
      if (this.#entry.pushed) this.#steps.travel(-1);
      else this.#show(below, 'replace');
    });
  }

  back(): void {
    if (this.#steps.isTravelling) return;
    const handle = presentHandler(this.#options.backHandlers);
    if (handle) handle();
    else this.pop();
  }

  async beginAnew(change: () => void): Promise<void> {
    const place = placeOf(topOf(this.#opened.view)?.url ?? '/');
    await this.#leaveTo(() => opening(nothingOpened, place), { write: 'replace', closeAll: change });
  }

  /** Shows a branch with its pages as they were left. */
  switchTo(branch: number, path: string): void {
    void this.#leaveTo(() => {
      const { view, stacks } = this.#opened;
      const stack = branch === view.branch ? undefined : stacks[branch];
      return stack ? { branch, stack, over: [] } : this.#viewAt(path);
    });
  }

  /** Runs the redirects again after something they depend on has changed. */
  recheck(): void {
    this.#steps.add(() => this.#show(this.#entry.view, 'replace', this.#entry.pushed));
  }

  /**
   * Opens another view. If that would lose unsaved input, it first shows the page with the input and asks. Resolves to
   * whether the view was opened.
   */
  #leaveTo(target: () => View, { write = 'push', givenUp = [], closeAll }: Leaving = {}): Promise<boolean> {
    return new Promise((resolve) => {
      const open = (view: View) => {
        this.#dropDialogs();
        this.#show(view, write);
      };
      this.#steps.add(() => {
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

  /** Unsaved input on a page that would close if this view were opened. */
  #lostBy(
    view: View,
    givenUp: Leaving['givenUp'] = [],
    stacks = this.#opened.stacks,
  ): UnsavedWork | undefined {
    const kept = mountedPages(showing({ view, stacks }, view)).map(({ id }) => id);
    const settled = new Set([...givenUp, ...kept]);
    // A page that was closed stays in sight until the next one is loaded, but nobody is asked about it again.
    const open = new Set([undefined, ...mountedPages(this.#opened).map(({ id }) => id)]);
    return this.#options.unsavedWork.findLast(({ pageId }) => open.has(pageId) && !settled.has(pageId));
  }

  #dropDialogs(): void {
    if (this.#options.hasDialogs()) this.#options.dropDialogs();
  }

  #viewAt(url: string): View {
    return opening(this.#opened, placeOf(url));
  }

  /** Shows a view, or the one that redirects lead to. */
  #show(wanted: View, write: 'push' | 'replace', pushed = false): void {
    const asked = topOf(wanted)?.url ?? '/';
    const target = settle(asked, this.#options.redirect);
    // The entry keeps the requested location while the app starts, to show it as soon as possible.
    const waits = target === startingPath;
    const view = waits || target === asked ? wanted : this.#viewAt(target);
    const last = this.#entry;
    const adds = write === 'push' && !sameValue(view, last.view);
    const leavesShop = view.stack.length === 0 && last.view.stack.length > 0;
    // Leaving the shop closes them as well, once what was typed is kept: that depends on whether a question stands.
    if (view !== wanted && !leavesShop) this.#dropDialogs();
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

  /**
   * Adds a copy of the app's first history entry, so that the back button cannot leave the app without closing dialogs
   * or asking about unsaved input. This needs a touch by the user, because browsers skip entries that were added
   * before.
   */
  #layFloor(): void {
    if (this.#steps.isTravelling || this.#entry.index > 0) return;
    this.#entry = { ...this.#entry, index: 1, onFloor: true };
    history.pushState(this.#entry, '');
  }

  /** Handles an arrival in the history, caused by the user or by the app itself. */
  #arrive(entry: Entry | null): void {
    const distance = entry ? this.#entry.index - entry.index : 0;
    const ours = this.#steps.arrive();
    const handle = ours ? undefined : presentHandler(this.#options.backHandlers);
    if (handle && distance !== 0) {
      this.#steps.travel(distance);
      handle();
    } else if (distance !== 0 && !ours && entry?.stay === this.#entry.stay && this.#lostBy(entry.view)) {
      // Going back several steps at once can pass a page with unsaved input. So return there, and ask first.
      this.#steps.travel(distance);
      void this.#leaveTo(() => entry.view);
    } else {
      if (!ours && this.#entry.onFloor && entry?.index === 0) history.back();
      this.#showEntry(entry);
      this.#steps.goOn();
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
    // An open menu belongs to the page that it was opened on.
    leavePage: () => ref.set(openMenuProvider, undefined),
    leaveShop: () => {
      for (const { interrupt } of ref.read(unsavedWorkProvider)) interrupt?.();
      ref.set(interruptionsProvider, (times) => times + 1);
      dropModals(ref);
      ref.set(snackProvider, undefined);
    },
  });
  ref.onDispose(navigator.start());
  ref.listen(redirectSignalsProvider, () => navigator.recheck());
  return navigator;
});

/**
 * The location in the address bar. Several slashes at its start are reduced to one, because `//name` would mean another
 * host.
 */
function addressed(): string {
  return location.pathname.replace(/^\/+/, '/') + location.search;
}
