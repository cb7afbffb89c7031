/*
 * Creates, changes, resets and deletes the roles of one shop, through the transaction of the
 * ShopWriter it is given. Each change to an existing role starts with findRole, which limits the
 * search to that shop. Changed rights are checked against what the acting member may give, then
 * stored and announced to the role's members. keepInCharge comes last in changes and deletions,
 * when the new state is in place.
 */
import { type JsonObject, readObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { insert, update } from '#core/db/write.ts';
import { chooseAnOption } from '#core/l10n/words.ts';
import { invalid, Refusal } from '../../http/refusal.ts';
import { credentials, roles } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Member } from '../member.ts';
import { usualRights } from '../new-shop/default-roles.ts';
import { keepInCharge } from '../team/keep-in-charge.ts';
import { nameTaken, roleNameLength } from '../texts.ts';
import {
  type ChosenRights,
  limitsOf,
  noRights,
  type RoleRights,
  refusalToGive,
  refusalToGiveRole,
  rightsOf,
  storedRights,
} from './role-rights.ts';
import { countMembers, listRoles, tellOfRights } from './stored-roles.ts';

type Role = Row<typeof roles>;

export async function findRole({ tx, tenantId }: ShopWriter, id: number): Promise<Role> {
  const [role] = await listRoles(tx, tenantId, sql`id = ${id}`);
  if (!role) throw new Refusal(404, 'not_found');
  return role;
}

/**
 * Adds a role that allows nothing yet, or the same as `source`. Returns its id. Its limits are those of the member who makes
 * it, so that each right counts as soon as it is given.
 */
export async function addRole(
  shop: ShopWriter,
  member: Member,
  body: JsonObject,
  source?: Role,
): Promise<number> {
  const { tx, tenantId } = shop;
  const name = required(body, 'name', 'text').trim();
  if (name.length < 2 || name.length > 40) throw invalid({ name: roleNameLength });
  // A name is taken if it equals a role's name or one of its translated labels, whatever the case.
  // If a label holds "Technician", then " technician " is refused.
  const taken = (await listRoles(tx, tenantId)).flatMap((role) => [
    role.name,
    ...Object.values(readObject(role.label)),
  ]);
  if (taken.some((known) => String(known).toLowerCase() === name.toLowerCase())) {
    throw invalid({ name: nameTaken });
  }
  // A copy of the owner role is an ordinary role. In a new one, the member's limits replace those
  // in noRights.
  const rights = source ? { ...rightsOf(source), isOwner: false } : { ...noRights, ...limitsOf(member) };
  const row = insert(roles, { tenantId, name, ...storedRights(rights) });
  return (await tx.first(sql`${row} RETURNING id`, { id: integer() }))!.id;
}

/** Changes what all members of a role may do. */
export async function changeRights(
  shop: ShopWriter,
  member: Member,
  id: number,
  decide: (standing: RoleRights) => ChosenRights,
): Promise<number> {
  const role = await findRole(shop, id);
  if (role.isOwner) throw new Refusal(403, 'forbidden');
  const standing = rightsOf(role);
  // isOwner is set after the spread, so no decision can turn a role into an owner role.
  const given = { ...decide(standing), isOwner: false };
  const refusal = refusalToGive(member, given, standing);
  if (refusal) throw refusal;
  await shop.tx.run(update(roles, storedRights(given), sql`id = ${id}`));
  await tellOfRights(shop, sql`role_id = ${id}`);
  await keepInCharge(shop.tx, member, 'permissions');
  return id;
}

/** Resets a default role to what it allowed at first. */
export async function resetRights(shop: ShopWriter, member: Member, id: number): Promise<number> {
  const { name, isSystem } = await findRole(shop, id);
  // Roles made by the shop have no usual rights to go back to, even if they share a name with a
  // default role.
  const usual = isSystem ? usualRights(name) : undefined;
  if (!usual) throw new Refusal(403, 'forbidden');
  return changeRights(shop, member, id, () => usual);
}

/** Deletes a role. Its members get the role `heir`. */
export async function deleteRole(
  shop: ShopWriter,
  member: Member,
  id: number,
  heirId: number | undefined,
): Promise<void> {
  const { tx, tenantId } = shop;
  const role = await findRole(shop, id);
  if (role.isSystem) throw new Refusal(403, 'forbidden');
  // A role without members needs no heir, and a given one is then ignored.
  if ((await countMembers(tx, tenantId)).has(id)) {
    if (heirId === undefined) throw new Refusal(422, 'role_in_use');
    // The heir must be another role of the same shop and not the owner role.
    const [heir] = await listRoles(tx, tenantId, sql`id = ${heirId} AND id <> ${id} AND NOT is_owner`);
    if (!heir) throw invalid({ reassign_to: chooseAnOption });
    const refusal = refusalToGiveRole(member, heir, role);
    if (refusal) throw refusal;
    // Must run before the members move: the condition finds them by the role they are about to
    // leave.
    await tellOfRights(shop, sql`role_id = ${id}`);
    await tx.run(update(credentials, { roleId: heirId }, sql`role_id = ${id}`));
  }
  await tx.run(sql`DELETE FROM ${roles} WHERE id = ${id}`);
  await keepInCharge(tx, member, 'reassign_to');
}
