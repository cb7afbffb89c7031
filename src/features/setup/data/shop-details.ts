/*
 * Translates between the stored answers of the set-up and the form for the shop's name and contact
 * details. `typedShop` fills the form, `checkShop` reports problems in the shape of its fields,
 * and `shopData` builds the answers to save. Phones change form on the way: they are shown as
 * people write them and saved in the international form.
 */
import { invalidEmail, isEmail } from '#core/data/is-email.ts';
import type { JsonObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { invalidPhone } from '#core/phone/invalid-phone.ts';
import { parsePhone, storedPhone } from '#core/phone/phone.ts';
import { shopPhonesSetting } from '#core/shop/shop-contact.ts';
import { missing, tooLong, tooShort } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import * as texts from '../texts.ts';

const limits = textLimits.shop;

/** The shop's name and contact details. */
export interface ShopDetails {
  readonly name: string;
  readonly address: string;
  /**
   * Undefined until one is chosen, and saved as null.
   */
  readonly wilaya: string | undefined;
  readonly city: string;
  readonly phones: readonly { readonly number: string }[];
  readonly email: string;
}

export function typedShop(stored: JsonObject): ShopDetails {
  // The form gets at least one phone row, if need be an empty one, so that there is a field for
  // the required first number.
  const phones = shopPhonesSetting.of(stored);
  return {
    name: textOf(stored['shop.name']) ?? '',
    address: textOf(stored['shop.address']) ?? '',
    wilaya: textOf(stored['shop.wilaya']),
    city: textOf(stored['shop.city']) ?? '',
    phones: (phones.length > 0 ? phones : ['']).map((number) => ({ number })),
    email: textOf(stored['shop.email']) ?? '',
  };
}

export function checkShop({ name, address, city, phones, email }: ShopDetails): Problems<ShopDetails> {
  // The first problem found wins, so a blank name is reported as missing and not as too short. An
  // empty email is accepted; a filled one is checked for its form before its length.
  return {
    name: missing(name) ?? tooShort(name, 2) ?? tooLong(name, limits.name),
    address: tooLong(address, limits.address),
    city: tooLong(city, limits.city),
    phones: phones.map(({ number }, index) => ({ number: phoneProblem(number, index === 0) })),
    email: email.trim() && !isEmail(email.trim()) ? invalidEmail : tooLong(email, limits.email),
  };
}

export function shopData({ name, address, wilaya, city, phones, email }: ShopDetails): JsonObject {
  // Blank rows are dropped here, so the second row of ['0555 12 34 56', ''] leaves no trace and
  // the first is saved as '+213555123456'. A number that `storedPhone` cannot convert is kept as
  // typed.
  const numbers = phones.map(({ number }) => number.trim()).filter((number) => number !== '');
  return {
    'shop.name': name.trim(),
    'shop.address': trimToNull(address),
    'shop.city': trimToNull(city),
    'shop.wilaya': wilaya ?? null,
    'shop.phones': numbers.map((number) => storedPhone(number) ?? number),
    'shop.email': trimToNull(email),
  };
}

/**
 * Only the first row is required. If it is blank it is a problem even when the second row holds a
 * valid number.
 */
function phoneProblem(number: string, isNeeded: boolean) {
  if (number.trim() === '') return isNeeded ? texts.phoneMissing : undefined;
  return parsePhone(number) ? undefined : invalidPhone;
}
