import { invalidMobile } from '#core/auth/texts.ts';
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { invalid } from '../http/refusal.ts';
import { nameLength } from './texts.ts';

/** The phone number that a request names, in the form in which it is stored. */
export function phoneIn(body: JsonObject): string {
  const phone = accountPhone(required(body, 'phone', 'text'));
  if (!phone) throw invalid({ phone: invalidMobile });
  return phone;
}

/** The name of a person or a shop. */
export function nameIn(body: JsonObject, field: string): string {
  const name = required(body, field, 'text').trim();
  if (name.length < 2 || name.length > textLimits.profile.name) throw invalid({ [field]: nameLength });
  return name;
}
