/*
 * Holds the rules of the customer form apart from its display. `formOfCustomer` turns a stored
 * customer into typed text, `checkCustomer` judges that text, and `inputOf` turns it into what is
 * saved. Checking and saving share `readTags` and `storedPhone`, so what was judged is also what
 * gets stored. `inputOf` relies on the check having passed and reports no problems itself.
 */
import type { CustomerType, PhoneLabel } from '#core/codes/customers.ts';
import { smsLanguages } from '#core/codes/customers.ts';
import { invalidEmail, isEmail } from '#core/data/is-email.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { invalidPhone } from '#core/phone/invalid-phone.ts';
import { formatPhone, storedPhone } from '#core/phone/phone.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import type { CustomerInput } from '../../data/save-customer.ts';
import * as texts from './texts.ts';

/** The values of the form, as they were typed. */
export interface CustomerForm {
  readonly name: string;
  readonly type: CustomerType;
  readonly companyName: string;
  readonly nif: string;
  readonly phones: readonly PhoneForm[];
  readonly email: string;
  readonly address: string;
  /**
   * The number of the wilaya as text, so that a half-typed or wrong entry can be held and
   * reported.
   */
  readonly wilaya: string;
  readonly city: string;
  readonly smsLocale: string;
  /** Separated by commas. */
  readonly tags: string;
  readonly marketingConsent: boolean;
  readonly notes: string;
}

export interface PhoneForm {
  /** The stored number that this one replaces. */
  readonly id?: string | undefined;
  readonly number: string;
  readonly label: PhoneLabel;
  readonly isPrimary: boolean;
  readonly isWhatsapp: boolean;
  /** Whom the shop has no number of can be corrected without one. */
  readonly isOptional?: boolean;
}

/**
 * Not primary, so that adding a line leaves the present primary number alone. Whoever starts a
 * list with it must set `isPrimary`, as `blankCustomer` does.
 */
export const blankPhone: PhoneForm = { number: '', label: 'mobile', isPrimary: false, isWhatsapp: true };

export const blankCustomer: CustomerForm = {
  name: '',
  type: 'individual',
  companyName: '',
  nif: '',
  email: '',
  address: '',
  wilaya: '',
  city: '',
  smsLocale: 'fr',
  tags: '',
  marketingConsent: false,
  notes: '',
  phones: [{ ...blankPhone, isPrimary: true }],
};

/**
 * Absent values become empty text, as the fields hold strings. The other properties of a phone,
 * such as its id, are carried along, so that saving can tell which stored number a line replaces.
 * Without any phone, one optional blank line is shown.
 */
export function formOfCustomer(customer: CustomerProfile): CustomerForm {
  const { phones, tags, smsLocale } = customer;
  return {
    name: customer.name,
    type: customer.type,
    companyName: customer.companyName ?? '',
    nif: customer.nif ?? '',
    email: customer.email ?? '',
    address: customer.address ?? '',
    wilaya: customer.wilaya ?? '',
    city: customer.city ?? '',
    notes: customer.notes ?? '',
    marketingConsent: customer.marketingConsent,
    smsLocale: smsLanguages.read(smsLocale),
    tags: tags.join(', '),
    phones: phones.length
      ? phones.map(({ phone, ...rest }) => ({ ...rest, number: formatPhone(phone, { bare: true }) }))
      : [{ ...blankPhone, isPrimary: true, isOptional: true }],
  };
}

const limits = textLimits.customer;

export function checkCustomer(customer: CustomerForm): Problems<CustomerForm> {
  const { type, companyName, nif, wilaya } = customer;
  const email = customer.email.trim();
  const isBusiness = type === 'business';
  const tags = readTags(customer.tags);
  // Brought to one form before comparing, so 0555123456 and +213 555 12 34 56 both become
  // +213555123456 and count as the same number.
  const numbers = customer.phones.map(({ number }) => storedPhone(number));
  return {
    name: isBetween(customer.name, 2, limits.name) ? undefined : texts.wrongName,
    companyName: isBusiness && !isBetween(companyName, 2, limits.name) ? texts.wrongCompany : undefined,
    // Only checked for a business: for others, the field is hidden.
    nif: isBusiness && nif.trim() && !/^\d{15}$/.test(nif.trim()) ? texts.wrongNif : undefined,
    email: email && (email.length > limits.email || !isEmail(email)) ? invalidEmail : undefined,
    wilaya: wilaya.trim() && !isWilaya(wilaya.trim()) ? texts.wrongWilaya : undefined,
    tags: tags.length > 10 || tags.some((tag) => tag.length > limits.tag) ? texts.wrongTags : undefined,
    phones: customer.phones.map(({ number, isOptional }, index) => {
      const phone = numbers[index];
      // A blank line is accepted only if it is optional. Text that can't be read as a number is
      // wrong even there.
      if (!phone) return { number: isOptional && !number.trim() ? undefined : invalidPhone };
      return { number: numbers.indexOf(phone) < index ? texts.samePhone : undefined };
    }),
  };
}

/**
 * Expects a form that passed `checkCustomer`. A NIF typed before switching back to an individual
 * is dropped, since nobody can see it then. Blank phone lines are left out.
 */
export function inputOf(form: CustomerForm): CustomerInput {
  return {
    ...form,
    nif: form.type === 'business' ? form.nif : null,
    tags: readTags(form.tags),
    phones: form.phones
      .filter(({ number }) => number.trim())
      .map(({ number, ...phone }) => ({ ...phone, phone: storedPhone(number) ?? '' })),
  };
}

/** The typed tags in lower case, without duplicates. */
function readTags(text: string): string[] {
  // Splits at the Arabic comma too. 'Ami, VIP ,ami,,' gives ami, vip, ami and two empty parts, of
  // which ami and vip remain. The limit of 10 tags therefore counts distinct ones.
  const tags = text.split(/[,،]/).map((tag) => tag.trim().toLowerCase());
  return [...new Set(tags.filter(Boolean))];
}

/**
 * Both bounds are allowed, and outer spaces don't count: ' A ' has length 1.
 */
function isBetween(text: string, least: number, most: number): boolean {
  const { length } = text.trim();
  return length >= least && length <= most;
}

function isWilaya(text: string): boolean {
  // The digit test comes first because `Number` would also read text such as '1e1'. A leading zero
  // is fine: '07' counts as 7.
  return /^\d+$/.test(text) && Number(text) >= 1 && Number(text) <= 58;
}
