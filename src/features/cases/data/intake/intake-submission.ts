/*
 * Turns the form's typed text into the values that `saveIntake` writes. `intakeSubmission` parses
 * phones and amounts and passes each device draft through `deviceInput`. A known customer is
 * handed over by id alone, so name and phones typed in the form count only for a new one.
 */
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { storedPhone } from '#core/phone/phone.ts';
import type { DeviceInput } from '../device/device-input.ts';
import { parseIntakeAmount } from './intake-amount.ts';
import { type IntakeDeviceDraft, type IntakeFormState, problemSummary } from './intake-form-state.ts';
import type { IntakeSubmission } from './save-intake.ts';

/** Turns a valid form into what `saveIntake` writes. */
export function intakeSubmission(form: IntakeFormState): IntakeSubmission {
  const { id, customerId, name, devices, promisedAt, technicianId, priority, notes } = form;
  const phone = storedPhone(form.phone) ?? '';
  // Parsing may give something other than a number, so a deposit passes only as a number above
  // zero: "1 500,50" becomes 150050 centimes.
  const deposit = parseIntakeAmount(form.deposit);
  const estimatedPrice = parseIntakeAmount(form.estimatedPrice);
  return {
    id,
    promisedAt,
    technicianId,
    priority,
    notes,
    customer: customerId ? { id: customerId } : { name, phone, secondPhone: storedPhone(form.secondPhone) },
    devices: devices.map(deviceInput),
    estimatedPrice: numberIn(estimatedPrice) ?? null,
    consentAccepted: form.consent,
    deposit:
      typeof deposit === 'number' && deposit > 0
        ? { amount: deposit, method: form.depositMethod }
        : undefined,
  };
}

/** A device of a form as it is written. */
export function deviceInput(draft: IntakeDeviceDraft): DeviceInput {
  const { id: _id, photos: _photos, secretType: type, secretValue, ...device } = draft;
  // Type and code are needed together; either one alone leaves the device without a secret.
  const secret = type && secretValue ? { type, value: new LockSecretValue(secretValue) } : undefined;
  return { ...device, problem: problemSummary(device), ...(secret && { secret }) };
}
