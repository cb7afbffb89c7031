/*
 * Supplies the lists from which an intake is filled in: device categories, common problems and
 * technicians. Each provider depends on the sync session, takes the tenant from it and runs its
 * query through the `watch` of the app database. The queries leave out rows of other tenants and
 * inactive ones, and they fix the order in which the choices appear.
 */
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { string, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { users } from '#core/db/tables/users.ts';
import { storedText } from '#core/l10n/stored-text.ts';
import type { Text } from '#core/l10n/text.ts';
import { liveBy } from '#core/providers/index.ts';

// What the shop offers to choose from when a device comes in.

export interface DeviceCategory {
  readonly id: string;
  readonly name: Text;
  readonly icon: string;
}

/** In the shop's own order: the first is the usual one. */
export const deviceCategoriesProvider = liveBy(
  'deviceCategories',
  syncSessionProvider,
  [],
  (ref, { tenantId }) =>
    ref.watch(appDatabaseProvider).watch(async (read): Promise<DeviceCategory[]> => {
      // `name` settles the order between categories with the same `sort_order`, so the list does
      // not jump between two reads.
      const rows = await read.all(
        sql`SELECT * FROM ${deviceCategories} WHERE ${liveRowsOf(tenantId)} AND is_active ORDER BY sort_order, name`,
        deviceCategories,
      );
      // `storedText` joins the plain name and its translations into one `Text`, which the screen
      // can show in its own language.
      return rows.map(({ id, name, nameI18n, icon }) => ({ id, name: storedText(name, nameI18n), icon }));
    }),
);

export interface CommonProblem {
  readonly id: string;
  readonly label: Text;
  /** The only kind of device that has it; none for any device. */
  readonly deviceCategoryId: string | null;
}

/** Those that come up most first. */
export const commonProblemsProvider = liveBy('commonProblems', syncSessionProvider, [], (ref, { tenantId }) =>
  ref.watch(appDatabaseProvider).watch(async (read): Promise<CommonProblem[]> => {
    // Problems used equally often fall back to the shop's own order, then to the label.
    const rows = await read.all(
      sql`SELECT * FROM ${commonProblems} WHERE ${liveRowsOf(tenantId)} AND is_active
            ORDER BY usage_count DESC, sort_order, label`,
      commonProblems,
    );
    return rows.map(({ id, label, labelI18n, deviceCategoryId }) => ({
      ...{ id, deviceCategoryId },
      label: storedText(label, labelI18n),
    }));
  }),
);

/**
 * The query picks active users whatever their role. It selects two columns, so it names a reader
 * for both instead of passing the whole table.
 */
export interface Technician {
  readonly id: string;
  readonly name: string;
}

/** Everybody who works in the shop. */
export const techniciansProvider = liveBy('technicians', syncSessionProvider, [], (ref, { tenantId }) =>
  ref
    .watch(appDatabaseProvider)
    .watch(
      (read): Promise<Technician[]> =>
        read.all(
          sql`SELECT id, name FROM ${users} WHERE ${liveRowsOf(tenantId)} AND status = 'active' ORDER BY name`,
          { id: uuid(), name: string() },
        ),
    ),
);
