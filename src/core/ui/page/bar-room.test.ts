import { expect, it } from 'vitest';
import { barRoom, isTooLongForBar, leastTitleWidth } from './bar-room.ts';

// In the last case 319 - 56 - 120 leaves 143 pixels, which is two slots of 48, and the fixed
// control takes one. One more pixel would give a third slot.
it.each([
  ['a phone with sync and account', { width: 360, hasBack: false, fixed: 2 }, 2],
  ['a small phone whose bar is full', { width: 320, hasBack: true, fixed: 5 }, 0],
  [
    'a title with a long word',
    { width: 390, hasBack: true, fixed: 2, title: leastTitleWidth('Synchronisation') },
    2,
  ],
  [
    'a title with its count',
    { width: 390, hasBack: true, fixed: 3, title: leastTitleWidth('À envoyer', 6) },
    1,
  ],
  ['one pixel short of a slot', { width: 56 + 120 + 48 * 3 - 1, hasBack: true, fixed: 1 }, 1],
])('%s has room for %#', (_name, content, room) => {
  expect(barRoom(content)).toBe(room);
});

// Lines hold 13 letters, and a longer word gets its own. “Hamza Benmohamed” has 16, so saying it
// twice takes four lines.
it.each([
  ['Pannes et modèles fréquents', false],
  ['Appareils & synchronisation', false],
  ['Modifier le devis · DEV-000051', false],
  ['Hamza Benmohamed Benabderrahmane', false],
  ['الأعطال والطُرز الأكثر تكرارًا', false],
  ['Hamza Benmohamed Hamza Benmohamed', true],
  ['Mohamed El Amine Bensalah Ould Abdelkader', true],
])('knows whether “%s” has more than three lines', (title, isLong) => {
  expect(isTooLongForBar(title)).toBe(isLong);
});
