/*
 * Adds and changes members on behalf of another member, whose own rights and branches limit what
 * they can give. Both ways check the role and the branches before the first write, and throw a
 * refusal if either is not allowed. They work on the caller's ShopWriter, so the writes belong to
 * the caller's transaction. In lists of branches, an empty one stands for all branches.
 */
import { reachesAllBranches } from '#core/auth/session.ts';
import type { JsonObject } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { sameValue } from '#core/data/same-value.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import { languageCodeOf } from '#core/l10n/text.ts';
import { chooseAnOption } from '#core/l10n/words.ts';
import { invalid, Refusal } from '../../http/refusal.ts';
import { requireSeen } from '../../http/require-seen.ts';
import { credentials, type roles } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { nameIn, phoneIn } from '../fields.ts';
import type { Member } from '../member.ts';
import { addToTeam } from '../new-shop/found-shop.ts';
import { refusalToGiveRole } from '../roles/role-rights.ts';
import { listRoles, tellOfRights } from '../roles/stored-roles.ts';
import { placesOf, type StaffMember, staffWhere } from '../staff.ts';
import { phoneOfMember } from '../texts.ts';
import { INVITATION_TIME } from './invitations.ts';
import { shopBranches } from './team-members.ts';

/** Adds a member who still has to accept their invitation. Returns their id. */
export async function addInvited(shop: ShopWriter, member: Member, body: JsonObject): Promise<string> {
  const phone = phoneIn(body);
  // Looks in this shop only: the same number may belong to a member of another shop.
  const others = await staffWhere(shop.tx, sql`shop.id = ${shop.tenantId} AND user.phone = ${phone}`);
  if (others.length > 0) throw invalid({ phone: phoneOfMember });
  const role = await roleIn(shop, body);
  const refusal = refusalToGiveRole(member, role);
  if (refusal) throw refusal;
  const person = {
    name: nameIn(body, 'name'),
    phone,
    locale: languageCodeOf(optional(body, 'locale', 'text')),
    status: 'invited',
    invitedAt: shop.now,
    invitedBy: member.userId,
    invitationExpiresAt: shop.now + INVITATION_TIME,
  } as const;
  const branchIds = await branchesIn(shop, member, body, role);
  return addToTeam(shop, role, person, { branchIds: JSON.stringify(branchIds) });
}

/** Changes a member. Fields that the request leaves out stay as they are. */
export async function changeMember(
  shop: ShopWriter,
  member: Member,
  staff: StaffMember,
  body: JsonObject,
): Promise<void> {
  const { user, role: former } = staff;
  // An owner can be changed by another owner or by themselves, but by nobody else.
  if (user.isOwner && !member.isOwner) throw new Refusal(403, 'owner_protected');
  const role = 'role_id' in body ? await roleIn(shop, body) : former;
  const refusal = refusalToGiveRole(member, role, former);
  if (refusal) throw refusal;
  const known = placesOf(staff);
  const branchIds = await branchesIn(shop, member, body, role, known);
  // In the order in which the app shows a member's branches.
  const seen = (await shopBranches(shop.tx, shop.tenantId)).filter(({ id }) => known.includes(id));
  // Compares with the role and branches as they are stored, not as they are wanted, and before
  // anything is written.
  requireSeen(body, { role_id: former.id, branch_ids: seen.map(({ id }) => id) });
  // Spreading false adds no key, so a field that is missing from the body leaves its column alone.
  // isOwner is set each time, to keep the user in step with the role.
  await shop.updateIfChanged(users, user, {
    ...('name' in body && { name: nameIn(body, 'name') }),
    ...('locale' in body && { locale: languageCodeOf(body.locale) }),
    isOwner: role.isOwner,
  });
  // With the same role and branches there are no rights to write or to tell of.
  if (role.id === former.id && sameValue(branchIds, known)) return;
  // Who may work in all branches from now on still has a usual one.
  const places = reachesAllBranches(role.name) ? {} : { branchIds: JSON.stringify(branchIds) };
  // Without new places the stored list stays, and asMember takes its first entry as the usual
  // branch.
  await shop.tx.run(update(credentials, { roleId: role.id, ...places }, sql`user_id = ${user.id}`));
  await tellOfRights(shop, sql`user_id = ${user.id}`);
}

async function roleIn(shop: ShopWriter, body: JsonObject): Promise<Row<typeof roles>> {
  // A missing id becomes NULL, which equals nothing in SQL. It ends in the same error as an
  // unknown role.
  const id = optional(body, 'role_id', 'number') ?? null;
  const [role] = await listRoles(shop.tx, shop.tenantId, sql`id = ${id}`);
  if (!role) throw invalid({ role_id: chooseAnOption });
  return role;
}

/**
 * The branches that a request gives to a member with this role; none means all. Somebody who works in some branches only
 * can let nobody into others, unless the member worked there `before`.
 */
async function branchesIn(
  { tx, tenantId }: ShopWriter,
  { branchIds: own, isOwner }: Member,
  body: JsonObject,
  role: Row<typeof roles>,
  before?: readonly string[],
): Promise<readonly string[]> {
  // Such a role has no limits, so any branch_ids in the body are ignored.
  if (reachesAllBranches(role.name)) return [];
  // A change may leave the branches out. For a new member there is no list to fall back on, so the
  // field is required.
  if (before && !('branch_ids' in body)) return before;
  const wanted = required(body, 'branch_ids', 'list');
  const known = (await shopBranches(tx, tenantId)).map(({ id }) => id);
  // Filtering the shop's own list gives its order and drops ids it does not know. A repeated id
  // counts once here but twice in the request, so ['a', 'a'] is refused below just like an unknown
  // branch.
  const branchIds = known.filter((id) => wanted.includes(id));
  if (branchIds.length < wanted.length) throw invalid({ branch_ids: chooseAnOption });
  // With a reach of ['a', 'b'], the list ['a'] is open and ['a', 'c'] is not. The empty list is
  // not open either, since it would mean all branches.
  const isOpen = (reach: readonly string[]) =>
    reach.length === 0 || (branchIds.length > 0 && branchIds.every((id) => reach.includes(id)));
  // One reach must cover the whole list. If the sender has ['a'] and the member had ['b', 'c'],
  // then ['b'] passes through the former branches, but ['a', 'b'] fits neither.
  if (!isOwner && !isOpen(own) && !isOpen(before ?? own)) throw new Refusal(403, 'branch_not_allowed');
  return branchIds;
}
