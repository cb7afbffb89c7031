/*
 * Imports labor prices: a row without a counterpart becomes a new line, and a matching one is
 * skipped or gets a new price. Checking loads the shop's active lines once and compares rows by a
 * key of category, brand, model and repair label. Ids promised to earlier rows are kept in
 * `brought`, so both checking and writing have to follow the order of the file.
 */
import type { ImportFieldOf } from '#core/codes/imports.ts';
import { newId } from '#core/data/new-id.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { laborPriceList } from '#core/db/tables/labor-price-list.ts';
import { RowReader } from '../values/row-reader.ts';
import { sameName } from '../values/same-name.ts';
import type { Finding, ImportKind } from './import-kind.ts';
import { deviceCategoriesNamed, growing } from './named-rows.ts';

type Field = ImportFieldOf<'labor_prices'>;

const required: readonly Field[] = ['repair_label', 'labor_price'];
const shape = pick(laborPriceList, 'id', 'deviceCategoryId', 'brand', 'model', 'repairLabel');

export const laborPricesImport: ImportKind<'labor_prices'> = {
  type: 'labor_prices',
  table: laborPriceList,
  required,
  amounts: ['labor_price'],
  // There is no option to create duplicates: with two prices for the same work, nobody would know which one applies.
  strategies: ['skip', 'update'],
  async examine(place, rows) {
    const { tx, tenantId, strategy, brought, now } = place;
    const categories = growing(place, await deviceCategoriesNamed(place), deviceCategories);
    const stored = await tx.all(
      sql`SELECT * FROM ${laborPriceList} WHERE ${liveRowsOf(tenantId)} AND is_active`,
      shape,
    );
    const known = new Map(stored.map((line) => [keyOf(line), line.id]));
    return rows.map((cells): Finding => {
      const row = new RowReader<Field>(cells, required);
      const line = {
        deviceCategoryId: row.read('category', categories.find, 'unknown'),
        brand: row.text('brand', 0, 60),
        model: row.text('model', 0, 80),
        repairLabel: row.text('repair_label', 2, 200) ?? '',
        price: row.amount('labor_price') ?? 0,
      };
      // A category that the shop lacks gets its id during `read`, so two rows that name the same
      // new category still produce the same key.
      const key = keyOf(line);
      // `brought` finds a line repeated within the file. Under `update`, the second row reads the
      // record that the first one created and sets its own price, so the last price stays.
      const same = known.get(key) ?? brought.get(key);
      // Comes before the check for errors: a row that matches a known line is skipped even if its
      // price cannot be read.
      if (same && strategy === 'skip') {
        return { outcome: 'skipped', isDuplicate: true, errors: { repair_label: ['labor_price_exists'] } };
      }
      if (row.isWrong) return { outcome: 'refused', errors: row.errors };
      const id = same ?? newId(now);
      brought.set(key, id);
      return {
        outcome: same ? 'updated' : 'created',
        isDuplicate: same !== undefined,
        async write(writer) {
          const { price } = line;
          if (same)
            await writer.update(laborPriceList, (await writer.shop.read(laborPriceList, id))!, { price });
          else {
            // The price refers to the category, which therefore has to exist first.
            await categories.bring(writer, line.deviceCategoryId);
            await writer.create(laborPriceList, { ...line, id });
          }
        },
      };
    });
  },
};

/**
 * Builds the key for stored lines and for rows alike. A missing category, brand or model counts as
 * empty, so a line with just a brand and one with that brand and a model have different keys.
 */
function keyOf(
  line: Record<'deviceCategoryId' | 'brand' | 'model', string | null> & { repairLabel: string },
) {
  const { deviceCategoryId, brand, model, repairLabel } = line;
  return [deviceCategoryId ?? '', ...[brand, model, repairLabel].map((name) => sameName(name ?? ''))].join(
    '|',
  );
}
