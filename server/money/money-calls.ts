import { type Context, Hono } from 'hono';
import type { Permission } from '#core/auth/permissions.ts';
import type { JsonObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';
import { payments } from '#core/db/tables/payments.ts';
import { type Member, requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { inShop } from '../in-shop.ts';
import { tellOfPayment } from '../notifications/tell-of-changes.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { bookedMoney } from './booked-money.ts';
import { refund } from './refund.ts';
import { reverse } from './reverse.ts';
import { takeFromCustomer } from './take-from-customer.ts';
import { writeOff } from './write-off.ts';

/** Books what a member asks for. Returns the ids of the payments. */
type Booking = (shop: ShopWriter, member: Member, body: JsonObject) => Promise<readonly string[]>;

/** Payments that only the server can book, because two devices could otherwise give back the same money. */
export function moneyCalls(context: ServerContext): Hono<MemberCall> {
  async function book(c: Context<MemberCall>, permission: Permission, booking: Booking) {
    const member = c.get('member');
    requireRights(member, permission);
    const asked = await jsonBody(c);
    // The app finds what it asked for by this id, even if the answer is lost.
    const id = optional(asked, 'id', 'text') ?? c.req.header('idempotency-key');
    const body = id === undefined ? asked : { ...asked, id };
    const bookOnce = async (shop: ShopWriter) => {
      // Checked here too, because the memory of answered requests ends after a day.
      const isKnown = id !== undefined && (await shop.read(payments, id)) !== undefined;
      if (isKnown) return [id];
      const booked = await booking(shop, member, body);
      for (const paymentId of booked) await tellOfPayment(shop, paymentId, member.userId);
      return booked;
    };
    const data = await inShop(context, member.tenantId, bookOnce, (shop, booked) =>
      bookedMoney(shop, member, booked),
    );
    return c.json({ data });
  }

  return new Hono<MemberCall>()
    .post('/customers/:id/payments', (c) =>
      book(c, 'payments.create', (...asked) => takeFromCustomer(c.req.param('id'), ...asked)),
    )
    .post('/refunds', (c) => book(c, 'payments.refund', refund))
    .post('/write-offs', (c) => book(c, 'payments.write_off', writeOff))
    .post('/payments/:id/reverse', (c) =>
      book(c, 'payments.reverse', (...asked) => reverse(c.req.param('id'), ...asked)),
    );
}
