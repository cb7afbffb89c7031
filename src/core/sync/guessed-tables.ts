import type { SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';

/** The tables with figures that devices work out ahead, until the server sends its own. */
export const guessedTables: readonly SyncedTable[] = [
  customers,
  customerPhones,
  cases,
  parts,
  payments,
  paymentAllocations,
  usedDevices,
];
