/*
 * Checks a whole intake form and returns the problems by field, with undefined where nothing is
 * wrong. Contact details are checked only for a new customer, and devices are left to
 * `checkDevice`. The current time and the consent rule are passed in, so this code reads neither a
 * clock nor a setting.
 */
import { textLimits } from '#core/data/text-limits.ts';
import type { Text } from '#core/l10n/text.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { HOUR } from '#core/time/durations.ts';
import { missing, tooLong, wrongAmount } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { checkDevice } from '../../components/intake-device/check-device.ts';
import { parseIntakeAmount } from '../../data/intake/intake-amount.ts';
import { type IntakeFormState, MOST_DEVICES } from '../../data/intake/intake-form-state.ts';
import * as texts from './texts.ts';

/** Whether customers must agree to the shop's terms before their device is taken in. */
export const consentRequiredSetting = setting('cases.terms_consent_required', false);

export function checkIntake(
  form: IntakeFormState,
  { now, consentRequired }: { now: number; consentRequired: boolean },
): Problems<IntakeFormState> {
  const { devices, promisedAt, blacklisted, blacklistAcknowledged } = form;
  // For a known customer the first spread adds nothing. Above `MOST_DEVICES`, `devices` is a plain
  // true for the whole list. A promised time may lie up to one hour back: at 10:00, 9:00 still
  // passes and 8:59 does not.
  return {
    ...(!form.customerId && checkNewCustomer(form)),
    blacklistAcknowledged: blacklisted && !blacklistAcknowledged ? texts.confirmBlacklisted : undefined,
    devices: devices.length > MOST_DEVICES || devices.map(checkDevice),
    estimatedPrice: wrongAmount(parseIntakeAmount(form.estimatedPrice), { mayBeZero: true, centimes: true }),
    deposit: wrongAmount(parseIntakeAmount(form.deposit), { centimes: true }),
    promisedAt: promisedAt !== null && promisedAt < now - HOUR ? true : undefined,
    notes: tooLong(form.notes, textLimits.intakeNotes),
    consent: consentRequired && !form.consent ? texts.consentMissing : undefined,
  };
}

/**
 * Lengths are taken after trimming, so ' A ' counts as one character and is refused, and a second
 * phone of spaces counts as empty.
 */
function checkNewCustomer({ name, phone, secondPhone }: IntakeFormState): Problems<IntakeFormState> {
  return {
    phone: missing(phone) ?? (storedPhone(phone) ? undefined : texts.invalidPhone),
    name: name.trim().length < 2 ? texts.nameMissing : tooLong(name, textLimits.customer.name),
    secondPhone: secondPhone.trim() ? wrongSecondPhone(secondPhone, phone) : undefined,
  };
}

/**
 * Compares stored forms, because 0555 12 34 56 and +213555123456 are the same number. If the main
 * number is invalid, no valid second one can equal it, so only the main field is reported.
 */
function wrongSecondPhone(typed: string, mainPhone: string): Text | undefined {
  const phone = storedPhone(typed);
  if (!phone) return texts.invalidPhone;
  return phone === storedPhone(mainPhone) ? texts.samePhones : undefined;
}
