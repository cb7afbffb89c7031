/*
 * Tests `moveCase` without a rendered screen: dialogs are answered through the list of open
 * modals, and messages are read from the snack provider. The first test uses a test database and
 * writer to follow a repair through two rounds of waiting for a part. The second makes loading
 * fail and expects a message instead of a rejection.
 */
import { expect, it } from 'vitest';
import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { cases } from '#core/db/tables/cases.ts';
import { Container, override } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { snackProvider } from '#core/ui/feedback/snack.ts';
import { closeModal, openModalsProvider } from '#core/ui/modal/open-modals.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { caseDetailProvider } from '../../data/detail/case-detail.ts';
import { saveIntake } from '../../data/intake/save-intake.ts';
import { openContact } from './contact/open-contact.tsx';
import { moveCase } from './move-case.tsx';
import { moveFailed } from './texts.ts';

it("offers to tell the customer of the step that somebody took here, not of a colleague's, until they are contacted", async () => {
  const { db, writer } = testWriter();
  const permissions = new Set(['cases.change_status', 'cases.view_all']);
  const container = new Container([
    override(appDatabaseProvider, () => db),
    override(syncWriterProvider, () => writer),
    override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined })),
    override(currentPermissionsProvider, () => permissions as never),
  ]);
  // Collects only snacks that carry an action, so the plain message that a repair was moved does
  // not count as an offer.
  const offers: unknown[] = [];
  container.listen(snackProvider, (said) => said?.action && offers.push(said.action.testId));
  const customer = { name: 'Amel', phone: '+213555123456' };
  const intake = { id: 'case', customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });

  /** The dialog asks which part is missing; `undefined` leaves it. */
  async function waitForPart(answer: string | undefined, meanwhile = async () => {}): Promise<void> {
    // Puts the repair back in progress through the writer, not through `moveCase`. The second
    // round needs this, since the first one left the repair waiting for parts.
    await writer.transition(cases, 'case', 'in_progress');
    // Loaded after that change, because `moveCase` does nothing if the summary already has the
    // target status.
    const { summary } = (await container.load(caseDetailProvider('case')))!;
    // Not awaited yet: the promise settles only after the dialog is answered, which happens
    // further down.
    const moving = moveCase(container, summary, 'waiting_parts');
    await expect.poll(() => container.read(openModalsProvider).length).toBe(1);
    // Runs while the dialog is open, which is where a colleague's change can slip in.
    await meanwhile();
    const [dialog] = container.read(openModalsProvider);
    // Answers the dialog. The list is then emptied by hand, so that the next round does not take
    // an old entry for its own dialog.
    closeModal(container, dialog!.id, answer);
    container.set(openModalsProvider, []);
    await moving;
  }

  // The dialog is dismissed, so `moveCase` writes nothing. The status still changes, but by the
  // writer directly, as if a colleague had done it.
  await waitForPart(undefined, () => writer.transition(cases, 'case', 'waiting_parts'));
  // That no offer comes cannot be polled for, as it holds from the start. A late one gets 100 ms
  // to show up.
  await new Promise((settled) => setTimeout(settled, 100));
  expect(offers).toEqual([]);
  // Now the move is made here, and exactly one offer must follow.
  await waitForPart('Dalle, jeudi');
  await expect.poll(() => offers).toEqual(['case-message-offer']);
  // The contact dialog stays open, so its promise is not awaited. Opening it must be enough to
  // withdraw the offer.
  void openContact(container, { id: 'case' });
  await expect.poll(() => container.read(snackProvider)).toBeUndefined();
  await container.dispose();
});

it('says that a move failed before anything could be asked', async () => {
  // The detail provider reports an error, so `moveCase` fails while loading, before it looks at
  // transitions or opens a dialog.
  const container = new Container([
    override(caseDetailProvider, () => ({ status: 'error', error: new Error('gone') })),
    override(currentPermissionsProvider, () => new Set()),
  ]);
  // The cast is enough because only the id and the status are read before the failure.
  await moveCase(container, { id: 'case', status: 'in_progress' } as CaseSummary, 'completed');
  expect(container.read(snackProvider)?.message).toBe(moveFailed.fr);
  await container.dispose();
});
