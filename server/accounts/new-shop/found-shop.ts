import { sql } from '#core/db/sql.ts';
import { branches } from '#core/db/tables/branches.ts';
import { users } from '#core/db/tables/users.ts';
import { insert } from '#core/db/write.ts';
import { changeSettings } from '../../store/change-settings.ts';
import { credentials, roles, shops } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { type DefaultRoleName, defaultRoles } from './default-roles.ts';

interface NewShop {
  readonly name: string;
  readonly locale: string;
  readonly address?: string;
  readonly legal?: readonly { readonly label: string; readonly value: string }[];
  /** The first is the main one. */
  readonly branches: readonly { readonly id: string; readonly name: string; readonly city?: string }[];
}

/** Founds a shop, with its branches and the usual roles. */
export async function foundShop(shop: ShopWriter, newShop: NewShop): Promise<void> {
  const { tenantId: id, tx } = shop;
  const { name, locale, address, legal = [] } = newShop;
  await tx.run(
    insert(shops, { id, name, locale, slug: slugOf(name, id), address, legal: JSON.stringify(legal) }),
  );
  const usual = Object.entries(defaultRoles).map(([role, { label, permissions, ...limits }]) =>
    insert(roles, {
      tenantId: id,
      name: role,
      label: JSON.stringify(label),
      isSystem: true,
      isOwner: role === 'owner',
      maxDiscountPercent: 'maxDiscount' in limits ? limits.maxDiscount : null,
      permissions: JSON.stringify(permissions),
    }),
  );
  await tx.batch(usual);
  // Where it would be turned on, the website of a real server, there is nothing here.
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
  /** Where they work; none means everywhere. */
  readonly branchIds?: readonly string[];
  readonly passwordHash?: string | undefined;
  readonly pinHash?: string | undefined;
  readonly twoFactorSecret?: string | undefined;
}

/** Gives somebody a place in the shop, from now on. Returns their id. */
export async function addMember(shop: ShopWriter, member: NewMember): Promise<string> {
  const { name, phone, locale, role, branchIds = [], ...secrets } = member;
  const place = await shop.tx.first(
    sql`SELECT * FROM ${roles} WHERE tenant_id = ${shop.tenantId} AND name = ${role}`,
    roles,
  );
  const userId = await shop.create(users, {
    ...(member.id && { id: member.id }),
    name,
    phone,
    locale,
    status: 'active',
    isOwner: role === 'owner',
    activatedAt: shop.now,
  });
  const { passwordHash, pinHash, twoFactorSecret } = secrets;
  await shop.tx.run(
    insert(credentials, {
      userId,
      tenantId: shop.tenantId,
      roleId: place!.id,
      branchIds: JSON.stringify(branchIds),
      passwordHash,
      pinHash,
      twoFactorSecret,
    }),
  );
  return userId;
}

/** The shop's name for an address; an Arabic one has no letters for that. */
function slugOf(name: string, id: string): string {
  const letters = name.normalize('NFD').toLowerCase().replace(/\p{M}/gu, '');
  const words = letters.match(/[a-z0-9]+/g) ?? ['atelier'];
  return [...words, id.slice(-4)].join('-');
}
