import { newId } from '#core/data/new-id.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { cashRegisterPath } from '#features/cash-register/paths.ts';
import { customerPath } from '#features/customers/paths.ts';
import { createQuote } from '#features/quotes/data/write/save-quote.ts';
import { quotePath } from '#features/quotes/paths.ts';
import { someQuote, someRules } from '#features/quotes/testing/some-quote.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { salePath } from '#features/sales/paths.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { buyDevice } from '#features/used-devices/data/buying/buy-device.ts';
import { usedDevicePath } from '#features/used-devices/paths.ts';
import { somePurchase } from '#features/used-devices/testing/some-purchase.ts';

interface Begun {
  /** Where it goes on. */
  readonly pages: readonly string[];
  readonly repairId?: string;
}

/** Begins something in the shop. */
export type Beginning = (tx: SyncTransaction) => Promise<Begun>;

export const phoneOf = (id: string) => `+2135${id.replace(/\D/g, '').slice(-8)}`;

export const beginnings = {
  'a quote': async (tx) => {
    const draft = someQuote();
    const quote = { ...draft, customerName: 'Amel', customerPhone: phoneOf(newId()) };
    return { pages: [quotePath(await createQuote(tx, quote, someRules()))] };
  },
  'a sale': async (tx) => {
    const customerId = await tx.create(customers, { name: 'Amel' });
    // Somebody has noted her twice.
    await tx.create(customers, { name: 'Amel' });
    const id = newId();
    const tenders = [{ method: 'cash', amount: 30_000 }] as const;
    await recordSale(tx, someSale({ id, customerId, lines: [{ unitPrice: 90_000 }], tenders }));
    return { pages: [salePath(id), customerPath(customerId)] };
  },
  'a used device': async (tx) => {
    const id = newId();
    await buyDevice(tx, somePurchase({ id, serialImei: '' }));
    return { pages: [usedDevicePath(id)] };
  },
  'the register': async () => ({ pages: [cashRegisterPath] }),
} satisfies Readonly<Record<string, Beginning>>;

export type BeginningName = keyof typeof beginnings;
