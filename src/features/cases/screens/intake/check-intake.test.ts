/*
 * Changes one valid form a little in each case and compares which fields `checkIntake` reports.
 * The comparison includes their order, so it also fixes the order in which problems are listed.
 */
import { expect, it } from 'vitest';
import { problemMessages } from '#core/ui/form/form-problems.ts';
import {
  emptyDevice,
  emptyIntake,
  type IntakeDeviceDraft,
  type IntakeFormState,
} from '../../data/intake/intake-form-state.ts';
import { checkIntake } from './check-intake.ts';

/**
 * A fixed time for the cases around `promisedAt`, which are counted back from it.
 */
const now = Date.UTC(2026, 2, 2, 10);
const device = { ...emptyDevice(), categoryId: 'phones', problemLabels: ['Écran cassé'] };
const fine: IntakeFormState = { ...emptyIntake(), phone: '0555 12 34 56', name: 'Amel', devices: [device] };

/** The fields that have to be corrected. */
function wrongFields(form: IntakeFormState, consentRequired = false): string[] {
  // Only the keys matter here, so each message is rendered as an empty text. Problems inside a
  // list have a path as key, such as `devices.1.serial`.
  return [...problemMessages(() => '', checkIntake(form, { now, consentRequired })).keys()];
}
/**
 * The valid device comes first and the changed one second, so a reported path must contain index 1
 * and not merely the first place.
 */
const hasDevice = (changes: Partial<IntakeDeviceDraft>) => ({ devices: [device, { ...device, ...changes }] });

// Several rows sit on either side of a rule: 30 minutes ago passes and 61 fails, and an estimate
// of 0 passes where a deposit of 0 does not. Too many devices give one problem for the whole list,
// not one per device.
it.each<[string, Partial<IntakeFormState>, string[]]>([
  ['all that is needed', {}, []],
  ['nobody', { phone: '', name: ' A ' }, ['phone', 'name']],
  ['a customer of the shop', { phone: '', name: '', customerId: 'amel' }, []],
  ['the main number again', { secondPhone: '+213555123456' }, ['secondPhone']],
  ['a blacklisted customer', { customerId: 'amel', blacklisted: true }, ['blacklistAcknowledged']],
  ['the same, taken on', { customerId: 'amel', blacklisted: true, blacklistAcknowledged: true }, []],
  ['21 devices', { devices: Array(21).fill(device) }, ['devices']],
  ['no fault', hasDevice({ problemLabels: [], problemText: ' x ' }), ['devices.1.problemText']],
  ['a fault of the list', hasDevice({ problemLabels: ['x'], problemIds: ['1'] }), []],
  ['too much to say', hasDevice({ problemText: 'x'.repeat(990) }), ['devices.1.problemText']],
  ['a long serial number', hasDevice({ serial: '1'.repeat(65) }), ['devices.1.serial']],
  ['half a pattern', hasDevice({ secretType: 'pattern', secretValue: '1-2' }), ['devices.1.secretValue']],
  ['no pattern', hasDevice({ secretType: 'pattern' }), []],
  ['a deposit of nothing', { deposit: '0', estimatedPrice: '0' }, ['deposit']],
  ['a barcode', { deposit: '6130001234567', estimatedPrice: '6130001234567' }, ['estimatedPrice', 'deposit']],
  ['no amounts', { deposit: '1.500,00', estimatedPrice: 'deux mille' }, ['estimatedPrice', 'deposit']],
  ['half an hour ago', { promisedAt: now - 30 * 60_000 }, []],
  ['an hour ago', { promisedAt: now - 61 * 60_000 }, ['promisedAt']],
])('%s', (_case, changes, fields) => {
  expect(wrongFields({ ...fine, ...changes })).toEqual(fields);
});

// The other cases leave `consentRequired` at false, so the missing consent of the valid form shows
// up only here.
it('asks for consent where the shop does', () => {
  expect(wrongFields(fine, true)).toEqual(['consent']);
});
