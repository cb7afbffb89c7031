import type { Place } from './routes/locate.ts';
import { pathOf } from './routes/redirects.ts';

/** An open page. Its id keeps its screen mounted for as long as it is in a stack. */
export interface Page {
  readonly id: string;
  readonly url: string;
}

/** The pages of one history entry: the one on top, and those below it. */
export interface View {
  readonly branch: number;
  /** The pages of the branch. Empty where nothing of the shop may be visible, as on the lock screen. */
  readonly stack: readonly Page[];
  /** Pages that cover the shell, such as forms. */
  readonly over: readonly Page[];
}

/** All pages that stay mounted: those of the current view, and those of the other branches. */
export interface Opened {
  readonly view: View;
  readonly stacks: readonly (readonly Page[] | undefined)[];
}

export const nothingOpened: Opened = { view: { branch: 0, stack: [], over: [] }, stacks: [] };

export function newPage(url: string): Page {
  return { id: crypto.randomUUID(), url };
}

export function topOf({ stack, over }: View): Page | undefined {
  return over.at(-1) ?? stack.at(-1);
}

/** Opens a location instead of the current one. Open pages on the way to it are kept. */
export function opening({ view, stacks }: Opened, place: Place): View {
  const over = reuse(view.over, place.over);
  if (place.outsideShop) return { branch: 0, stack: [], over };
  if (place.branch === undefined) {
    return { branch: view.branch, stack: view.stack.length > 0 ? view.stack : [newPage('/')], over };
  }
  return { branch: place.branch, stack: reuse(stacks[place.branch], place.stack), over };
}

/** Puts a page on top of the view. */
export function pushing(view: View, page: Page, coversShell: boolean): View {
  return coversShell || view.over.length > 0
    ? { ...view, over: [...view.over, page] }
    : { ...view, stack: [...view.stack, page] };
}

/** The view without its top page. Undefined if that is the last one. */
export function popping({ branch, stack, over }: View): View | undefined {
  if (stack.length + over.length < 2) return undefined;
  return over.length > 0
    ? { branch, stack, over: over.slice(0, -1) }
    : { branch, stack: stack.slice(0, -1), over };
}

/** The view with an open page on top, without the pages above it. */
export function returning({ view, stacks }: Opened, id: string): View {
  const upToIt = (pages: readonly Page[]) => pages.slice(0, pages.findIndex((page) => page.id === id) + 1);
  const branch = stacks.findIndex((stack) => stack?.some((page) => page.id === id));
  return branch < 0
    ? { ...view, over: upToIt(view.over) }
    : { branch, stack: upToIt(stacks[branch] ?? []), over: [] };
}

/** The open pages after a view is shown. Other branches stay open, unless nothing of the shop may remain. */
export function showing({ stacks }: Opened, view: View): Opened {
  if (view.stack.length === 0) return { view, stacks: [] };
  const next = [...stacks];
  next[view.branch] = view.stack;
  return { view, stacks: next };
}

export function mountedPages({ view, stacks }: Opened): readonly Page[] {
  return [...stacks.flatMap((stack) => stack ?? []), ...view.over];
}

function reuse(pages: readonly Page[] = [], urls: readonly string[]): Page[] {
  const differs = urls.findIndex((url, index) => pathOf(url) !== pathOf(pages[index]?.url ?? ''));
  const kept = differs < 0 ? urls.length : differs;
  return urls.map((url, index) => {
    const page = pages[index];
    if (!page || index >= kept) return newPage(url);
    return index === urls.length - 1 ? { ...page, url } : page;
  });
}
