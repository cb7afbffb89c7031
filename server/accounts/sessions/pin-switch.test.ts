import { expect, it } from 'vitest';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { unlockWithPin } from '#core/auth/unlock.ts';
import { sampleStaff } from '../../sample/sample-shops.ts';
import { minute, testShop } from '../../testing/test-shop.ts';

const { owner, technician, cashier } = sampleStaff;

it('lets members take turns on the counter’s device, and nowhere else', async () => {
  const shop = await testShop();
  const [counter, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  expect(await unlockWithPin(counter, cashier.id, cashier.pin)).toBe('accepted');
  expect(counter.read(currentSessionProvider)?.user).toMatchObject({ id: cashier.id, roles: ['cashier'] });
  await expect(unlockWithPin(bench, cashier.id, cashier.pin)).rejects.toMatchObject({
    code: 'device_not_shared',
  });
});

it('pauses after wrong PINs, then wants the password', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const api = counter.read(authApiProvider);
  const type = (pin: string) =>
    api.switchUser(technician.id, pin).then(
      () => 'in',
      ({ body }) => body.meta.attempts_left ?? body.meta.retry_after ?? body.code,
    );
  const outcomes = [];
  for (const pause of [0, 0, 0, 0, 0, 29_000, 1000, 0, 0, 5 * minute, 0, 0]) {
    shop.pass(pause);
    outcomes.push(await type(owner.pin));
  }
  expect(outcomes).toEqual([4, 3, 2, 1, 30, 1, 2, 1, 300, 1, 'pin_locked', 'pin_locked']);
  expect(await type(technician.pin)).toBe('pin_locked');
  await shop.signIn(shop.newDevice(), 'technician');
  expect(await type(technician.pin)).toBe('in');
});

it('counts guesses that come all at once', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const guesses = Array.from({ length: 20 }, (_, index) => String(1460 + index));
  const api = counter.read(authApiProvider);
  const codes = await Promise.all(
    guesses.map((pin) =>
      api.switchUser(technician.id, pin).then(
        () => 'in',
        ({ code }) => code,
      ),
    ),
  );
  expect(codes.filter((code) => code === 'pin_invalid')).toHaveLength(4);
  expect(codes).not.toContain('in');
});
