/*
 * Guards the rule that a member who may see only their own repairs learns nothing about others
 * through the providers of this folder. It collects the providers from the modules themselves,
 * fills one repair with data for them, and loads each as two members who differ only in their
 * permission. What a provider gives for an unknown repair serves as the measure of nothing.
 */
import { expect, it } from 'vitest';
import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { messages } from '#core/db/tables/messages.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { someRow } from '#core/db/test-database.ts';
import { insert } from '#core/db/write.ts';
import { Container, type LiveProvider, override } from '#core/providers/index.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { saveIntake } from '../intake/save-intake.ts';

/**
 * The modules are found by pattern, so a provider added to this folder is tested without being
 * listed here. It then also needs some data below.
 */
const modules = import.meta.glob<Record<string, unknown>>(['./*.ts', '!./*.test.ts'], { eager: true });
/**
 * Relies on the naming: an exported provider whose name does not end in `Provider` would escape
 * the test.
 */
const ofOneCase = Object.values(modules)
  .flatMap((module) => Object.entries(module))
  .filter(([name, provider]) => name.endsWith('Provider') && typeof provider === 'function') as [
  string,
  (caseId: string) => LiveProvider<unknown>,
][];

it('shows nothing of a repair to who sees only their own', async () => {
  const { db, writer } = testWriter();
  const customer = { name: 'Amel', phone: '+213555123456' };
  const intake = {
    id: 'case',
    customer,
    devices: [{ problem: 'Écran', serial: '3568' }],
    priority: 'normal',
  } as const;
  const { itemIds } = await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  const caseItemId = itemIds[0]!;
  const ofCase = { id: 'x', caseId: 'case' };
  // Each provider needs a row to find, or its first expectation fails. The message has a `sentAt`
  // because told prices are those named up to that time.
  await db.batch([
    someRow(caseContacts, { ...ofCase, channel: 'call', outcome: 'reached' }),
    someRow(caseNotes, { ...ofCase, body: 'Rappeler' }),
    someRow(quoteVersions, { ...ofCase, caseItemId, version: 1, amount: 1 }),
    someRow(messages, {
      ...ofCase,
      event: 'quote_ready',
      channel: 'sms',
      transport: 'copy',
      status: 'sent',
      sentAt: Date.now(),
    }),
    someRow(itemSecrets, { id: 'x', caseItemId, secretType: 'pin' }),
    insert(pendingItemSecrets, {
      tenantId: 'shop',
      caseId: 'case',
      caseItemId,
      createdAt: 1,
      secretType: 'pin',
      secretValue: new LockSecretValue('2580'),
    }),
    someRow(attachments, {
      ...ofCase,
      attachableType: 'case_item',
      attachableId: caseItemId,
      kind: 'photo_intake',
      mime: 'image/jpeg',
      sizeBytes: 1,
    }),
  ]);
  // Leaves a transition in the outbox, which gives the pending moves something to show.
  await writer.transition(cases, 'case', 'inspected');

  const signedInWith = (permission: string) =>
    new Container([
      override(appDatabaseProvider, () => db),
      override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'karim', branchId: undefined })),
      override(currentPermissionsProvider, () => new Set([permission])),
    ]);
  const receptionist = signedInWith('cases.view_all');
  const technician = signedInWith('cases.view_assigned');
  // If the pattern or the filter matched nothing, the loop would run zero times and the test would
  // pass without checking a thing.
  expect(ofOneCase.length).toBeGreaterThan(5);
  for (const [name, provider] of ofOneCase) {
    // Asking for an unknown repair yields each provider's own empty value, be it undefined, a
    // list, a set or a map.
    const nothing = await receptionist.load(provider('none'));
    // Comes before the technician's turn for a reason: an empty answer there proves something only
    // if there was data to hide.
    expect(await receptionist.load(provider('case')), `${name} finds what there is`).not.toEqual(nothing);
    expect(await technician.load(provider('case')), `${name} keeps it to itself`).toEqual(nothing);
  }
});
