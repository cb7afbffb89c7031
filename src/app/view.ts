import type { Place } from './routes/locate.ts';
import { pathOf } from './routes/redirects.ts';

/** One opened page. It keeps its id, and with it its screen, for as long as it stands in a stack. */
export interface Page {
  readonly id: string;
  readonly url: string;
}

/** What one entry of the browser's history shows: the page on top, and those that leaving it leads back to. */
export interface View {
  readonly branch: number;
  /** The branch's pages; empty only where nothing of the shop may show, as on the lock screen. */
  readonly stack: readonly Page[];
  /** The pages that cover the shell. */
  readonly over: readonly Page[];
}

/** Every page that stays mounted: those of the view, and the other branches as they were left. */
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

/** A location in place of what is shown. Pages that lead to it and are open already stay as they are. */
export function opening({ view, stacks }: Opened, place: Place): View {
  const over = reuse(view.over, place.over);
  if (place.outsideShop) return { branch: 0, stack: [], over };
  if (place.branch === undefined) {
    return { branch: view.branch, stack: view.stack.length > 0 ? view.stack : [newPage('/')], over };
  }
  return { branch: place.branch, stack: reuse(stacks[place.branch], place.stack), over };
}

/** A page on top of what is shown. */
export function pushing(view: View, page: Page, coversShell: boolean): View {
  return coversShell || view.over.length > 0
    ? { ...view, over: [...view.over, page] }
    : { ...view, stack: [...view.stack, page] };
}

/** What stays when the page on top leaves; nothing when it is the last one. */
export function popping({ branch, stack, over }: View): View | undefined {
  if (stack.length + over.length < 2) return undefined;
  return over.length > 0
    ? { branch, stack, over: over.slice(0, -1) }
    : { branch, stack: stack.slice(0, -1), over };
}

/** An open page and those below it, without what lies on it. */
export function returning({ view, stacks }: Opened, id: string): View {
  const upToIt = (pages: readonly Page[]) => pages.slice(0, pages.findIndex((page) => page.id === id) + 1);
  const branch = stacks.findIndex((stack) => stack?.some((page) => page.id === id));
  return branch < 0
    ? { ...view, over: upToIt(view.over) }
    : { branch, stack: upToIt(stacks[branch] ?? []), over: [] };
}

/** The other branches stay open, unless nothing of the shop may remain. */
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
