/*
 * Follows one set of picks while the kind of device and the language change, since picks are kept
 * as names in whichever language was shown.
 */
import { expect, it } from 'vitest';
import { isPicked, offeredProblems, usualProblems, withToggled } from './problem-picks.ts';

const screen = { fr: 'Écran cassé', en: 'Broken screen', ar: 'شاشة مكسورة' };
const keys = { fr: 'Touches', en: 'Keys', ar: 'الأزرار' };
const known = [
  { id: 'phone-screen', label: screen, deviceCategoryId: 'phone' },
  { id: 'tablet-screen', label: screen, deviceCategoryId: 'tablet' },
  { id: 'keys', label: keys, deviceCategoryId: 'laptop' },
];

it('shows a fault that was picked for another kind of device until it is unticked, with all that counts it', () => {
  let picks = { problemIds: [] as readonly string[], problemLabels: [] as readonly string[] };
  picks = withToggled(picks, known[0]!, { name: 'Écran cassé', known });
  picks = withToggled(picks, known[2]!, { name: 'Keys', known });
  expect(picks.problemIds).toEqual(['phone-screen', 'keys']);
  // For a tablet only the tablet's screen fault is usual. It already covers the picked "Écran
  // cassé", so just "Keys" is added behind it.
  const offered = offeredProblems(picks, usualProblems({ categoryId: 'tablet' }, known), known, []);
  expect(offered.map(({ id }) => id)).toEqual(['tablet-screen', 'keys']);
  expect(offered.every(({ label }) => isPicked(picks, label))).toBe(true);
  // Unticking by the tablet's entry also removes the phone's id, because both faults share a name.
  picks = withToggled(picks, offered[0]!, { name: 'شاشة مكسورة', known });
  expect(picks).toEqual({ problemIds: ['keys'], problemLabels: ['Keys'] });
});
