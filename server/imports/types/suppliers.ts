/*
 * Sorts the supplier rows of an import into skipped, refused, updated and created, and leaves the
 * writing to a callback on the finding. A supplier is recognised by keys made from its name and
 * phone, looked up among the stored suppliers and then in `brought`, which collects the keys of
 * rows accepted before. The result of a row therefore depends on the rows above it.
 */
import type { ImportFieldOf } from '#core/codes/imports.ts';
import { newId } from '#core/data/new-id.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { readEmail, readPhone } from '../values/read-values.ts';
import { RowReader } from '../values/row-reader.ts';
import { sameName } from '../values/same-name.ts';
import { whatIsSaid } from '../values/what-is-said.ts';
import type { Finding, ImportKind } from './import-kind.ts';

type Field = ImportFieldOf<'suppliers'>;

const required: readonly Field[] = ['name'];

export const suppliersImport: ImportKind<'suppliers'> = {
  type: 'suppliers',
  table: suppliers,
  required,
  strategies: ['skip', 'update', 'create'],
  async examine({ tx, tenantId, strategy, brought, now }, rows) {
    const stored = await tx.all(
      sql`SELECT id, name, phone FROM ${suppliers} WHERE ${liveRowsOf(tenantId)}`,
      pick(suppliers, 'id', 'name', 'phone'),
    );
    // A supplier with a phone has two entries. If several suppliers share a key, the last one read
    // keeps it.
    const known = new Map(stored.flatMap((supplier) => keysOf(supplier).map((key) => [key, supplier.id])));
    return rows.map((cells): Finding => {
      const row = new RowReader<Field>(cells, required);
      const supplier = readSupplier(row);
      const keys = keysOf(supplier);
      // The name key comes first, so if name and phone point to different suppliers, the name
      // decides.
      const same = keys.map((key) => known.get(key) ?? brought.get(key)).find(Boolean);
      if (same && strategy === 'skip') {
        return { outcome: 'skipped', isDuplicate: true, errors: { name: ['duplicate'] } };
      }
      if (row.isWrong) return { outcome: 'refused', errors: row.errors };
      const isUpdate = same !== undefined && strategy === 'update';
      const id = isUpdate ? same : newId(now);
      // Skipped and refused rows never get here, so later rows cannot match them.
      for (const key of keys) brought.set(key, id);
      return {
        outcome: isUpdate ? 'updated' : 'created',
        isDuplicate: same !== undefined,
        async write(writer) {
          // The supplier is read only now, because its id can come from an earlier row of the same
          // import, which was not stored yet during the examination.
          if (isUpdate) await writer.update(suppliers, (await writer.shop.read(suppliers, id))!, supplier);
          else await writer.create(suppliers, { ...supplier, id });
        },
      };
    });
  },
};

type Supplier = Pick<Row<typeof suppliers>, 'name'> & Partial<Row<typeof suppliers>>;

/** The supplier's data in a row. Empty cells leave the stored values as they are. */
function readSupplier(row: RowReader<Field>): Supplier {
  // The empty name only satisfies the type. `required` has already refused the row in that case.
  const name = row.text('name', 2, 120) ?? '';
  const said = {
    phone: row.read('phone', readPhone, 'phone'),
    email: row.read('email', readEmail, 'email'),
    address: row.lines('address', 0, 500),
    nif: row.text('nif', 0, 40),
    notes: row.lines('notes', 0, 5_000),
  };
  return { name, ...whatIsSaid(said) };
}

function keysOf({ name, phone }: { name: string; phone?: string | null }): string[] {
  return [`name ${sameName(name)}`, ...(phone ? [`phone ${phone}`] : [])];
}
