/*
 * Serves the team page: its list, single members with their devices, and invitations. Changes run
 * through inShop, so that a refusal thrown at any step undoes the earlier ones. The member who
 * calls is taken from the request's context, and their tenant id bounds each lookup. Calls that
 * return a member read it again once the change is done, so the answer shows what was stored.
 */
import { Hono } from 'hono';
import { optional } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import type { MemberCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { inShop } from '../../in-shop.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { type Member, requireRights } from '../member.ts';
import { roleSummary } from '../roles/role-object.ts';
import { refusalToGiveRole } from '../roles/role-rights.ts';
import { listRoles } from '../roles/stored-roles.ts';
import { listDevices, usedBy } from '../sessions/list-devices.ts';
import { type StaffMember, staffWhere } from '../staff.ts';
import { addInvited, changeMember } from './change-team.ts';
import { INVITATION_TIME, sendInvitation } from './invitations.ts';
import { keepInCharge } from './keep-in-charge.ts';
import { isKnown, shopBranches, teamMembers } from './team-members.ts';

/** Lists and changes the members of the shop, their roles and branches. */
export function teamCalls(context: ServerContext): Hono<MemberCall> {
  const { database } = context;

  return new Hono<MemberCall>()
    .use('/users/*', async (c, next) => {
      // In Hono this pattern matches /users itself, too. It has to be registered before the calls
      // below, since handlers run in the order in which they were added.
      requireRights(c.get('member'), 'users.manage');
      await next();
    })
    .get('/users', async (c) => {
      const member = c.get('member');
      // Read for the form, where can_assign comes from the same check that refuses the role when a
      // member is saved.
      const roles = await listRoles(database, member.tenantId);
      const branches = await shopBranches(database, member.tenantId);
      return c.json({
        data: await teamMembers(context, member.tenantId),
        meta: {
          roles: roles.map((role) => ({
            ...roleSummary(role),
            can_assign: !refusalToGiveRole(member, role),
          })),
          branches: branches.filter((branch) => branch.is_active),
        },
      });
    })
    .get('/users/:id', async (c) => c.json({ data: await memberObject(c.get('member'), c.req.param('id')) }))
    .get('/users/:id/devices', async (c) => {
      const member = c.get('member');
      // Throws 404 for somebody who is not in this shop, before any devices are listed.
      const { id } = await memberObject(member, c.req.param('id'));
      const devices = await listDevices(context, member, usedBy(id));
      return c.json({
        data: devices.map((device) => ({ ...device, pending_ops: device.pending_ops_reported })),
      });
    })
    .post('/users', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      // Only the exact word whatsapp avoids the SMS; a missing or different value sends one. The
      // link starts with the origin under which this request came in.
      const how = { origin: new URL(c.req.url).origin, bySms: body.send_via !== 'whatsapp' };
      // Adding and inviting belong together: if the limit on messages refuses the SMS, the new
      // member is not kept either.
      const { id, ...links } = await inShop(context, member.tenantId, async (shop) => {
        const id = await addInvited(shop, member, body);
        // Reads the new member back, because the invitation needs the shop and the stored user,
        // while addInvited returns only an id.
        return { id, ...(await sendInvitation(shop.tx, context, await findMember(shop, id), how)) };
      });
      return c.json({ data: await memberObject(member, id), ...links }, 201);
    })
    .patch('/users/:id', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const id = c.req.param('id');
      await inShop(context, member.tenantId, async (shop) => {
        await changeMember(shop, member, await findMember(shop, id), body);
        // Has to follow the change, as it looks at the team as it now stands. If no active owner
        // is left, or the sender has lost a right to manage the team, its refusal takes the change
        // back.
        await keepInCharge(shop.tx, member, 'role_id');
      });
      return c.json({ data: await memberObject(member, id) });
    })
    .delete('/users/:id/invitation', async (c) => {
      const member = c.get('member');
      await inShop(context, member.tenantId, async (shop) => {
        // Checked in the same transaction as the deletion, so a member who has joined in the
        // meantime is refused and stays.
        const { user } = await findInvited(shop, member, c.req.param('id'));
        // This ends the link as well: its ticket then leads to nobody, and the page answers that
        // it has expired.
        await shop.delete(users, user.id);
      });
      return c.body(null, 204);
    })
    .post('/users/:id/invitation/resend', async (c) => {
      const member = c.get('member');
      // Here the field is called channel, whereas adding a member reads send_via. Without it the
      // invitation goes by SMS.
      const channel = optional(await jsonBody(c), 'channel', 'text');
      const how = { origin: new URL(c.req.url).origin, bySms: channel !== 'whatsapp' };
      const id = c.req.param('id');
      const links = await inShop(context, member.tenantId, async (shop) => {
        const staff = await findInvited(shop, member, id);
        // The link lets whoever has it join with this role, so the sender must be allowed to give that role.
        const refusal = refusalToGiveRole(member, staff.role);
        // The sender need not be the one who invited first, and may have fewer rights.
        if (refusal) throw refusal;
        // Renews the date on the user along with the new ticket. The staff read before still
        // serves for the message, which uses no expiry.
        await shop.update(users, id, { invitationExpiresAt: shop.now + INVITATION_TIME });
        return sendInvitation(shop.tx, context, staff, how);
      });
      return c.json({ data: await memberObject(member, id), ...links });
    });

  async function memberObject({ tenantId }: Member, id: string) {
    // The shop's id goes along with the condition, so a member of another shop is not found.
    const [data] = await teamMembers(context, tenantId, sql`user.id = ${id}`);
    if (!data) throw new Refusal(404, 'not_found');
    return data;
  }
}

async function findMember({ tx, tenantId }: ShopWriter, id: string): Promise<StaffMember> {
  // An id from another shop gives the same 404 as one that does not exist.
  const [staff] = await staffWhere(tx, sql`user.id = ${id} AND shop.id = ${tenantId}`);
  if (!staff || !isKnown(staff)) throw new Refusal(404, 'not_found');
  return staff;
}

/** A member who has not accepted their invitation yet. */
async function findInvited(shop: ShopWriter, member: Member, id: string): Promise<StaffMember> {
  const staff = await findMember(shop, id);
  // Somebody invited as an owner is already protected before they join.
  if (staff.user.isOwner && !member.isOwner) throw new Refusal(403, 'owner_protected');
  // A conflict rather than a missing member: they exist, but have moved on from the state that the
  // sender saw.
  if (staff.user.status !== 'invited') throw new Refusal(409, 'version_conflict');
  return staff;
}
