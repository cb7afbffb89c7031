/*
 * Drives the sign-in calls through the app's own API provider against a shop made for the test.
 * The tests cover the choice between shops, the count of wrong passwords and the second factor.
 * Time moves only when a test calls shop.pass, so a rest of fifteen minutes ends at once. The
 * steps within a test build on each other, because tickets, counts and codes carry over from one
 * call to the next.
 */
import { expect, it } from 'vitest';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { changePassword } from '#core/auth/change-password.ts';
import { sql } from '#core/db/sql.ts';
import { inShop } from '../../in-shop.ts';
import { quickHasher, sampleStaff } from '../../sample/sample-shops.ts';
import { shops } from '../../store/server-tables.ts';
import { minute, testShop } from '../../testing/test-shop.ts';
import { addMember } from '../new-shop/found-shop.ts';

const { owner, technician, manager } = sampleStaff;

it('lets an owner choose between their shops', async () => {
  const shop = await testShop();
  const api = shop.newDevice().read(authApiProvider);
  const answer = await api.loginWithPassword(owner.phone, owner.password);
  // Throwing here narrows the type of the answer, so that its choice can be read, and names the
  // step that came instead.
  if (answer.next !== 'chooseShop') throw new Error(answer.next);
  const { ticket, shops } = answer.choice;
  expect(shops.map(({ name, role }) => [name, role])).toEqual([
    ['Atelier Benali', 'Propriétaire'],
    ['Mobile Oran', 'Propriétaire'],
  ]);
  // Somebody who goes back can choose another shop.
  for (const { id } of [...shops].reverse()) {
    expect(await api.selectShop(ticket, id)).toMatchObject({ session: { tenant: { id } } });
  }
  const isRefused = { code: 'tenant_selection_invalid' };
  // The id of a person is the id of no shop, so nobody on the ticket matches it.
  await expect(api.selectShop(ticket, technician.id)).rejects.toMatchObject(isRefused);

  // Nobody goes on who began with a password that is another by now.
  const office = shop.newDevice();
  await shop.signIn(office, 'owner');
  await changePassword(office, 'quite another one', { current_password: owner.password });
  // This shop could be chosen with the same ticket a moment ago. Only the changed password makes
  // the difference.
  await expect(api.selectShop(ticket, shops[0]!.id)).rejects.toMatchObject(isRefused);
});

it('takes ten wrong passwords, then none for a while', async () => {
  const shop = await testShop();
  const api = shop.newDevice().read(authApiProvider);
  // All eleven start together, so the count has to hold for overlapping calls. Which of them is
  // refused is open, hence the counting below instead of a comparison by position.
  const attempts = Array.from({ length: 11 }, () =>
    api.loginWithPassword(technician.phone, 'atelier-amel').catch(({ code }) => code),
  );
  const codes = await Promise.all(attempts);
  expect(codes.filter((code) => code === 'invalid_credentials')).toHaveLength(10);
  expect(codes).toContain('too_many_attempts');
  const right = () => api.loginWithPassword(technician.phone, technician.password);
  // During the rest even the right password is refused.
  await expect(right()).rejects.toMatchObject({ kind: 'rateLimited' });
  shop.pass(15 * minute);
  expect(await right()).toMatchObject({ next: 'open' });
});

it('forgets no wrong passwords of one shop because of a right one in another', async () => {
  const { context, ...shop } = await testShop();
  const other = await context.database.first(sql`SELECT * FROM ${shops} WHERE name = 'Mobile Oran'`, shops);
  const { phone, password } = technician;
  const passwordHash = await quickHasher.makeVerifier('known to them');
  const member = { name: 'Karim', phone, locale: 'fr', role: 'technician', passwordHash } as const;
  // The same phone number now belongs to a member of each shop, with a different password in each.
  await inShop(context, other!.id, (writer) => addMember(writer, member));
  const api = shop.newDevice().read(authApiProvider);
  const outcome = (typed: string) =>
    api.loginWithPassword(phone, typed).then(
      ({ next }) => next,
      ({ code }) => code,
    );
  // The password of the other shop is a wrong one at the first. Two rounds therefore make 2 × (4 +
  // 1) = 10 wrong ones there, but only 2 × 4 = 8 at the other.
  for (let round = 0; round < 2; round++) {
    for (let guess = 0; guess < 4; guess++) expect(await outcome('a guess')).toBe('invalid_credentials');
    expect(await outcome('known to them')).toBe('open');
  }
  // Ten were tried at the first shop, which now rests. The other one goes on.
  expect(await outcome(password)).toBe('too_many_attempts');
  expect(await outcome('known to them')).toBe('open');
  shop.pass(15 * minute);
  expect(await outcome(password)).toBe('open');
});

it('asks for a second factor, and takes each code once', async () => {
  const shop = await testShop();
  const api = shop.newDevice().read(authApiProvider);
  const challenge = async () => {
    const answer = await api.loginWithPassword(manager.phone, manager.password);
    return answer.next === 'secondFactor' ? answer.challengeToken : '';
  };
  const token = await challenge();
  const code = shop.sent();
  // Differs from the right code and keeps six digits: 000041 becomes 000042, and 999999 wraps
  // round to 000000.
  const wrong = String((Number(code) + 1) % 1_000_000).padStart(6, '0');
  await expect(api.completeSecondFactor(token, wrong)).rejects.toMatchObject({ code: 'two_factor_invalid' });
  expect(await api.completeSecondFactor(token, code)).toMatchObject({
    session: { user: { id: manager.id } },
  });
  // The token went with the first success, so the refusal is about the token and no longer about
  // the code.
  await expect(api.completeSecondFactor(token, code)).rejects.toMatchObject({
    code: 'verification_token_invalid',
  });
  // A new challenge has a good token, but the code of the former one does not fit it.
  await expect(api.completeSecondFactor(await challenge(), code)).rejects.toMatchObject({
    code: 'two_factor_invalid',
  });
});
