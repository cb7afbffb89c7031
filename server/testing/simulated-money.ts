import { createServerMoney, type ServerMoney } from '#features/payments/data/corrections/server-money.ts';
import { simulatedAction } from './simulated-action.ts';

/**
 * The payments that only the server can make, as a simulated device asks for them.
 *
 *     const money = simulatedMoney({ api: device.api('good'), database: device.database });
 */
export function simulatedMoney(
  context: Parameters<typeof simulatedAction>[0] & { branchId?: () => string | undefined },
): ServerMoney {
  return createServerMoney({ branchId: () => undefined, ...context, server: simulatedAction(context) });
}
