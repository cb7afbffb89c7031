import { beginsTransaction, endsTransaction, type SqlEngine } from '../sql-engine.ts';
import { DeviceLostError } from './device-lost.ts';
import type { HostLink } from './host-link.ts';
import { packCall } from './packed-call.ts';

/**
 * The database behind the host. If the connection is lost during a transaction, the rest of that transaction is refused, and
 * not run separately.
 */
export function hostDatabase(link: HostLink): SqlEngine {
  let transactionOn: number | undefined;
  return {
    async execute(calls, { atomic = false } = {}) {
      const lost = transactionOn !== undefined && transactionOn !== link.connection;
      if (endsTransaction(calls)) transactionOn = undefined;
      if (lost) throw new DeviceLostError('transaction');
      const starts = beginsTransaction(calls);
      if (starts) transactionOn = link.connection;
      try {
        return await link.call('execute', calls.map(packCall), atomic);
      } catch (error) {
        if (starts) transactionOn = undefined;
        throw error;
      }
    },
    async openSnapshot() {
      await link.call('openSnapshot');
      const { connection } = link;
      return {
        async read(calls) {
          // After a new connection, the snapshot would be of another moment.
          if (connection !== link.connection) throw new DeviceLostError('transaction');
          return link.call('readSnapshot', calls);
        },
        close: () => link.call('closeSnapshot'),
      };
    },
    async close() {
      try {
        await link.call('closeDatabase');
      } catch (error) {
        // What this page has lost, it need not close.
        if (!(error instanceof DeviceLostError)) throw error;
      }
    },
  };
}
