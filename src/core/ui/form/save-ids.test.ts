import { expect, it } from 'vitest';
import { SaveIds } from './save-ids.ts';

it('books a payment once however often it is sent, and the next one as another', () => {
  const ids = new SaveIds<{ amount: number }>();
  const first = ids.idOf({ amount: 500 });
  const corrected = ids.idOf({ amount: 600 });
  expect(corrected).not.toBe(first);
  expect(ids.idOf({ amount: 500 })).toBe(first);
  ids.saved();
  expect(ids.idOf({ amount: 500 })).not.toBe(first);
});
