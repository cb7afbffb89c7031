import { trimToNull } from '#core/data/trim-to-null.ts';
import type { Row } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { requireCustomer } from './require-customer.ts';

/** The marks that staff give a customer. Those that are left out stay as they are. */
export interface CustomerFlags {
  readonly isVip?: boolean;
  readonly paysLate?: boolean;
  /** Why the customer is blacklisted. Null takes them off the blacklist. */
  readonly blacklist?: { readonly reason: string } | null;
  /** The reason that was on the screen. A colleague may have written another one meanwhile. */
  readonly seen?: Pick<Row<typeof customers>, 'blacklistReason'>;
}

export async function setFlags(
  tx: SyncTransaction,
  customerId: string,
  { blacklist, seen, ...flags }: CustomerFlags,
): Promise<void> {
  await requireCustomer(tx, tx.actor.tenantId, customerId);
  const changes = {
    ...flags,
    ...(blacklist !== undefined && {
      isBlacklisted: blacklist !== null,
      blacklistReason: blacklist && trimToNull(blacklist.reason),
      blacklistedAt: blacklist && tx.now,
      blacklistedBy: blacklist && tx.actor.userId,
    }),
  };
  await tx.update(customers, customerId, changes, { seen });
}
