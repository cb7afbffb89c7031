import { Hono } from 'hono';
import { optional } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { languageCodeOf } from '#core/l10n/text.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import type { OpenCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { invalid, Refusal } from '../../http/refusal.ts';
import { inShopOn } from '../../in-shop.ts';
import { chooseRepairs } from '../../onboarding/choose-repairs.ts';
import { changeSettings } from '../../store/change-settings.ts';
import { nameIn, phoneIn } from '../fields.ts';
import { addMember, foundShop } from '../new-shop/found-shop.ts';
import { hashNewPassword, hashNewPin } from '../own-account/secrets.ts';
import { deviceIn } from '../sessions/devices.ts';
import { hasAccount, staffWhere } from '../staff.ts';
import { admit } from './admit.ts';
import { readProofToken } from './proof-tokens.ts';

/** Creates a shop for a new owner, and signs them in. */
export function registrationCall(context: ServerContext): Hono<OpenCall> {
  const { database, now } = context;

  return new Hono<OpenCall>().post('/auth/register', async (c) => {
    const body = await jsonBody(c);
    const device = deviceIn(body);
    const ticket = optional(body, 'otp_ticket', 'text');
    const name = nameIn(body, 'name');
    const shopName = nameIn(body, 'shop_name');
    const password = optional(body, 'password', 'text');
    const pin = optional(body, 'pin', 'text');
    if (body.accept_terms !== true) throw invalid({ accept_terms: fieldRequired });
    // An owner without a password can only get back in by a code sent to their phone, so the number must be proved.
    if (!password && !(pin && ticket)) throw invalid({ password: fieldRequired });
    const passwordHash = password ? await hashNewPassword(context, password) : undefined;
    const pinHash = pin ? await hashNewPin(context, pin) : undefined;

    const answer = await database.transaction(async (tx) => {
      const phone = ticket ? (await readProofToken(tx, context, 'signup', ticket))?.[0] : phoneIn(body);
      if (!phone) throw new Refusal(422, 'otp_ticket_invalid');
      // The ticket ends by itself: for the same number it opens no second shop.
      if (await hasAccount(tx, phone, now())) throw new Refusal(422, 'phone_already_registered');
      const locale = languageCodeOf(body.locale);
      const branches = [{ id: newId(now()), name: shopName }];
      const userId = await inShopOn(tx, context, newId(now()), async (shop) => {
        await foundShop(shop, { name: shopName, locale, branches });
        await chooseRepairs(shop);
        // Documents are printed in the owner's language until they choose another one.
        await changeSettings(shop, 'documents', { 'documents.locale': locale });
        return addMember(shop, { name, phone, locale, role: 'owner', passwordHash, pinHash });
      });
      return admit(tx, context, await staffWhere(tx, sql`user.id = ${userId}`), device);
    });
    return c.json(answer);
  });
}
