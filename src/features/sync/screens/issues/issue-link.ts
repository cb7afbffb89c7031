/*
 * Finds the page of the record behind an issue by looking up its table in a map of path builders.
 */
import { casePath } from '#features/cases/index.ts';
import { customerPath } from '#features/customers/index.ts';
import { partPath } from '#features/parts/index.ts';
import { quotePath } from '#features/quotes/index.ts';
import { salePath } from '#features/sales/index.ts';
import { usedDevicePath } from '#features/used-devices/index.ts';
import type { RefusedAction } from '../../data/refused-actions.ts';

/**
 * Keyed by table name. The value type includes undefined, so that callers must allow for tables
 * without a page.
 */
const pathsByTable: Readonly<Record<string, ((id: string) => string) | undefined>> = {
  cases: casePath,
  customers: customerPath,
  parts: partPath,
  quotes: quotePath,
  sales: salePath,
  used_devices: usedDevicePath,
};

export function issueLink({ page }: RefusedAction): string | undefined {
  // Gives undefined without a page or a known table, and the cards then leave out their open
  // button.
  return page && pathsByTable[page.table]?.(page.id);
}
