import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { insert } from '#core/db/write.ts';
import { bookings } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/** Notes that the server hears now of a payment, or of the end of a visit. It counts once, however often it is told. */
export async function book({ tx, tenantId, now }: ShopWriter, rowId: string): Promise<void> {
  await tx.run(sql`${insert(bookings, { rowId, tenantId, bookedAt: now })} ON CONFLICT DO NOTHING`);
}

/** The time of what another program has booked before the shop came here. */
const elsewhere = 0;

/** Keeps an imported payment out of the accountant's files, as the shop's former program has declared it. */
export async function leaveToFormerProgram({ tx, tenantId }: ShopWriter, rowId: string): Promise<void> {
  await tx.run(insert(bookings, { rowId, tenantId, bookedAt: elsewhere }));
}

/** A condition on what was booked at this moment: it belongs to the accountant's files. */
export const isBookedHere = (bookedAt: Sql) => sql`${bookedAt} <> ${elsewhere}`;

/**
 * When the payments of a repair were booked, by id, and its visits, by number. Nothing is noted of what the server has written
 * itself, or of older rows.
 */
export async function bookedTimes(
  read: Reader,
  caseId: string,
): Promise<ReadonlyMap<string | number, number>> {
  const visits = await read.all(
    sql`SELECT k.number, b.booked_at FROM ${caseCycles} k JOIN ${bookings} b ON b.row_id = k.id WHERE k.case_id = ${caseId}`,
    { ...pick(caseCycles, 'number'), ...pick(bookings, 'bookedAt') },
  );
  const paid = await read.all(
    sql`SELECT * FROM ${bookings} WHERE row_id IN (
          SELECT id FROM ${payments} WHERE case_id = ${caseId}
          UNION SELECT payment_id FROM ${paymentAllocations} WHERE case_id = ${caseId})`,
    bookings,
  );
  return new Map<string | number, number>([
    ...visits.map(({ number, bookedAt }) => [number, bookedAt] as const),
    ...paid.map(({ rowId, bookedAt }) => [rowId, bookedAt] as const),
  ]);
}
