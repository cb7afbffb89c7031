import { expect, it } from 'vitest';
import { isAwaited } from './quote-versions.ts';

it.each<[says: string, status: 'proposed' | 'accepted', laterOf: string | undefined, awaited: boolean]>([
  ['the price on offer', 'proposed', undefined, true],
  ['one with a later price for the same device', 'proposed', 'phone', false],
  ['one with a later price for another device', 'proposed', 'laptop', true],
  ['an accepted one', 'accepted', undefined, false],
])('knows whether %s awaits an answer', (_, status, laterOf, awaited) => {
  const version = { id: 'v1', caseItemId: 'phone', version: 1, amount: 1, status };
  const later = laterOf ? [{ ...version, id: 'v2', caseItemId: laterOf, version: 2 }] : [];
  expect(isAwaited(version, [version, ...later])).toBe(awaited);
});
