import { trimToNull } from '#core/data/trim-to-null.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { writeCustomer } from './write-customer.ts';

/** What the staff marks a customer with. What is left out stays as it is. */
export interface CustomerFlags {
  readonly isVip?: boolean;
  readonly paysLate?: boolean;
  /** Why the customer is on the blacklist; nothing takes them off it. */
  readonly blacklist?: { readonly reason: string } | null;
}

export function setFlags(
  writer: SyncWriter,
  customerId: string,
  { blacklist, ...flags }: CustomerFlags,
  now: number,
): Promise<void> {
  return writeCustomer(writer, customerId, (tx) =>
    tx.update(customers, customerId, {
      ...flags,
      ...(blacklist !== undefined && {
        isBlacklisted: blacklist !== null,
        blacklistReason: blacklist && trimToNull(blacklist.reason),
        blacklistedAt: blacklist && now,
        blacklistedBy: blacklist && tx.actor.userId,
      }),
    }),
  );
}
