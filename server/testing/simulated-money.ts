import { createServerMoney, type ServerMoney } from '#features/payments/data/corrections/server-money.ts';

type Context = Parameters<typeof createServerMoney>[0];

/**
 * The money that the server moves, as a simulated device asks for it. An answer that it cannot store is a fault.
 *
 *     const money = simulatedMoney({ api: device.api('good'), database: device.database });
 */
export function simulatedMoney(context: Pick<Context, 'api' | 'database'> & Partial<Context>): ServerMoney {
  return createServerMoney({
    tenantId: () => 'shop',
    sync: () => {},
    notStored(error) {
      throw error;
    },
    ...context,
  });
}
