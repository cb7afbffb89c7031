import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { payments } from '#core/db/tables/payments.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { clockProvider } from '#core/time/clock.ts';
import { todayProvider } from '#core/time/now.ts';
import { emptyIntake } from '#features/cases/data/intake/intake-form-state.ts';
import { saveRepair } from '#features/cases/data/intake/save-repair.ts';
import { minute, testShop } from '../testing/test-shop.ts';

it.each([24 * 60 * minute, -24 * 60 * minute])(
  'counts money on its day, with a clock wrong by %d ms',
  async (ahead) => {
    const shop = await testShop();
    const counter = shop.newDevice(ahead);
    const other = shop.newDevice();
    await shop.signIn(counter, 'owner');
    const engine = counter.read(syncEngineProvider);
    await engine.requestSync();
    await expect.poll(() => counter.read(clockProvider)()).toBe(other.read(clockProvider)());
    expect(counter.read(todayProvider)).toBe(other.read(todayProvider));

    const [device] = emptyIntake().devices;
    const devices = [{ ...device!, problemText: 'Écran cassé' }];
    const customer = { phone: '0555123456', name: 'Zoé' };
    const deposit = { deposit: '2000', depositMethod: 'card_tpe' } as const;
    await saveRepair(counter, { ...emptyIntake(), ...customer, ...deposit, devices });
    await engine.requestSync();
    const taken = await shop.context.database.all(
      sql`SELECT * FROM ${payments} WHERE amount = 200000 ORDER BY created_at DESC LIMIT 1`,
      payments,
    );
    expect(taken).toMatchObject([{ receivedAt: other.read(clockProvider)() }]);
    await engine.stop();
  },
);
