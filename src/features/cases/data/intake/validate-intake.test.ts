/*
 * Checks the rules for an intake and the form in which it is handed over for saving. Each case of
 * the table changes a few fields of one valid intake and lists the errors that must follow, so an
 * unexpected extra error fails as well. Two further tests cover consent, the steps of the form,
 * and the stored shape that `intakeSubmission` builds.
 */
import { expect, it } from 'vitest';
import {
  emptyDevice,
  emptyIntake,
  type IntakeDeviceDraft,
  type IntakeFormState,
} from './intake-form-state.ts';
import { intakeSubmission } from './intake-submission.ts';
import { type IntakeError, stepOfError, validateIntake } from './validate-intake.ts';

/**
 * A fixed time, so that the limit for promises can be tested to the minute: 30 minutes ago passes,
 * 61 do not.
 */
const now = Date.UTC(2026, 2, 2, 10);
const device = { ...emptyDevice(), categoryId: 'phones', problemLabels: ['Écran cassé'] };
const fine: IntakeFormState = { ...emptyIntake(), phone: '0555 12 34 56', name: 'Amel', devices: [device] };

const errorsOf = (form: IntakeFormState, consentRequired = false) => [
  ...validateIntake(form, { now, consentRequired }),
];
/**
 * Puts the changed device second, behind a valid one, which is why the errors read `items.1`: the
 * index counts from 0.
 */
const hasDevice = (changes: Partial<IntakeDeviceDraft>) => ({ devices: [device, { ...device, ...changes }] });

// The errors are compared as a list, so they must come in the order in which `validateIntake`
// checks. In 'too much to say' the 990 letters alone would fit, but the label and the comma before
// them add 13, and 1003 is over the limit of 1000.
it.each<[string, Partial<IntakeFormState>, IntakeError[]]>([
  ['all that is needed', {}, []],
  ['nobody', { phone: '', name: ' A ' }, ['customer.phone', 'customer.name']],
  ['a customer of the shop', { phone: '', name: '', customerId: 'amel' }, []],
  ['the main number again', { secondPhone: '+213555123456' }, ['customer.second_phone']],
  ['a blacklisted customer', { customerId: 'amel', blacklisted: true }, ['customer.blacklist']],
  ['the same, taken on', { customerId: 'amel', blacklisted: true, blacklistAcknowledged: true }, []],
  ['21 devices', { devices: Array(21).fill(device) }, ['items']],
  ['no fault', hasDevice({ problemLabels: [], problemText: ' x ' }), ['items.1.reported_problem']],
  ['a fault of the list', hasDevice({ problemLabels: ['x'], problemIds: ['1'] }), []],
  ['too much to say', hasDevice({ problemText: 'x'.repeat(990) }), ['items.1.reported_problem']],
  ['a long serial number', hasDevice({ serial: '1'.repeat(65) }), ['items.1.serial_imei']],
  ['half a pattern', hasDevice({ secretType: 'pattern', secretValue: '1-2' }), ['items.1.secret']],
  ['no pattern', hasDevice({ secretType: 'pattern' }), []],
  ['a deposit of nothing', { deposit: '0', estimatedPrice: '0' }, ['deposit']],
  ['no amounts', { deposit: '1.500,00', estimatedPrice: '٢٥٠٠' }, ['estimated_price', 'deposit']],
  ['half an hour ago', { promisedAt: now - 30 * 60_000 }, []],
  ['an hour ago', { promisedAt: now - 61 * 60_000 }, ['promised_at']],
])('%s', (_case, changes, errors) => {
  expect(errorsOf({ ...fine, ...changes })).toEqual(errors);
});

it('asks for consent where the shop does, and shows each error in its step', () => {
  expect(errorsOf(fine, true)).toEqual(['consent']);
  expect((['consent', 'items.3.secret', 'customer.name'] as const).map(stepOfError)).toEqual([2, 1, 0]);
});

it('hands the repair over as it will be stored', () => {
  const form: IntakeFormState = {
    ...fine,
    ...hasDevice({ problemText: ' depuis hier ', secretType: 'pin' }),
    secondPhone: '+33 6 12 34 56 78',
    deposit: '1 500,50',
    depositMethod: 'card_tpe',
  };
  // Phone numbers typed in local or spaced form come out in international form, and the deposit in
  // centimes: 1500.50 becomes 150050.
  const submission = intakeSubmission(form);
  expect(submission).toMatchObject({
    id: form.id,
    customer: { name: 'Amel', phone: '+213555123456', secondPhone: '+33612345678' },
    estimatedPrice: null,
    deposit: { amount: 150_050, method: 'card_tpe' },
  });
  expect(submission.devices[1]).toMatchObject({ problem: 'Écran cassé, depuis hier' });
  // A kind of secret was chosen but nothing was typed, which is valid and leaves no secret to
  // store.
  expect(submission.devices[1]).not.toHaveProperty('secret');
});
