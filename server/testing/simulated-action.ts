import { createServerAction, type ServerAction } from '#core/sync/server-action.ts';

type Context = Parameters<typeof createServerAction>[0];

/**
 * Asks the server to do something, as a simulated device. Throws if the device cannot store the answer.
 *
 *     const server = simulatedAction({ api: device.api('good'), database: device.database });
 */
export function simulatedAction(context: Pick<Context, 'api' | 'database'> & Partial<Context>): ServerAction {
  return createServerAction({
    tenantId: () => 'shop',
    sync: () => {},
    isBehind: () => false,
    answersHeard: () => 0,
    now: Date.now,
    notStored(error) {
      throw error;
    },
    ...context,
  });
}
