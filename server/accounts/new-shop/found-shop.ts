import { sql } from '#core/db/sql.ts';
import type { PartialRow, Row } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { users } from '#core/db/tables/users.ts';
import { insert } from '#core/db/write.ts';
import { changeSettings } from '../../store/change-settings.ts';
import { credentials, roles, shops } from '../../store/server-tables.ts';
import type { ShopValues, ShopWriter } from '../../store/shop-writer.ts';
import { storedRights } from '../roles/role-rights.ts';
import { type DefaultRoleName, defaultRoles, usualRights } from './default-roles.ts';

interface NewShop {
  readonly name: string;
  readonly locale: string;
  readonly address?: string;
  readonly legal?: readonly { readonly label: string; readonly value: string }[];
  /** The first is the main branch. */
  readonly branches: readonly { readonly id: string; readonly name: string; readonly city?: string }[];
}

/** Founds a shop, with its branches and the usual roles. */
export async function foundShop(shop: ShopWriter, newShop: NewShop): Promise<void> {
  const { tenantId: id, tx } = shop;
  const { name, locale, address, legal = [] } = newShop;
  await tx.run(
    insert(shops, { id, name, locale, slug: slugOf(name, id), address, legal: JSON.stringify(legal) }),
  );
  const usual = Object.entries(defaultRoles).map(([role, { label }]) =>
    insert(roles, {
      tenantId: id,
      name: role,
      label: JSON.stringify(label),
      isSystem: true,
      ...storedRights(usualRights(role)!),
    }),
  );
  await tx.batch(usual);
  // On a real server owners turn this on at its website. There is no such website here.
  await changeSettings(shop, 'used_devices', { 'used_devices.enabled': true });
  for (const [index, branch] of newShop.branches.entries()) {
    await shop.create(branches, { ...branch, code: String(index + 1), isDefault: index === 0 });
  }
}

interface NewMember {
  readonly id?: string;
  readonly name: string;
  /** In international form. */
  readonly phone: string;
  readonly locale: string;
  readonly role: DefaultRoleName;
  /** The branches they work in. None means all. */
  readonly branchIds?: readonly string[];
  readonly passwordHash?: string | undefined;
  readonly pinHash?: string | undefined;
  readonly twoFactorSecret?: string | undefined;
  readonly tourCompletedAt?: number;
}

/** Adds a member who can work from now on. Returns their id. */
export async function addMember(shop: ShopWriter, member: NewMember): Promise<string> {
  const { id, name, phone, locale, role, branchIds = [], tourCompletedAt, ...secrets } = member;
  const place = await shop.tx.first(
    sql`SELECT * FROM ${roles} WHERE tenant_id = ${shop.tenantId} AND name = ${role}`,
    roles,
  );
  const person = {
    ...(id && { id }),
    name,
    phone,
    locale,
    status: 'active',
    activatedAt: shop.now,
    tourCompletedAt,
  } as const;
  return addToTeam(shop, place!, person, { branchIds: JSON.stringify(branchIds), ...secrets });
}

/** Stores who a member is, what they may do, and where. */
export async function addToTeam(
  shop: ShopWriter,
  role: Row<typeof roles>,
  person: ShopValues<typeof users>,
  access: PartialRow<typeof credentials>,
): Promise<string> {
  const userId = await shop.create(users, { ...person, isOwner: role.isOwner });
  const place = { userId, tenantId: shop.tenantId, roleId: role.id };
  await shop.tx.run(insert(credentials, { ...access, ...place }));
  return userId;
}

/** The shop's name as it can stand in a web address. Arabic names have no such letters, so the id takes their place. */
function slugOf(name: string, id: string): string {
  const letters = name.normalize('NFD').toLowerCase().replace(/\p{M}/gu, '');
  const words = letters.match(/[a-z0-9]+/g) ?? ['atelier'];
  return [...words, id.slice(-4)].join('-');
}
