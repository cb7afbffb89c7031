/*
 * Tests the form rules without rendering anything: which fields `checkCustomer` complains about,
 * and how forms, stored customers and save input are turned into each other.
 */
import { expect, it } from 'vitest';
import { problemMessages } from '#core/ui/form/form-problems.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import {
  blankCustomer,
  blankPhone,
  type CustomerForm,
  checkCustomer,
  formOfCustomer,
  inputOf,
} from './customer-form.ts';

/**
 * A form without problems. Each case changes only the fields it is about, so any reported field
 * comes from that change.
 */
const amel: CustomerForm = {
  ...blankCustomer,
  name: 'Amel',
  phones: [{ ...blankPhone, number: '0555123456' }],
};
const phones = (...numbers: string[]) => numbers.map((number) => ({ ...blankPhone, number }));

it.each<[Partial<CustomerForm>, string]>([
  [{}, ''],
  [{ name: ' A ' }, 'name'],
  [{ type: 'business', nif: '123' }, 'companyName nif'],
  [{ nif: '123' }, ''],
  [{ email: 'amel@' }, 'email'],
  [{ wilaya: '59' }, 'wilaya'],
  [{ wilaya: 'Alger' }, 'wilaya'],
  [{ wilaya: '58', tags: Array.from({ length: 11 }, (_, index) => `t${index}`).join() }, 'tags'],
  [{ phones: phones('0555123456', '', '+213 555 12 34 56') }, 'phones.1.number phones.2.number'],
])('finds what is wrong with %j', (change, fields) => {
  // The translator returns nothing useful, as only the keys count here.
  const problems = problemMessages(() => '', checkCustomer({ ...amel, ...change }));
  expect([...problems.keys()].join(' ')).toBe(fields);
});

it('lets somebody be corrected whose number the shop does not know', () => {
  // The cast is enough because the test uses only the phones of the result.
  const { phones } = formOfCustomer({ tags: [], phones: [] } as Partial<CustomerProfile> as CustomerProfile);
  const corrected = { ...amel, phones };
  expect(problemMessages(() => '', checkCustomer(corrected)).size).toBe(0);
  // The blank optional line passes the check and is then dropped, so no empty number is saved.
  expect(inputOf(corrected).phones).toEqual([]);
});

it('stores each tag once, and numbers in international form', () => {
  const { tags, phones, nif } = inputOf({ ...amel, tags: 'Ami, VIP ,ami,,', nif: '123' });
  expect([tags, phones[0]?.phone, nif]).toEqual([['ami', 'vip'], '+213555123456', null]);
});
