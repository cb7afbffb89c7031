import { live } from '#core/providers/index.ts';

/** What the shop has set for all its devices, by key (`quotes.enabled`). Each reader knows its own default. */
export type TenantSettings = Readonly<Record<string, unknown>>;

export const tenantSettingsProvider = live('tenantSettings', async (): Promise<TenantSettings> => ({}));

/** A setting that is on or off; anything but a boolean counts as not set. */
export function boolSetting(settings: TenantSettings | undefined, key: string, fallback: boolean): boolean {
  const value = settings?.[key];
  return typeof value === 'boolean' ? value : fallback;
}
