import type { Permission } from '#core/auth/permissions.ts';
import { destinations } from './destinations.ts';

interface Rule {
  readonly path: string;
  /** One of them is enough. */
  readonly permissions: readonly Permission[];
}

/** Each rule holds for everything below its path too. A destination's permissions are its rule. */
const rules: readonly Rule[] = [
  { path: '/cases/new', permissions: ['cases.create'] },
  { path: '/used-devices/buy', permissions: ['used_devices.manage'] },
  { path: '/sales/history', permissions: ['sales.create', 'reports.financial'] },
  { path: '/users/roles', permissions: ['users.manage', 'roles.manage'] },
  ...destinations.filter(({ permissions }) => permissions.length > 0),
];

/** What opens a location, by the rule with the longest path. Most pages check for themselves what they need besides. */
export function neededPermissions(path: string): readonly Permission[] {
  const fitting = rules.filter((rule) => path === rule.path || path.startsWith(`${rule.path}/`));
  fitting.sort((a, b) => b.path.length - a.path.length);
  return fitting[0]?.permissions ?? [];
}
