import { syncSessionProvider } from '#core/auth/session.ts';
import { isJsonObject, readJson } from '#core/data/json.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { json } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { family, live, type Provider, service } from '#core/providers/index.ts';

/** What the shop has set for all its devices, by key. `setting` says how one of them is read. */
export type TenantSettings = Readonly<Record<string, unknown>>;

const none: TenantSettings = {};

const settingsOfShop = family((tenantId: string) =>
  live('settingsOfShop', (ref) =>
    ref.watch(appDatabaseProvider).watch((read) => readTenantSettings(read, tenantId)),
  ),
);

/** The settings of the signed-in shop; none of them until they have been read. */
export const tenantSettingsProvider = service('tenantSettings', (ref): TenantSettings => {
  const shop = ref.watch(syncSessionProvider)?.tenantId;
  return (shop && ref.watch(settingsOfShop(shop)).data) || none;
});

/** For work that cannot wait until a provider has them. */
export async function readTenantSettings(read: Reader, tenantId: string): Promise<TenantSettings> {
  const rows = await read.all(sql`SELECT "values" FROM ${tenantSettings} WHERE ${liveRowsOf(tenantId)}`, {
    values: json(),
  });
  return mergeSettings(rows.map(({ values }) => values));
}

/** Puts the sections together. One that cannot be read is left out. */
function mergeSettings(sections: readonly string[]): TenantSettings {
  return Object.assign({}, ...sections.map((section) => readJson(section)).filter(isJsonObject));
}

/** One of them: a provider of its value. `of` finds it among settings that were read otherwise. */
export interface Setting<T> extends Provider<T> {
  of(settings: TenantSettings): T;
}

/**
 * Declares a setting of the shop with its default. Its key stands nowhere else: everybody reads it by this.
 *
 *     export const uncollectedDaysSetting = setting('cases.uncollected_reminder_days', 7);
 *     const days = useWatch(uncollectedDaysSetting);
 *     uncollectedDaysSetting.of(await readTenantSettings(tx, tenantId)) // in a transaction, or on the server
 *
 * A value of another kind than the default counts as not set. A function in the default's place reads what is neither
 * a switch nor a whole number: `setting('shop.email', textOf)`, `setting('sales.default_price_tier', priceTiers.read)`.
 */
export function setting(key: string, fallback: boolean): Setting<boolean>;
export function setting(key: string, fallback: number): Setting<number>;
export function setting<T>(key: string, read: (stored: unknown) => T): Setting<T>;
export function setting(key: string, kind: unknown): Setting<unknown> {
  const read = typeof kind === 'function' ? kind : (stored: unknown) => sameKind(stored, kind);
  const of = (settings: TenantSettings) => read(settings[key]);
  return { ...service(key, (ref) => of(ref.watch(tenantSettingsProvider))), of };
}

function sameKind(stored: unknown, fallback: unknown): unknown {
  if (typeof stored !== typeof fallback) return fallback;
  return typeof stored === 'number' ? Math.trunc(stored) : stored;
}
