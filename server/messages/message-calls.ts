/*
 * Answers the calls for preparing a message about a repair, for the state of the SMS gateway and
 * for switching that gateway on or off. Preparing settles the event and looks up every repair for
 * the member before it reads the shop's data and renders the text, which goes back to the caller.
 * Only the change of the setting opens the shop for writing.
 */
import { Hono } from 'hono';
import { messageEvents } from '#core/codes/contacts.ts';
import { required } from '#core/data/json-fields.ts';
import { textsOf } from '#core/data/json-values.ts';
import { languageCodeOf } from '#core/l10n/text.ts';
import { trackingLink } from '#core/shop/tracking-link.ts';
import { renderWithDocument } from '#features/messages/data/index.ts';
import { requireRights } from '../accounts/member.ts';
import { repairSeenBy } from '../cases/may-see-repair.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { Refusal } from '../http/refusal.ts';
import { inShop } from '../in-shop.ts';
import { changeSettings } from '../store/change-settings.ts';
import { readMessageShop } from './message-shop.ts';
import { readGateway } from './sms-gateway.ts';

/** What only the server knows about messages to customers. */
export function messageCalls(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;
  return new Hono<MemberCall>()
    .post('/cases/:id/messages/prepare', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const event = messageEvents.read(required(body, 'event', 'text'));
      // Any channel other than `sms` is taken as WhatsApp, without an error.
      const channel = required(body, 'channel', 'text') === 'sms' ? 'sms' : 'whatsapp';
      const language = languageCodeOf(required(body, 'locale', 'text'));
      // An unknown event ends the call before a repair is looked up.
      if (!event) throw new Refusal(404, 'not_found');
      const { id: caseId } = await repairSeenBy(database, member, c.req.param('id'));
      const alsoAbout = textsOf(body.also_about);
      // The text also covers these repairs, so each goes through the same check as the first. Only
      // the check matters here, its result is not used.
      for (const id of alsoAbout) await repairSeenBy(database, member, id);
      const shop = await readMessageShop(database, member.tenantId, new URL(c.req.url).origin);
      const text = await renderWithDocument(
        database,
        shop,
        { caseId, alsoAbout, event, channel, language, now: now() },
        // The customer finds the documents on the same page as their repair.
        (token) => trackingLink(shop.trackingOrigin, token),
      );
      return c.json({ body: text });
    })
    .get('/messages/gateway-sms', async (c) =>
      c.json(await readGateway(database, c.get('member').tenantId, now())),
    )
    .patch('/settings/messages', async (c) => {
      const member = c.get('member');
      // Comes before the body is read and the shop is opened, so a refusal leaves the settings
      // untouched.
      requireRights(member, 'settings.manage');
      const key = 'messages.gateway_sms';
      const isOn = required(await jsonBody(c), key, 'flag');
      // The setting and the arithmetic that follows from it share one transaction: if either
      // fails, the old value stays.
      await inShop(context, member.tenantId, (shop) => changeSettings(shop, 'messages', { [key]: isOn }));
      return c.body(null, 204);
    });
}
