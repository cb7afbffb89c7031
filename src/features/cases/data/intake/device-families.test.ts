/*
 * Checks how a device draft changes with its category: which codes survive a move, and which
 * drafts receive the default category.
 */
import { expect, it } from 'vitest';
import { text } from '#core/l10n/text.ts';
import { withCategory, withDefaultCategory } from './device-families.ts';
import { emptyDevice, emptyIntake } from './intake-form-state.ts';

const name = text('', '', '');
const phone = { id: 'phones', icon: 'phone', name };
const treadmill = { id: 'treadmills', icon: 'treadmill', name };

it("drops what a treadmill cannot have, and keeps the staff's own words", () => {
  // `charger`, `sim` and `cracked_screen` belong to the standard family alone and are dropped.
  // `dent` is known to both families, `clé USB` and `autocollants` to neither, so they stay.
  const device = {
    ...withCategory(emptyDevice(), phone),
    accessories: ['charger', 'clé USB', 'sim'],
    condition: ['cracked_screen', 'dent', 'autocollants'],
    secretType: 'pin',
    secretValue: '2580',
  } as const;
  expect(withCategory(device, treadmill)).toMatchObject({
    categoryId: 'treadmills',
    accessories: ['clé USB'],
    condition: ['dent', 'autocollants'],
    secretType: null,
    secretValue: '',
  });
  // Another category with the same icon is the same family: nothing but the id changes.
  expect(withCategory(device, { ...phone, id: 'tablets' })).toEqual({ ...device, categoryId: 'tablets' });
});

it('gives the first category to devices without one', () => {
  const form = { ...emptyIntake(), devices: [withCategory(emptyDevice(), treadmill), emptyDevice()] };
  const filled = withDefaultCategory(form, [phone, treadmill]);
  expect(filled.devices.map(({ categoryId }) => categoryId)).toEqual(['treadmills', 'phones']);
  // `toBe` asks for the very same object, so an unchanged form does not look like an edit.
  expect(withDefaultCategory(filled, [treadmill])).toBe(filled);
});
