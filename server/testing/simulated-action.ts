import { createServerAction, type ServerAction } from '#core/sync/server-action.ts';

type Context = Parameters<typeof createServerAction>[0];

/**
 * What only the server does, as a simulated device asks for it. An answer that it cannot store is a fault.
 *
 *     const server = simulatedAction({ api: device.api('good'), database: device.database });
 */
export function simulatedAction(context: Pick<Context, 'api' | 'database'> & Partial<Context>): ServerAction {
  return createServerAction({
    tenantId: () => 'shop',
    sync: () => {},
    notStored(error) {
      throw error;
    },
    ...context,
  });
}
