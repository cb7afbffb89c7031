/*
 * Answers the calls on /roles and /permissions. The guard runs first and checks the member's
 * rights; the handlers then read the body and the id, and leave the rules about roles to
 * change-roles.ts. Calls that create or change a role go through change, which runs the work in
 * the member's shop and answers with the role as stored afterwards.
 */
import { Hono, type MiddlewareHandler } from 'hono';
import type { Permission } from '#core/auth/permissions.ts';
import { optional } from '#core/data/json-fields.ts';
import { languageCodeOf, textIn } from '#core/l10n/text.ts';
import type { MemberCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { inShop } from '../../in-shop.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { type Member, may } from '../member.ts';
import { addRole, changeRights, deleteRole, findRole, resetRights } from './change-roles.ts';
import { type PermissionWords, permissionModules } from './permission-catalogue.ts';
import { roleObject } from './role-object.ts';
import { type RoleRights, rightsToBe } from './role-rights.ts';
import { countMembers, listRoles } from './stored-roles.ts';

/** Members who assign roles may also see what the roles allow. */
const guard: MiddlewareHandler<MemberCall> = async (c, next) => {
  const needed: Permission[] = ['roles.manage'];
  // Reading takes either right, anything else takes 'roles.manage'. A member with only
  // 'users.manage' can list the roles, but gets 403 on a POST.
  if (c.req.method === 'GET') needed.push('users.manage');
  if (!needed.some((right) => may(c.get('member'), right))) throw new Refusal(403, 'forbidden');
  await next();
};

/** Reads and changes the shop's roles, and lists all permissions. */
export function roleCalls(context: ServerContext): Hono<MemberCall> {
  // The work returns the id of the role it touched, and the second callback reads that role again
  // for the reply.
  async function change(member: Member, work: (shop: ShopWriter) => Promise<number>) {
    return inShop(context, member.tenantId, work, async (shop, id) => {
      const members = await countMembers(shop.tx, shop.tenantId);
      return { data: roleObject(await findRole(shop, id), members.get(id)) };
    });
  }

  return new Hono<MemberCall>()
    .use('/permissions', guard)
    .use('/roles/*', guard)
    .get('/permissions', (c) => {
      // The texts are translated here, so a reply holds one language, chosen by the request
      // header.
      const t = textIn(languageCodeOf(c.req.header('accept-language')));
      const data = Object.entries(permissionModules).map(([module, { label, permissions }]) => ({
        module,
        label: t(label),
        permissions: Object.entries<PermissionWords>(permissions).map(([key, words]) => ({
          key,
          label: t(words.label),
          description: words.description ? t(words.description) : '',
          sensitive: words.sensitive ?? false,
        })),
      }));
      return c.json({ data });
    })
    .get('/roles', async (c) => {
      const { tenantId } = c.get('member');
      const members = await countMembers(context.database, tenantId);
      const roles = await listRoles(context.database, tenantId);
      return c.json({ data: roles.map((role) => roleObject(role, members.get(role.id))) });
    })
    .post('/roles', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      return c.json(await change(member, (shop) => addRole(shop, member, body)), 201);
    })
    .post('/roles/:id/duplicate', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const source = Number(c.req.param('id'));
      // The source is looked up in the member's own shop, so an id from another shop gives 404.
      const copy = async (shop: ShopWriter) => addRole(shop, member, body, await findRole(shop, source));
      return c.json(await change(member, copy), 201);
    })
    .patch('/roles/:id', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const id = Number(c.req.param('id'));
      // Called by changeRights once the role is found, since the new rights are worked out from
      // the standing ones.
      const decide = (standing: RoleRights) => rightsToBe(body, standing);
      return c.json(await change(member, (shop) => changeRights(shop, member, id, decide)));
    })
    .post('/roles/:id/reset', async (c) => {
      const member = c.get('member');
      const id = Number(c.req.param('id'));
      return c.json(await change(member, (shop) => resetRights(shop, member, id)));
    })
    .delete('/roles/:id', async (c) => {
      const member = c.get('member');
      // The heir is optional here; deleteRole asks for one only if the role still has members.
      const heirId = optional(await jsonBody(c), 'reassign_to', 'number');
      const id = Number(c.req.param('id'));
      // Does not use change, which would look for the deleted role and answer 404.
      await inShop(context, member.tenantId, (shop) => deleteRole(shop, member, id, heirId));
      return c.body(null, 204);
    });
}
