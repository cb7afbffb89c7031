/*
 * Checks how the open pages change when one opens, pushes, closes or locks, without drawing
 * anything. The two helpers pass one state on to the next, so each test builds its situation as a
 * chain and compares the results. In a view, stack holds the pages of a branch and over the
 * full-screen pages above them.
 */
import { expect, it } from 'vitest';
import { placeOf } from './routes/locate.ts';
import {
  mountedPages,
  newPage,
  nothingOpened,
  type Opened,
  opening,
  popping,
  pushing,
  showing,
  type View,
} from './view.ts';

const go = (opened: Opened, url: string) => showing(opened, opening(opened, placeOf(url)));
/**
 * The last argument is true for a place that belongs to no branch.
 */
const push = (opened: Opened, url: string) =>
  showing(opened, pushing(opened.view, newPage(url), placeOf(url).branch === undefined));
/**
 * Leaves out the ids, so that expectations can be written as plain URLs: first the stack, then
 * what lies over it.
 */
const urls = ({ stack, over }: View) => [stack.map(({ url }) => url), over.map(({ url }) => url)];

it('keeps the other branches as they were left', () => {
  const customer = push(go(nothingOpened, '/customers'), '/customers/C1');
  const parts = go(customer, '/parts');
  // Checks only that the pages of both branches are among the mounted ones; their order is left
  // open.
  expect(mountedPages(parts)).toEqual(expect.arrayContaining([...customer.view.stack, ...parts.view.stack]));
});

it('keeps the pages that lead to a location, and the one whose query alone changes', () => {
  const first = go(nothingOpened, '/cases/C1?tab=notes');
  const sameCase = go(first, '/cases/C1?tab=photos');
  // Equal ids mean that these are still the same pages, although the URL of the upper one now says
  // photos.
  expect(sameCase.view.stack.map(({ id }) => id)).toEqual(first.view.stack.map(({ id }) => id));
  expect(urls(sameCase.view)).toEqual([['/cases', '/cases/C1?tab=photos'], []]);
  const otherCase = go(first, '/cases/C2');
  // The list page must be the very same object, while another case gets a page with a new id.
  expect(otherCase.view.stack[0]).toBe(first.view.stack[0]);
  expect(otherCase.view.stack[1]?.id).not.toBe(first.view.stack[1]?.id);
});

it('opens what is pushed from a full-screen page on top of it', () => {
  const quote = push(go(nothingOpened, '/cases'), '/quotes/Q1');
  const customer = push(quote, '/customers/C1');
  // The customer lands in over and not in the stack, because the quote already covers the branch.
  // Going back then gives the view with the quote alone.
  expect(urls(customer.view)).toEqual([['/cases'], ['/quotes/Q1', '/customers/C1']]);
  expect(popping(customer.view)).toEqual(quote.view);
});

it('always leaves a page to come back to, except outside the shop', () => {
  // Nothing was open before, yet "/" is put under the quotes.
  expect(urls(go(nothingOpened, '/quotes').view)).toEqual([['/'], ['/quotes']]);
  // Undefined means that there is nothing to go back to, as on the dashboard and the lock.
  expect(popping(go(nothingOpened, '/').view)).toBeUndefined();
  expect(popping(go(nothingOpened, '/lock').view)).toBeUndefined();
});

it('closes every page of the shop when the app is locked', () => {
  const busy = push(go(go(nothingOpened, '/customers'), '/cases/C1'), '/cases/new');
  // Pages of two branches were open before. The exact comparison fails if any of them stays
  // mounted behind the lock.
  expect(mountedPages(go(busy, '/lock')).map(({ url }) => url)).toEqual(['/lock']);
});
