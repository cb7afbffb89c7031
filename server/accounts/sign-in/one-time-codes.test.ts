/*
 * Checks the calls for SMS codes through the app's own API client, against a test shop whose clock
 * moves with shop.pass. The cases cover single use, the limit on wrong codes, and what a stranger
 * can learn about a number.
 */
import { expect, it } from 'vitest';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { sampleStaff } from '../../sample/sample-shops.ts';
import { minute, testShop } from '../../testing/test-shop.ts';

const { phone, id } = sampleStaff.technician;

it('signs in with a code sent by SMS, which serves once', async () => {
  const shop = await testShop();
  const api = shop.newDevice().read(authApiProvider);
  await api.requestCode(phone, 'login');
  const code = shop.sent();
  // A second request within a short time does not create another code.
  shop.pass(20_000);
  const challenge = await api.requestCode(phone, 'login');
  // The rest period is 60 seconds and 20 have passed, so 40 are left. The client turns that
  // refusal into a challenge instead of an error.
  expect(challenge.resendAt).toBe(shop.context.now() + 40_000);
  const ticket = await api.verifyCode(challenge, code);
  // A correct code is expired at once, so this fails although the clock has not moved.
  await expect(api.verifyCode(challenge, code)).rejects.toMatchObject({ code: 'otp_expired' });
  // The code only counts for the purpose it was sent for.
  await expect(api.resetPassword(ticket, 'another secret')).rejects.toMatchObject({
    code: 'otp_ticket_invalid',
  });
  // The refused password reset did not use up the ticket, so it still serves for its own purpose.
  expect(await api.loginWithCode(ticket)).toMatchObject({ session: { user: { id } } });
  await expect(api.loginWithCode(ticket)).rejects.toMatchObject({ code: 'otp_ticket_invalid' });
});

it('takes five wrong codes, and tells how many are left', async () => {
  const shop = await testShop();
  const api = shop.newDevice().read(authApiProvider);
  const challenge = await api.requestCode(phone, 'login');
  const code = shop.sent();
  // The next number is surely wrong and keeps its six digits: 000041 gives 000042, and 999999
  // wraps to 000000.
  const wrong = String((Number(code) + 1) % 1_000_000).padStart(6, '0');
  for (const left of [4, 3, 2, 1]) {
    await expect(api.verifyCode(challenge, wrong)).rejects.toMatchObject({
      code: 'otp_invalid',
      body: { meta: { attempts_left: left } },
    });
  }
  // The fifth wrong code leaves no attempts, so it already gets the final answer. After that even
  // the correct code is refused.
  for (const typed of [wrong, code]) {
    await expect(api.verifyCode(challenge, typed)).rejects.toMatchObject({ code: 'otp_attempts_exceeded' });
  }
  // Without this minute, the request would not create a new code. The new one starts with no
  // failures.
  shop.pass(minute);
  const next = await api.requestCode(phone, 'login');
  expect(await api.verifyCode(next, shop.sent())).toBeTruthy();
});

it('does not tell who has an account', async () => {
  const shop = await testShop();
  const api = shop.newDevice().read(authApiProvider);
  // The answer looks like a success, but no SMS goes out.
  expect(await api.requestCode('+213661000000', 'login')).toMatchObject({ length: 6 });
  expect(shop.sent()).toBe('');
  await expect(api.requestCode(phone, 'signup')).rejects.toMatchObject({ code: 'phone_already_registered' });
});
