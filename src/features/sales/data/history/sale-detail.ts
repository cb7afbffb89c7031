/*
 * Looks up one sale by its id and adds its lines and payments to the summary that the lists show
 * too. The summary is read first and decides whether there is a sale to show; the other two reads
 * start only then, side by side.
 */
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import {
  readSaleLines,
  readSaleTenders,
  type SaleLineSummary,
  type SaleTender,
} from '#features/payments/data/index.ts';
import { readSales, type SaleSummary } from './sale-summary.ts';

/** One sale with its lines, its payments and what was given back. */
export interface SaleDetail extends SaleSummary {
  readonly lines: readonly SaleLineSummary[];
  readonly tenders: readonly SaleTender[];
}

export const saleDetailProvider = shopQueryBy('saleDetail', undefined, readSaleDetail);

async function readSaleDetail(read: Reader, viewer: Viewer, id: string): Promise<SaleDetail | undefined> {
  const { tenantId } = viewer;
  // readSales adds no shop condition of its own, so this one must name the shop as well as the id.
  const [sale] = await readSales(read, viewer, sql`s.id = ${id} AND ${liveRowsOf(tenantId, 's')}`);
  if (!sale) return undefined;
  const [lines, tenders] = await Promise.all([
    readSaleLines(read, tenantId, id),
    readSaleTenders(read, tenantId, id),
  ]);
  return { ...sale, lines, tenders };
}
