import { dataIn } from '#core/api/own-answer.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import type { JsonObject } from '#core/data/json.ts';
import { numberOf, objectsOf, textOf, textsOf, wholeOf } from '#core/data/json-values.ts';
import { type RoleSummary, readRoleSummary } from '../team-member.ts';

export interface RoleRights {
  readonly permissions: ReadonlySet<string>;
  /** The highest discount. Undefined means no limit. */
  readonly maxDiscountPercent: number | undefined;
  /** The statuses that members may move a repair to. Undefined means any. */
  readonly statusTargets: ReadonlySet<CaseStatus> | undefined;
}

export interface Role extends RoleSummary {
  /** Whether it is a default role, which every shop has. Its rights can be reset. */
  readonly isSystem: boolean;
  /** The owner's role always allows everything. */
  readonly isOwner: boolean;
  readonly rights: RoleRights;
  readonly usersCount: number;
}

/** A group of permissions. The server provides its texts. */
export interface PermissionModule {
  readonly module: string;
  readonly label: string;
  readonly permissions: readonly PermissionItem[];
}

interface PermissionItem {
  readonly key: string;
  readonly label: string;
  readonly description: string;
  readonly isSensitive: boolean;
}

export function readRole(role: JsonObject): Role {
  const targets = role.status_targets;
  return {
    ...readRoleSummary(role),
    isSystem: role.is_system === true,
    isOwner: role.is_owner === true,
    rights: {
      permissions: new Set(textsOf(role.permissions)),
      maxDiscountPercent: numberOf(role.max_discount_percent),
      statusTargets: Array.isArray(targets) ? new Set(targets.filter(caseStatuses.has)) : undefined,
    },
    usersCount: wholeOf(role.users_count) ?? 0,
  };
}

export function writeRights({ permissions, maxDiscountPercent, statusTargets }: RoleRights) {
  return {
    permissions: [...permissions],
    max_discount_percent: maxDiscountPercent ?? null,
    status_targets: statusTargets ? [...statusTargets] : null,
  };
}

export function readModule(module: JsonObject): PermissionModule {
  return {
    module: textOf(module.module) ?? '',
    label: textOf(module.label) ?? '',
    permissions: objectsOf(module.permissions).map((permission) => {
      const key = textOf(permission.key) ?? '';
      return {
        key,
        label: textOf(permission.label) ?? key,
        description: textOf(permission.description) ?? '',
        isSensitive: permission.sensitive === true,
      };
    }),
  };
}

export function roleIn(answer: unknown): Role {
  return readRole(dataIn(answer));
}
