import { type FunctionalCheck, functionalChecks } from '#core/codes/devices.ts';
import { boolSetting, type TenantSettings } from '#core/settings/tenant-settings.ts';
import type { FunctionalChecks } from './functional-checks.ts';

/** The checks that the shop makes on each device; none unless it wants them. */
export function enabledFunctionalChecks(settings: TenantSettings): readonly FunctionalCheck[] {
  if (!boolSetting(settings, 'cases.functional_checks_enabled', false)) return [];
  const chosen = settings['cases.functional_checks'];
  return Array.isArray(chosen)
    ? functionalChecks.all.filter((check) => chosen.includes(check))
    : functionalChecks.all;
}

/** Those, and what was checked already, in the usual order. */
export function checksToShow(
  enabled: readonly FunctionalCheck[],
  made: FunctionalChecks,
): readonly FunctionalCheck[] {
  return functionalChecks.all.filter((check) => enabled.includes(check) || made[check]);
}
