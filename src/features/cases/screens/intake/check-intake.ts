import type { Text } from '#core/l10n/text.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { HOUR } from '#core/time/durations.ts';
import { missing, notAboveZero, tooLong } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { checkDevice } from '../../components/intake-device/check-device.ts';
import { parseIntakeAmount } from '../../data/intake/intake-amount.ts';
import { type IntakeFormState, MOST_DEVICES } from '../../data/intake/intake-form-state.ts';
import * as texts from './texts.ts';

/** Whether the shop takes nothing in before the customer has agreed to its terms. */
export const consentRequiredSetting = setting('cases.terms_consent_required', false);

/** What keeps a repair from being taken in. */
export function checkIntake(
  form: IntakeFormState,
  { now, consentRequired }: { now: number; consentRequired: boolean },
): Problems<IntakeFormState> {
  const { devices, promisedAt, blacklisted, blacklistAcknowledged } = form;
  return {
    ...(!form.customerId && checkNewCustomer(form)),
    blacklistAcknowledged: blacklisted && !blacklistAcknowledged ? texts.confirmBlacklisted : undefined,
    devices: devices.length > MOST_DEVICES || devices.map(checkDevice),
    estimatedPrice: parseIntakeAmount(form.estimatedPrice) === 'invalid' ? texts.invalidAmount : undefined,
    deposit: wrongDeposit(form.deposit),
    promisedAt: promisedAt !== null && promisedAt < now - HOUR ? true : undefined,
    notes: tooLong(form.notes, 2000),
    consent: consentRequired && !form.consent ? texts.consentMissing : undefined,
  };
}

function checkNewCustomer({ name, phone, secondPhone }: IntakeFormState): Problems<IntakeFormState> {
  return {
    phone: missing(phone) ?? (storedPhone(phone) ? undefined : texts.invalidPhone),
    name: name.trim().length < 2 ? texts.nameMissing : tooLong(name, 120),
    secondPhone: secondPhone.trim() ? wrongSecondPhone(secondPhone, phone) : undefined,
  };
}

function wrongSecondPhone(typed: string, mainPhone: string): Text | undefined {
  const phone = storedPhone(typed);
  if (!phone) return texts.invalidPhone;
  return phone === storedPhone(mainPhone) ? texts.samePhones : undefined;
}

function wrongDeposit(typed: string): Text | undefined {
  const deposit = parseIntakeAmount(typed);
  if (deposit === 'invalid') return texts.invalidAmount;
  return deposit === 0 ? notAboveZero : undefined;
}
