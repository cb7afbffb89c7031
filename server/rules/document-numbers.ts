import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type ReferenceSequence, referenceSequences } from '#core/sync/reference-numbers.ts';
import type { Member } from '../accounts/member.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { reserveRange } from '../sync/reference-ranges.ts';

/** `documentNumber('FAC', 12)` is `FAC-000012`. */
export function documentNumber(prefix: string, sequence: number): string {
  return `${prefix}-${String(sequence).padStart(6, '0')}`;
}

/** The sequence number in a document's number: 12 for `FAC-000012`, 0 if there is none. */
export function sequenceOf(number: string | null | undefined): number {
  return Number(/\d+$/.exec(number ?? '')?.[0] ?? 0);
}

/** The next invoice number. Invoice numbers must not have gaps, so only the server gives them out. */
export async function nextInvoiceNumber(shop: ShopWriter): Promise<string> {
  const last = await shop.tx.first(
    sql`SELECT max(invoice_number) AS number FROM ${cases} WHERE tenant_id = ${shop.tenantId}`,
    { number: cases.columns.invoiceNumber },
  );
  return documentNumber('FAC', sequenceOf(last?.number) + 1);
}

/** The next number for a document that the server creates. */
export async function nextNumber(
  shop: ShopWriter,
  holder: Pick<Member, 'tenantId' | 'deviceId'>,
  sequence: ReferenceSequence,
): Promise<string> {
  const range = await reserveRange(shop.tx, holder, sequence, shop.now, 1);
  return documentNumber(referenceSequences[sequence], range.range_start);
}

/**
 * Numbers for many documents that the server creates. All are reserved together when the first is needed.
 *
 *     const nextReference = numberSeries('case_reference', () => repairs.length);
 *     for (const repair of repairs) await shop.create(cases, { ...repair, reference: await nextReference(shop, member) });
 */
export function numberSeries(sequence: ReferenceSequence, count: () => number) {
  let next: number | undefined;
  return async (shop: ShopWriter, holder: Pick<Member, 'tenantId' | 'deviceId'>): Promise<string> => {
    next ??= (await reserveRange(shop.tx, holder, sequence, shop.now, count())).range_start;
    return documentNumber(referenceSequences[sequence], next++);
  };
}

export type NumberSeries = ReturnType<typeof numberSeries>;
