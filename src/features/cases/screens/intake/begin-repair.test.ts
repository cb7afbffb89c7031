/*
 * Checks when starting an intake asks before it replaces an unfinished one. A fake navigator
 * records the opened paths, and a fake store returns the draft of each case.
 */
import { expect, it } from 'vitest';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { Container, override } from '#core/providers/index.ts';
import { closeModal, openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { intakeDraftStoreProvider } from '../../data/intake/intake-draft.ts';
import { emptyIntake } from '../../data/intake/intake-form-state.ts';
import { beginRepair } from './begin-repair.ts';

// A draft for a new customer has a null id, which differs from `amel` and therefore asks too.
it.each([
  { left: undefined, asks: false },
  { left: { customerId: 'amel' }, asks: false },
  { left: { customerId: 'karim' }, asks: true },
  { left: { customerId: null, name: 'Zoubida' }, asks: true },
])('asks before an intake for Amel takes the place of $left', async ({ left, asks }) => {
  const opened: string[] = [];
  const load = async () => left && { ...emptyIntake(), ...left };
  const container = new Container([
    override(navigatorProvider, () => ({ push: async (path: string) => void opened.push(path) }) as never),
    override(intakeDraftStoreProvider, () => ({ load }) as never),
  ]);
  // Not awaited yet: where a question is asked, this promise settles only after the modal is
  // closed below.
  const beginning = beginRepair(container, 'amel');
  if (asks) {
    await expect.poll(() => container.read(openModalsProvider).length).toBe(1);
    // Answers with a refusal, so no path may be recorded.
    closeModal(container, container.read(openModalsProvider)[0]!.id, false);
  }
  await beginning;
  expect(opened).toEqual(asks ? [] : ['/cases/new?customer=amel']);
  await container.dispose();
});
