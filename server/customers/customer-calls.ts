/*
 * Answers the calls that merge two customers, preview such a merge, anonymise a customer and give
 * a statement of account. Each handler goes through `withRights`, which checks the member's
 * permissions and then runs the work in that member's own shop. Merging and anonymising look
 * customers up strictly with `customerIn`, while the statement follows merged customers to the one
 * who stayed.
 */
import { type Context, Hono } from 'hono';
import type { Permission } from '#core/auth/permissions.ts';
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { customers } from '#core/db/tables/customers.ts';
import { requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { periodIn } from '../exports/period-in.ts';
import { nameOf } from '../files/file-addresses.ts';
import { jsonBody } from '../http/json-body.ts';
import { Refusal } from '../http/refusal.ts';
import { inShop } from '../in-shop.ts';
import { readZone } from '../rules/shop-zone.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { anonymise } from './anonymise.ts';
import type { Customer } from './customer-columns.ts';
import { mergeCustomers, previewMerge } from './merge.ts';
import { readStatement } from './statement.ts';
import { whoStayed } from './who-stayed.ts';

/** Changes of customers that only the server can make, because they affect the work of all devices. */
export function customerCalls(context: ServerContext): Hono<MemberCall> {
  // The rights are checked before the shop is opened, and the shop comes from the member and not
  // from the request, so an id from another shop finds nothing here.
  async function withRights<T>(
    c: Context<MemberCall>,
    permissions: readonly Permission[],
    work: (shop: ShopWriter) => Promise<T>,
  ): Promise<T> {
    const member = c.get('member');
    requireRights(member, ...permissions);
    return inShop(context, member.tenantId, work);
  }

  return new Hono<MemberCall>()
    .post('/customers/merge/preview', async (c) => {
      const body = await jsonBody(c);
      const preview = await withRights(c, ['customers.merge'], async (shop) =>
        previewMerge(shop, await customerIn(shop, body.target_id), await customerIn(shop, body.source_id)),
      );
      return c.json(preview);
    })
    .post('/customers/merge', async (c) => {
      const body = await jsonBody(c);
      await withRights(c, ['customers.merge'], async (shop) => {
        // Has to come before the look-ups: after a merge `customerIn` would refuse the one that is
        // gone, and a repeated request would fail instead of getting the same answer again.
        if (await areMerged(shop, body)) return;
        const target = await customerIn(shop, body.target_id);
        const source = await customerIn(shop, body.source_id);
        await mergeCustomers(shop, target, source, {
          choices: body.field_choices,
          userId: c.get('member').userId,
        });
      });
      return c.json({ data: { id: body.target_id } });
    })
    .post('/customers/:id/anonymize', async (c) => {
      const body = await jsonBody(c);
      const asked = {
        reason: required(body, 'reason', 'text').trim(),
        confirmation: required(body, 'confirmation', 'text'),
      };
      const files = await withRights(c, ['customers.anonymize'], async (shop) =>
        anonymise(shop, await customerIn(shop, c.req.param('id')), asked, c.get('member').userId),
      );
      const { tenantId } = c.get('member');
      // Runs only once the work in the shop has succeeded, so a refused or failed anonymising
      // deletes no files.
      for (const id of files) await context.files.delete(nameOf({ tenantId, id }));
      return c.json({ data: { id: c.req.param('id') } });
    })
    .get('/customers/:id/statement', async (c) => {
      const data = await withRights(c, ['customers.view', 'payments.view'], async (shop) => {
        const period = periodIn(c.req.query(), await readZone(shop));
        // An old link to a merged customer still works, because the id is first followed to
        // whoever stayed.
        const customer = await shop.read(customers, await whoStayed(shop, c.req.param('id')));
        if (!customer) throw new Refusal(404, 'not_found');
        return readStatement(shop, customer, period);
      });
      return c.json({ data });
    });
}

/** Whether a colleague has already merged these two, in either direction. */
async function areMerged(shop: ShopWriter, body: JsonObject): Promise<boolean> {
  const [one, other] = [required(body, 'target_id', 'text'), required(body, 'source_id', 'text')];
  // If B was merged into A, both ids lead to A and the merge counts as done, whichever was the
  // target. The same id given twice does not count as done.
  return one !== other && (await whoStayed(shop, one)) === (await whoStayed(shop, other));
}

/**
 * An id that is not text is treated like an unknown one. Deleted customers give 404, anonymised
 * ones 409.
 */
async function customerIn(shop: ShopWriter, id: unknown): Promise<Customer> {
  const customer = typeof id === 'string' ? await shop.read(customers, id) : undefined;
  if (!customer || customer.deletedAt !== null) throw new Refusal(404, 'not_found');
  if (customer.anonymizedAt !== null) throw new Refusal(409, 'customer_anonymized');
  return customer;
}
