import { type FunctionalCheck, functionalChecks } from '#core/codes/devices.ts';
import { setting, type TenantSettings } from '#core/shop/tenant-settings.ts';
import type { FunctionalChecks } from './functional-checks.ts';

const areChecksMade = setting('cases.functional_checks_enabled', false);
const chosenChecks = setting('cases.functional_checks', (chosen) =>
  Array.isArray(chosen)
    ? functionalChecks.all.filter((check) => chosen.includes(check))
    : functionalChecks.all,
);

/** The checks that the shop has chosen to make on each device, if it makes any. */
export function enabledFunctionalChecks(settings: TenantSettings): readonly FunctionalCheck[] {
  return areChecksMade.of(settings) ? chosenChecks.of(settings) : [];
}

/** The enabled checks and those that already have a result, in the usual order. */
export function checksToShow(
  enabled: readonly FunctionalCheck[],
  made: FunctionalChecks,
): readonly FunctionalCheck[] {
  return functionalChecks.all.filter((check) => enabled.includes(check) || made[check]);
}
