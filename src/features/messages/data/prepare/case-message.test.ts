/*
 * Checks that a live case message asks the server for its link again when its own content changes,
 * but not when some other repair does. The test runs the real provider on a test database, counts
 * the runs of the live query in `runs` and the requests to the server in `asked`, and tells from
 * the number in the body which request wrote it.
 */
import { expect, it } from 'vitest';
import { currentSessionProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messageTemplates } from '#core/db/tables/message-templates.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { caseMessageProvider } from './case-message.ts';

it('has the server write the link anew only if the message changes', async () => {
  const db = testDatabase();
  const session = someSession();
  const tenantId = session.tenant.id;
  const template = { event: 'ready_for_pickup', channel: 'sms', locale: 'fr', body: '{ref} {document_link}' };
  await db.batch([
    someRow(customers, { id: 'k', tenantId, smsLocale: 'fr' }),
    someRow(cases, { id: 'c', tenantId, customerId: 'k', reference: 'MNT-1' }),
    someRow(messageTemplates, { id: 't', tenantId, ...template } as never),
  ]);
  let runs = 0;
  // Counts a run once its load has ended, whether or not it succeeded.
  const watched: Database = { ...db, watch: (load) => db.watch((read) => load(read).finally(() => runs++)) };
  let asked = 0;
  const ask = async () => `LINK ${++asked}`;
  const device = new Container([
    override(appDatabaseProvider, () => watched),
    override(currentSessionProvider, () => session),
    override(isOnlineProvider, () => true),
    override(serverActionProvider, () => ({ ask }) as never),
  ]);
  const message = caseMessageProvider({ caseId: 'c', event: 'ready_for_pickup' });
  device.subscribe(message, () => {});
  const body = () => device.read(message).data?.texts.sms.body;
  await expect.poll(body).toBe('LINK 1');
  await db.run(someRow(cases, { id: 'other', tenantId, customerId: 'k' }));
  // Waiting for the second run keeps the two changes apart; otherwise one run could cover both and
  // the unrelated change would go untested.
  await expect.poll(() => runs).toBe(2);
  await db.run(sql`UPDATE ${cases} SET reference = 'MNT-2' WHERE id = 'c'`);
  // Had the unrelated repair caused a request, this would be "LINK 3".
  await expect.poll(body).toBe('LINK 2');
  await device.dispose();
});
