import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { RoleRights } from './role.ts';

/** What somebody is about to change of a role. */
export interface RoleChanges {
  readonly added: readonly string[];
  readonly removed: readonly string[];
  readonly discount: boolean;
  readonly statuses: boolean;
  readonly count: number;
}

export function changesOfRights(before: RoleRights, after: RoleRights): RoleChanges {
  const added = [...after.permissions].filter((key) => !before.permissions.has(key));
  const removed = [...before.permissions].filter((key) => !after.permissions.has(key));
  const discount = before.maxDiscountPercent !== after.maxDiscountPercent;
  const statuses = !sameValue(before.statusTargets, after.statusTargets);
  return {
    added,
    removed,
    discount,
    statuses,
    count: added.length + removed.length + Number(discount) + Number(statuses),
  };
}

/** The set with the item, or without it where it has it. */
export function toggled<T>(set: ReadonlySet<T>, item: T): ReadonlySet<T> {
  const others = new Set(set);
  if (!others.delete(item)) others.add(item);
  return others;
}

/** All of them are no limit, also for statuses that are still to come. */
export function withStatusToggled(
  targets: RoleRights['statusTargets'],
  status: CaseStatus,
): RoleRights['statusTargets'] {
  const left = toggled(targets ?? new Set(caseStatuses.all), status);
  return left.size === caseStatuses.all.length ? undefined : left;
}
