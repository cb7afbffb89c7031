/*
 * Checks that the stored fault text of a device is split into picked labels and typed words, and
 * that `problemSummary` joins them to the same text again.
 */
import { expect, it } from 'vitest';
import type { CaseDevice } from '../detail/case-device.ts';
import { problemSummary } from '../intake/intake-form-state.ts';
import { draftOfDevice } from './device-draft.ts';

/**
 * The last fault has no id, so it is recognised by its label alone. The others count only if the
 * device stores their id.
 */
const problems = [
  { id: 'screen', label: { fr: 'Écran cassé', en: 'Broken screen', ar: 'شاشة مكسورة' } },
  { id: 'battery', label: { fr: 'Batterie', en: 'Battery', ar: 'بطارية' } },
  { label: { fr: 'Ne charge pas', en: 'Not charging', ar: 'لا يشحن' } },
];

// With `gone` no longer offered, the label already cut off is put back and the whole text counts
// as typed.
it.each([
  ['picked and written', 'Écran cassé, Batterie, en haut', ['screen', 'battery'], 'en haut'],
  ['picked from what the app suggests', 'Ne charge pas, Écran cassé, en haut', ['screen'], 'en haut'],
  ['picked in another language', 'شاشة مكسورة', ['screen'], ''],
  ['written over since', 'Vitre fendue', ['screen'], 'Vitre fendue'],
  ['picked from what the shop no longer lists', 'Écran cassé, Rayé', ['screen', 'gone'], 'Écran cassé, Rayé'],
  ['written', 'Ne charge plus', [], 'Ne charge plus'],
])('tells what was %s', (_, reportedProblem, reportedProblemIds, written) => {
  const device = { reportedProblem, reportedProblemIds } as unknown as CaseDevice;
  const draft = draftOfDevice(device, problems);
  expect(draft.problemText).toBe(written);
  expect(problemSummary(draft)).toBe(reportedProblem);
});
