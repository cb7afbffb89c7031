/*
 * Handles the links that are mailed to people: one confirms an address, the other sets a new
 * password. The mail functions issue a token and write the link to the log, and the pages of
 * mailedLinkPages take the token back out of the path, so they must be mounted under /mailed. An
 * address link rests on a plain proof token, a password link on a personal token that also carries
 * each person's credentials version. Neither token is deleted here; a password link is refused
 * once such a version has changed.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import { passwordProblem } from '#core/auth/password-problem.ts';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import { languageCodeOf, textIn } from '#core/l10n/text.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import type { ServerContext } from '../../context.ts';
import { smallPage } from '../../http/small-page.ts';
import { inShop } from '../../in-shop.ts';
import { hasPassword } from '../own-account/proof.ts';
import { replaceSecrets } from '../own-account/secrets.ts';
import { endSessions } from '../sessions/sessions.ts';
import { type StaffMember, staffWhere } from '../staff.ts';
import {
  addressConfirmed,
  linkExpired,
  newPassword,
  passwordProblems,
  passwordSaved,
  save,
} from '../texts.ts';
import { issuePersonalToken, readPersonalToken } from './personal-tokens.ts';
import { issueProofToken, readProofToken } from './proof-tokens.ts';

// E-mails are written to the log. Their links open small pages of this server.

/** Sends a link that confirms a new e-mail address. */
export async function mailVerificationLink(
  context: ServerContext,
  { user }: StaffMember,
  origin: string,
): Promise<void> {
  if (user.email === null) return;
  // The token names the address as well as the user, so it confirms only the address the mail went
  // to.
  const ticket = await issueProofToken(context.database, context, 'email', [user.id, user.email], DAY);
  context.log(`Mail to ${user.email}: confirm your address: ${origin}/mailed/address/${ticket}`);
}

/**
 * Several people can share an address, for example with an account in each of two shops. They get
 * one mail with one token for all, so a single form changes their passwords together. For an empty
 * list nothing is sent.
 */
export async function mailPasswordLink(
  context: ServerContext,
  people: readonly StaffMember[],
  origin: string,
): Promise<void> {
  for (const email of new Set(people.map(({ user }) => user.email))) {
    const owners = people.filter(({ user }) => user.email === email);
    const ticket = await issuePersonalToken(context.database, context, 'password_link', owners, HOUR);
    context.log(`Mail to ${email}: choose a new password: ${origin}/mailed/password/${ticket}`);
  }
}

export function mailedLinkPages(context: ServerContext): Hono {
  const { database, now, hasher } = context;

  return new Hono()
    .get('/address/:ticket', async (c) => {
      const language = languageCodeOf(c.req.header('accept-language'));
      const t = textIn(language);
      const ticket = c.req.param('ticket');
      const [userId = '', email = ''] = (await readProofToken(database, context, 'email', ticket)) ?? [];
      // Both parts must still match. Somebody who has changed their address since the mail gets
      // the same 410 as for an expired link.
      const [staff] = await staffWhere(database, sql`user.id = ${userId} AND user.email = ${email}`);
      if (!staff) return c.html(smallPage(language, t(linkExpired)), 410);
      // The token stays valid for its day, so opening the link again just sets the time anew.
      await inShop(context, staff.shop.id, (shop) => shop.update(users, userId, { emailVerifiedAt: now() }));
      return c.html(smallPage(language, t(addressConfirmed)));
    })
    .on(['GET', 'POST'], '/password/:ticket', async (c) => {
      const language = languageCodeOf(c.req.header('accept-language'));
      const t = textIn(language);
      const ticket = c.req.param('ticket');
      // Opening the link sends no form, so the password is empty then. One handler can thus both
      // show the form and take it.
      const password = String((await c.req.parseBody()).password ?? '');
      const { people, isOutdated } = await readPersonalToken(database, context, 'password_link', ticket);
      const [staff] = people;
      // Checked before the password, so a stale link never shows the form. An expired token has no
      // people and always ends in 410. For an outdated one, the first person's password decides,
      // as all of them were changed together.
      if (!staff || isOutdated) {
        // The form is sent again if the first answer got lost.
        const isSaved = staff && password && (await hasPassword(context, staff, password));
        return isSaved
          ? c.html(smallPage(language, t(passwordSaved)))
          : c.html(smallPage(language, t(linkExpired)), 410);
      }
      const problem = passwordProblem(password);
      if (problem) {
        const form = html`<form method="post">
          <label>${t(newPassword)} <input type="password" name="password" autocomplete="new-password" /></label>
          <button>${t(save)}</button>
        </form>`;
        // The form names no action, so the browser posts it back to this same path, ticket
        // included.
        return c.html(smallPage(language, t(passwordProblems[problem]), form));
      }
      // Hashed once for all the people, and before the transaction, which need not stay open for
      // it.
      const passwordHash = await hasher.makeVerifier(password);
      // Either all accounts get the new password and lose their old sessions, or none do.
      await database.transaction(async (tx) => {
        for (const one of people) {
          await replaceSecrets(tx, context, one, { passwordHash, passwordChangeRequired: false });
          await endSessions(tx, sql`user_id = ${one.user.id}`);
        }
      });
      return c.html(smallPage(language, t(passwordSaved)));
    });
}
