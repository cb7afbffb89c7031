/*
 * Tests the list of open modals without drawing any. Each test gets its own container and opens
 * modals with `showModal`. It then calls `forgetModal` itself, which in the app happens when the
 * closing animation ends.
 */
import { createElement } from 'react';
import { expect, it } from 'vitest';
import { Container } from '#core/providers/index.ts';
import { closeModal, dropModals, forgetModal, openModalsProvider } from './open-modals.ts';
import { showModal } from './show-modal.ts';

function start() {
  const container = new Container();
  const open = () => container.read(openModalsProvider);
  return {
    container,
    open,
    idOf: (content: string) => open().find((modal) => modal.content === content)!.id,
  };
}

it('gives what the modal was closed with, once', async () => {
  const { container, open, idOf } = start();
  const answer = showModal<string>(container, 'question');
  const id = idOf('question');
  closeModal(container, id, 'yes');
  // By now the phase is 'leaving', so this call returns before it settles anything.
  closeModal(container, id, 'no');
  expect(await answer).toBe('yes');
  forgetModal(container, id);
  expect(open()).toEqual([]);
});

it('keeps a modal that closed under another in its place, or the upper one would start anew', () => {
  const { container, open, idOf } = start();
  const [lower, upper] = ['lower', 'upper'].map((content) => {
    void showModal(container, content);
    return idOf(content);
  }) as [string, string];
  closeModal(container, lower);
  // The list is only cut after the last modal that has not left. With the phases 'left' and 'open'
  // that keeps both; once the upper one has left too, nothing remains.
  forgetModal(container, lower);
  expect(open().map(({ content }) => content)).toEqual(['lower', 'upper']);
  closeModal(container, upper);
  forgetModal(container, upper);
  expect(open()).toEqual([]);
});

it('opens a dialog once, though its button is pressed twice', async () => {
  const { container, open } = start();
  // An element rather than a string, because only elements of the same type count as pressed
  // twice.
  const ask = () => showModal(container, createElement('form'));
  void ask();
  expect(await ask()).toBeUndefined();
  expect(open()).toHaveLength(1);
  closeModal(container, open()[0]!.id);
  // The first dialog is already leaving, so the same content may open again.
  void ask();
  expect(open()).toHaveLength(2);
});

it('gives nothing to whoever waits for modals that are dropped', async () => {
  const { container, open } = start();
  const answers = [showModal(container, 'lower'), showModal(container, 'upper')];
  dropModals(container);
  expect(open()).toEqual([]);
  expect(await Promise.all(answers)).toEqual([undefined, undefined]);
});
