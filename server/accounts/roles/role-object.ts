import { readObject } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { roles } from '../../store/server-tables.ts';
import { defaultRoles } from '../new-shop/default-roles.ts';
import { rightsOf } from './role-rights.ts';

type Role = Row<typeof roles>;

/** A role as the app lists it for somebody who assigns roles. */
export function roleSummary({ id, name, label, isSystem }: Role) {
  const known = isSystem ? Object.entries(defaultRoles).find(([key]) => key === name) : undefined;
  return {
    id,
    name,
    label: readObject(label),
    description: known?.[1].description ?? {},
    is_system: isSystem,
  };
}

/** A role with its permissions, for somebody who edits it. */
export function roleObject(role: Role, usersCount = 0) {
  const { permissions, maxDiscountPercent, statusTargets } = rightsOf(role);
  return {
    ...roleSummary(role),
    is_owner: role.isOwner,
    max_discount_percent: maxDiscountPercent,
    status_targets: statusTargets,
    permissions,
    users_count: usersCount,
  };
}
