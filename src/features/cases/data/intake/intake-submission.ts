import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { storedPhone } from '#core/phone/phone.ts';
import type { DeviceInput } from '../device/device-input.ts';
import { type IntakeDeviceDraft, type IntakeFormState, problemSummary } from './intake-form-state.ts';
import type { IntakeSubmission } from './save-intake.ts';
import { parseIntakeAmount } from './validate-intake.ts';

/** What a form without errors says of the repair. */
export function intakeSubmission(form: IntakeFormState): IntakeSubmission {
  const { id, customerId, name, devices, promisedAt, technicianId, priority, notes } = form;
  const phone = storedPhone(form.phone) ?? '';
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
export function deviceInput({ secretType: type, secretValue, ...device }: IntakeDeviceDraft): DeviceInput {
  const secret = type && secretValue ? { type, value: new LockSecretValue(secretValue) } : undefined;
  return { ...device, problem: problemSummary(device), ...(secret && { secret }) };
}
