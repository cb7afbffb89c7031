/*
 * Plays through the limits on reset links for a known and an unknown address, which must get the
 * same answers throughout.
 */
import { expect, it } from 'vitest';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { users } from '#core/db/tables/users.ts';
import { inShop } from '../../in-shop.ts';
import { sampleShop, sampleStaff } from '../../sample/sample-shops.ts';
import { minute, testShop } from '../../testing/test-shop.ts';

it('mails one link a minute and five an hour, and tells nobody who has an account', async () => {
  const { context, ...shop } = await testShop();
  const email = 'karim@example.com';
  // Links only go to confirmed addresses, so the sample member needs one first.
  await inShop(context, sampleShop.id, (writer) =>
    writer.update(users, sampleStaff.technician.id, { email, emailVerifiedAt: writer.now }),
  );
  const api = shop.newDevice().read(authApiProvider);
  // A set, because a silent repeat may show the same link again.
  const links = new Set<string>();
  const askFor = async (account: string) => {
    const answer = await api.requestPasswordResetLink({ email: account }).then(
      () => 'sent',
      ({ kind }) => kind,
    );
    if (shop.sent()) links.add(shop.sent());
    return answer;
  };
  // In rounds one to five the second request is accepted without a new link. In the sixth, both
  // requests are refused, since a refusal clears the mark for the minute.
  for (let mail = 1; mail <= 6; mail++) {
    const isSent = mail <= 5 ? 'sent' : 'rateLimited';
    for (const account of [email, email, 'nobody@example.com']) expect(await askFor(account)).toBe(isSent);
    expect(links.size).toBe(Math.min(mail, 5));
    shop.pass(minute);
  }
  shop.pass(60 * minute);
  expect(await askFor(email)).toBe('sent');
  expect(links.size).toBe(6);
});
