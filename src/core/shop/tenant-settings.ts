import { syncSessionProvider } from '#core/auth/session.ts';
import { isJsonObject, readJson } from '#core/data/json.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { json } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { family, live, type Provider, service } from '#core/providers/index.ts';

/** The shop's settings for all its devices, by key. Read a single one through its `setting`. */
export type TenantSettings = Readonly<Record<string, unknown>>;

const none: TenantSettings = {};

const settingsOfShop = family((tenantId: string) =>
  live('settingsOfShop', (ref) =>
    ref.watch(appDatabaseProvider).watch((read) => readTenantSettings(read, tenantId)),
  ),
);

/** The settings of the signed-in shop. Empty until they have been read. */
export const tenantSettingsProvider = service('tenantSettings', (ref): TenantSettings => {
  const shop = ref.watch(syncSessionProvider)?.tenantId;
  return (shop && ref.watch(settingsOfShop(shop)).data) || none;
});

/** For code that needs the settings at once, without waiting for a provider. */
export async function readTenantSettings(read: Reader, tenantId: string): Promise<TenantSettings> {
  const rows = await read.all(sql`SELECT "values" FROM ${tenantSettings} WHERE ${liveRowsOf(tenantId)}`, {
    values: json(),
  });
  return mergeSettings(rows.map(({ values }) => values));
}

/** Joins the sections in which the settings are stored. Unreadable ones are left out. */
function mergeSettings(sections: readonly string[]): TenantSettings {
  return Object.assign({}, ...sections.map((section) => readJson(section)).filter(isJsonObject));
}

/** A setting, as a provider of its value. `of` reads it from settings that are already at hand. */
export interface Setting<T> extends Provider<T> {
  of(settings: TenantSettings): T;
}

/**
 * Declares a setting of the shop with its default. The key appears nowhere else: all code reads the setting through this.
 *
 *     export const uncollectedDaysSetting = setting('cases.uncollected_reminder_days', 7);
 *     const days = useWatch(uncollectedDaysSetting);
 *     uncollectedDaysSetting.of(await readTenantSettings(tx, tenantId)) // in a transaction, or on the server
 *
 * A stored value of another type than the default is ignored. For values that are neither a switch nor a whole number, pass
 * a function that reads them: `setting('shop.email', textOf)`, `setting('sales.default_price_tier', priceTiers.read)`.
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
