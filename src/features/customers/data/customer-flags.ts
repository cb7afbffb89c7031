import { trimToNull } from '#core/data/trim-to-null.ts';
import type { Row } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { requireCustomer } from './require-customer.ts';

/** What the staff marks a customer with. What is left out stays as it is. */
export interface CustomerFlags {
  readonly isVip?: boolean;
  readonly paysLate?: boolean;
  /** Why the customer is on the blacklist; nothing takes them off it. */
  readonly blacklist?: { readonly reason: string } | null;
  /** What was known of them: another member may have found a worse reason meanwhile. */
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
