import type { Permission } from '#core/auth/permissions.ts';
import { destinations } from './destinations.ts';

interface Rule {
  readonly path: string;
  /** One of these is enough. */
  readonly permissions: readonly Permission[];
}

/** A rule applies to its path and everything below. Each destination's permissions are a rule as well. */
const rules: readonly Rule[] = [
  { path: '/cases/new', permissions: ['cases.create'] },
  { path: '/used-devices/buy', permissions: ['used_devices.manage'] },
  { path: '/payments', permissions: ['payments.view'] },
  { path: '/sales/history', permissions: ['sales.create', 'reports.financial'] },
  { path: '/users/roles', permissions: ['users.manage', 'roles.manage'] },
  ...destinations.filter(({ permissions }) => permissions.length > 0),
];

/**
 * The permissions for a location, from the rule with the longest matching path. Many pages check further permissions
 * themselves.
 */
export function neededPermissions(path: string): readonly Permission[] {
  const fitting = rules.filter((rule) => path === rule.path || path.startsWith(`${rule.path}/`));
  fitting.sort((a, b) => b.path.length - a.path.length);
  return fitting[0]?.permissions ?? [];
}
