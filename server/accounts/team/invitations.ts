/*
 * Invites new members by a link and lets them join through it. The link carries a ticket that
 * speaks for the user's id, and the page looks the member up by it on each request. Joining stores
 * the password and makes the member active in one transaction. The ticket is not spent, so the
 * member's status decides whether the page offers the form or tells them that they have joined.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import { passwordProblem } from '#core/auth/password-problem.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import { languageCodeOf, textIn } from '#core/l10n/text.ts';
import { contactLink } from '#core/phone/contact.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { DAY } from '#core/time/durations.ts';
import type { OpenCall, ServerContext } from '../../context.ts';
import { smallPage } from '../../http/small-page.ts';
import { inShopOn } from '../../in-shop.ts';
import { nudgeOthers } from '../../realtime/realtime-calls.ts';
import { hasPassword } from '../own-account/proof.ts';
import { replaceSecrets } from '../own-account/secrets.ts';
import { issueProofToken, readProofToken } from '../sign-in/proof-tokens.ts';
import { type StaffMember, staffWhere } from '../staff.ts';
import { linkExpired, newPassword, passwordProblems, save } from '../texts.ts';
import * as texts from './texts.ts';

/**
 * Also sets invitationExpiresAt on the user, so that the date shown for an invitation and the life
 * of its ticket agree.
 */
export const INVITATION_TIME = 7 * DAY;

/**
 * Sends a new member their invitation. Returns its link, and a link that opens a chat with it. The SMS goes to the log.
 */
export async function sendInvitation(
  write: Writer,
  context: ServerContext,
  { user, shop }: StaffMember,
  { origin, bySms }: { origin: string; bySms: boolean },
) {
  // Only an SMS counts against the number's limit. This comes before the ticket, so a refusal
  // leaves none behind.
  if (bySms) context.messageAttempts.spend(user.phone, 'rate_limited');
  const ticket = await issueProofToken(write, context, 'invitation', [user.id], INVITATION_TIME);
  const link = `${origin}/invitations/${ticket}`;
  const t = textIn(languageCodeOf(user.locale));
  const words = t(texts.invitation, { name: user.name, shop: shop.name, link });
  if (bySms) context.log(`SMS to ${user.phone}: ${words}`);
  return { invitation_url: link, whatsapp_url: contactLink('whatsapp', user.phone, words) };
}

/** The page behind the invitation's link, where the new member chooses their password. */
export function invitationPages(context: ServerContext): Hono<OpenCall> {
  const { database, now, hasher } = context;

  return new Hono<OpenCall>().use(nudgeOthers(context)).on(['GET', 'POST'], '/:ticket', async (c) => {
    const ticket = c.req.param('ticket');
    const staff = await invitedWith(database, ticket);
    // Without a member there is no stored language, so the browser's wish decides how the expired
    // page reads.
    const language = languageCodeOf(staff?.user.locale ?? c.req.header('accept-language'));
    const t = textIn(language);
    if (!staff) return c.html(smallPage(language, t(linkExpired)), 410);
    const { user, shop } = staff;
    // Undefined stands for a GET alone. A POST without the field gives an empty text, which
    // passwordProblem judges like any other.
    const password = c.req.method === 'POST' ? String((await c.req.parseBody()).password ?? '') : undefined;
    const tellJoined = async () =>
      (await hasJoined(ticket, password))
        ? c.html(smallPage(language, t(texts.joined, { phone: formatPhone(user.phone) })))
        : c.html(smallPage(language, t(linkExpired)), 410);
    // Whoever is active already gets no form, and a password sent to this link replaces nothing.
    if (user.status !== 'invited') return tellJoined();
    const problem = password === undefined ? undefined : passwordProblem(password);
    // The first visit and a refused password both end in the form, with the welcome or the problem
    // above it.
    if (password === undefined || problem) {
      const form = html`<form method="post">
        <label>${t(newPassword)} <input type="password" name="password" autocomplete="new-password" /></label>
        <button>${t(save)}</button>
      </form>`;
      const words = problem ? passwordProblems[problem] : texts.welcome;
      return c.html(smallPage(language, t(words, { name: user.name, shop: shop.name }), form));
    }
    // Made before the transaction opens, which then need not wait for the hashing.
    const passwordHash = await hasher.makeVerifier(password);
    await database.transaction(async (tx) => {
      // The invitation may have been accepted or withdrawn since the page was opened.
      if ((await invitedWith(tx, ticket))?.user.status !== 'invited') return;
      // The password and the active status are written together, so nobody becomes active without
      // the password they chose.
      await replaceSecrets(tx, context, staff, { passwordHash });
      const activated = { status: 'active', activatedAt: now() } as const;
      await inShopOn(tx, context, shop.id, (writer) => writer.update(users, user.id, activated));
    });
    // Also reached when the transaction wrote nothing. If two forms with different passwords
    // arrive together, only the one whose password was stored is told that they joined; the other
    // gets the expired page.
    return tellJoined();
  });

  /** Whether this person has joined already: they send the form again if the first answer was lost. */
  async function hasJoined(ticket: string, password: string | undefined): Promise<boolean> {
    // Read afresh, because the member found at the start of the request still has the status from
    // before joining.
    const staff = await invitedWith(database, ticket);
    if (staff?.user.status !== 'active') return false;
    // Opening the link again is enough to see the page, but a form that is sent again must carry
    // the password that was stored.
    return password === undefined || hasPassword(context, staff, password);
  }

  async function invitedWith(read: Reader, ticket: string): Promise<StaffMember | undefined> {
    const [userId = ''] = (await readProofToken(read, context, 'invitation', ticket)) ?? [];
    // Active members are included so that a link still works as a reminder after joining. Any
    // other status makes it expired.
    const [staff] = await staffWhere(read, sql`user.id = ${userId} AND user.status IN ('invited', 'active')`);
    return staff;
  }
}
