import { syncSessionProvider } from '#core/auth/session.ts';
import { isJsonObject, readJson } from '#core/data/json.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { json } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { family, live, service } from '#core/providers/index.ts';

/** What the shop has set for all its devices, by key (`quotes.enabled`). Each reader knows its own default. */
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

/** A setting that is on or off; anything but a boolean counts as not set. */
export function boolSetting(settings: TenantSettings | undefined, key: string, fallback: boolean): boolean {
  const value = settings?.[key];
  return typeof value === 'boolean' ? value : fallback;
}

/** A whole number; a text that looks like one counts as not set. */
export function intSetting(settings: TenantSettings | undefined, key: string, fallback: number): number {
  const value = settings?.[key];
  return typeof value === 'number' ? Math.trunc(value) : fallback;
}

export function textSetting(settings: TenantSettings | undefined, key: string): string | undefined {
  const value = settings?.[key];
  return typeof value === 'string' ? value : undefined;
}
