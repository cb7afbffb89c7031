/*
 * Turns a proof of identity into an answer that the app can go on from. Each call reads the proof
 * from the body, finds the members it speaks for and hands them to admit, whose result goes back
 * as it is. Admission runs in a transaction, together with the reading of a ticket where there is
 * one.
 */
import { Hono } from 'hono';
import { required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import type { OpenCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { phoneIn } from '../fields.ts';
import { withPassword } from '../own-account/proof.ts';
import { deviceIn } from '../sessions/devices.ts';
import { staffWhere } from '../staff.ts';
import { admit } from './admit.ts';
import { readPersonalToken } from './personal-tokens.ts';
import { readProofToken, spendProofToken } from './proof-tokens.ts';

/** Signs in with a password or a code sent by SMS, and lets members of several shops choose one. */
export function signInCalls(context: ServerContext): Hono<OpenCall> {
  const { database } = context;

  return new Hono<OpenCall>()
    .post('/auth/login', async (c) => {
      const body = await jsonBody(c);
      const phone = phoneIn(body);
      const password = required(body, 'password', 'text');
      const device = deviceIn(body);
      // One number can belong to members of several shops, each with their own password. Only
      // those whom this password fits go on.
      const people = await withPassword(context, phone, password);
      // The refusal does not tell whether the number or the password was wrong.
      if (people.length === 0) throw new Refusal(422, 'invalid_credentials');
      return c.json(await database.transaction((tx) => admit(tx, context, people, device)));
    })
    .post('/auth/login/otp', async (c) => {
      const body = await jsonBody(c);
      const ticket = required(body, 'otp_ticket', 'text');
      const device = deviceIn(body);
      const answer = await database.transaction(async (tx) => {
        const [phone] = (await readProofToken(tx, context, 'login', ticket)) ?? [];
        // A ticket that cannot be read gives an empty list, and so no phone.
        if (!phone) throw new Refusal(422, 'otp_ticket_invalid');
        // Spent in the same transaction as the admission: if admit throws, the ticket counts
        // again.
        await spendProofToken(tx, 'login', ticket);
        return admit(tx, context, await staffWhere(tx, sql`user.phone = ${phone}`), device);
      });
      return c.json(answer);
    })
    .post('/auth/select-tenant', async (c) => {
      const body = await jsonBody(c);
      const ticket = required(body, 'selection_ticket', 'text');
      const tenantId = required(body, 'tenant_id', 'text');
      const device = deviceIn(body);
      const answer = await database.transaction(async (tx) => {
        // Somebody who goes back can choose another shop with the same proof.
        const { people, isOutdated } = await readPersonalToken(tx, context, 'shops', ticket);
        // The shop's id comes from the request, so it may only pick among the people of the
        // ticket.
        const chosen = people.filter(({ shop }) => shop.id === tenantId);
        if (isOutdated || chosen.length === 0) throw new Refusal(422, 'tenant_selection_invalid');
        return admit(tx, context, chosen, device);
      });
      return c.json(answer);
    });
}
