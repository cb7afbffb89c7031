/*
 * Feeds a form as a member would type it through `intakeSubmission` and checks what comes out:
 * numbers in international form, the deposit in centimes, and one problem text per device.
 */
import { expect, it } from 'vitest';
import { emptyDevice, emptyIntake } from './intake-form-state.ts';
import { intakeSubmission } from './intake-submission.ts';

it('hands the repair over as it will be stored', () => {
  const device = { ...emptyDevice(), problemLabels: ['Écran cassé'] };
  const submission = intakeSubmission({
    ...emptyIntake(),
    id: 'case',
    name: 'Amel',
    phone: '0555 12 34 56',
    secondPhone: '+33 6 12 34 56 78',
    devices: [device, { ...device, problemText: ' depuis hier ', secretType: 'pin' }],
    deposit: '1 500,50',
    depositMethod: 'card_tpe',
  });
  expect(submission).toMatchObject({
    id: 'case',
    customer: { name: 'Amel', phone: '+213555123456', secondPhone: '+33612345678' },
    estimatedPrice: null,
    deposit: { amount: 150_050, method: 'card_tpe' },
  });
  expect(submission.devices[1]).toMatchObject({ problem: 'Écran cassé, depuis hier' });
  // The second device has a lock type but no typed code, so no secret is made.
  expect(submission.devices[1]).not.toHaveProperty('secret');
});
