import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { RoleRights } from './role.ts';

/** The changes of a role that have not been saved yet. */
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

/** Adds the item to the set, or removes it if it is there. */
export function toggled<T>(set: ReadonlySet<T>, item: T): ReadonlySet<T> {
  const others = new Set(set);
  if (!others.delete(item)) others.add(item);
  return others;
}

/** If all statuses are chosen, there is no limit, so that later versions' statuses are included. */
export function withStatusToggled(
  targets: RoleRights['statusTargets'],
  status: CaseStatus,
): RoleRights['statusTargets'] {
  const left = toggled(targets ?? new Set(caseStatuses.all), status);
  return left.size === caseStatuses.all.length ? undefined : left;
}
