/*
 * Decides which fields of an intake form keep it from being saved, and where the form shows each
 * error. `validateIntake` gathers the checks of the customer, of each device and of the repair as
 * a whole into one set of error names. The errors of a device carry its index in their name, which
 * `errorsOfDevice` takes off again for a single card. Nothing here throws or changes the form.
 */
import { parseAmount } from '#core/money/parse-amount.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { HOUR } from '#core/time/durations.ts';
import { isValidUnlockSecret } from '../device/unlock-secret.ts';
import {
  type IntakeDeviceDraft,
  type IntakeFormState,
  MOST_DEVICES,
  problemSummary,
} from './intake-form-state.ts';

export type DeviceError =
  | 'category_id'
  | 'reported_problem'
  | 'secret'
  | 'brand'
  | 'model'
  | 'color'
  | 'serial_imei'
  | 'condition_note';

/** What keeps an intake from being saved, named after the field that shows it. */
export type IntakeError =
  | 'customer.phone'
  | 'customer.name'
  | 'customer.second_phone'
  | 'customer.blacklist'
  | 'items'
  | `items.${number}.${DeviceError}`
  | 'estimated_price'
  | 'deposit'
  | 'deposit_unavailable'
  | 'promised_at'
  | 'intake_notes'
  | 'consent';

export const LONGEST_NAME = 120;
export const LONGEST_NOTES = 2000;
export const LONGEST_PROBLEM = 1000;

/** How many characters the texts of a device can have. */
export const longestTexts = { brand: 60, model: 80, color: 30, serial_imei: 64, condition_note: 500 };

/**
 * The caller passes `now` in milliseconds, so the result depends on the arguments alone. The set
 * keeps the order of the checks, with the customer first and consent last.
 */
export function validateIntake(
  form: IntakeFormState,
  { now, consentRequired }: { now: number; consentRequired: boolean },
): ReadonlySet<IntakeError> {
  const { devices, promisedAt } = form;
  // Zero is refused for a deposit, while an estimated price of zero passes. An empty field is
  // neither invalid nor zero, so both amounts may be left out.
  const deposit = parseIntakeAmount(form.deposit);
  // Each entry pairs an error with whether it applies. A promised time may lie up to an hour back,
  // so that a form that took a while to fill in still passes.
  const checks: [IntakeError, boolean][] = [
    ...checkCustomer(form),
    ['items', devices.length < 1 || devices.length > MOST_DEVICES],
    ...devices.flatMap((device, index) =>
      deviceErrors(device).map((error): [IntakeError, boolean] => [`items.${index}.${error}`, true]),
    ),
    ['estimated_price', parseIntakeAmount(form.estimatedPrice) === 'invalid'],
    ['deposit', deposit === 'invalid' || deposit === 0],
    ['promised_at', promisedAt !== null && promisedAt < now - HOUR],
    ['intake_notes', form.notes.trim().length > LONGEST_NOTES],
    ['consent', consentRequired && !form.consent],
  ];
  return new Set(checks.flatMap(([error, isWrong]) => (isWrong ? [error] : [])));
}

function checkCustomer(form: IntakeFormState): [IntakeError, boolean][] {
  const blacklist: [IntakeError, boolean] = [
    'customer.blacklist',
    form.blacklisted && !form.blacklistAcknowledged,
  ];
  // For a customer the shop already has, name and phones are not checked, as they are not taken
  // from this form. Only the blacklist still counts.
  if (form.customerId) return [blacklist];
  const name = form.name.trim();
  // Numbers are compared in their stored form, so `0555 12 34 56` and `+213555123456` count as the
  // same. A second number may be blank, but not unreadable or equal to the main one.
  const secondPhone = storedPhone(form.secondPhone);
  return [
    ['customer.phone', !storedPhone(form.phone)],
    ['customer.name', name.length < 2 || name.length > LONGEST_NAME],
    blacklist,
    [
      'customer.second_phone',
      form.secondPhone.trim() !== '' && (!secondPhone || secondPhone === storedPhone(form.phone)),
    ],
  ];
}

/** What is wrong with the description of one device. */
export function deviceErrors(device: IntakeDeviceDraft): DeviceError[] {
  const { secretType, secretValue } = device;
  // The summary joins the chosen labels with the typed text, so the limits apply to both together.
  // A text under 2 characters is enough if a problem of the list was chosen.
  const problem = problemSummary(device);
  const isTooLong = (text: string, field: keyof typeof longestTexts) =>
    text.trim().length > longestTexts[field];
  // The record type demands an entry for each `DeviceError`, so a new error without a check does
  // not compile. A secret counts as wrong only once something was typed for it.
  const checks: Record<DeviceError, boolean> = {
    category_id: !device.categoryId,
    reported_problem:
      (problem.length < 2 && device.problemIds.length === 0) || problem.length > LONGEST_PROBLEM,
    secret: secretType !== null && secretValue !== '' && !isValidUnlockSecret(secretType, secretValue),
    brand: isTooLong(device.brand, 'brand'),
    model: isTooLong(device.model, 'model'),
    color: isTooLong(device.color, 'color'),
    serial_imei: isTooLong(device.serial, 'serial_imei'),
    condition_note: isTooLong(device.conditionNote, 'condition_note'),
  };
  return (Object.keys(checks) as DeviceError[]).filter((error) => checks[error]);
}

/** An amount in centimes, written with Latin digits: `2500` or `2 500,50`. */
export function parseIntakeAmount(typed: string): TypedNumber {
  return parseAmount(typed, { plain: true, centimes: true, language: 'fr', currency: 'DZD' });
}

/** Those that the card of one device shows. */
export function errorsOfDevice(errors: ReadonlySet<IntakeError>, index: number): ReadonlySet<DeviceError> {
  // The dot at the end matters: without it, device 1 would also get the errors of `items.10`.
  const prefix = `items.${index}.`;
  const own = [...errors].filter((error) => error.startsWith(prefix));
  return new Set(own.map((error) => error.slice(prefix.length) as DeviceError));
}

/** The step of the form, on a phone, that shows an error. */
export function stepOfError(error: IntakeError): 0 | 1 | 2 {
  if (error.startsWith('customer.')) return 0;
  // `items` without an index, for too few or too many devices, belongs to the step of the devices
  // too.
  return error.startsWith('items') ? 1 : 2;
}
