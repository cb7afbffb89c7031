/*
 * Saves the contact form and reports the result. The mode chooses the write: answers with their
 * contact, a contact that may also make the repair ready, or the move to ready alone. The status
 * that the first hook's function resolves to is meant for the function of the second, which closes
 * the dialog and picks the sentence to show.
 */
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { caseDisplayReference } from '../../../data/case-summary.ts';
import type { CaseDetail } from '../../../data/detail/case-detail.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { changeCustomerDecision } from '../../../data/workflow/change-decision.ts';
import { moveCaseStatus } from '../../../data/workflow/move-case-status.ts';
import { recordContact } from '../../../data/workflow/record-contact.ts';
import { recordCustomerDecision } from '../../../data/workflow/record-decision.ts';
import { saved, statusReached } from '../texts.ts';
import { type ContactForm, type ContactMode, contactOf, decisionEntries } from './contact-form.ts';
import * as texts from './texts.ts';

/**
 * Returns a function that saves the form. It resolves to the new status, or to undefined if only a contact was noted.
 */
export function useSaveContact(
  { summary: repair }: CaseDetail,
  mode: ContactMode,
  { asked, asksAgain }: { asked: readonly CaseDevice[]; asksAgain: boolean },
) {
  const container = useContainer();
  return async (form: ContactForm): Promise<CaseStatus | undefined> => {
    // Read when the form is saved, not when it is drawn, so that the write uses the writer and the
    // shop's time zone of that moment.
    const writer = container.read(syncWriterProvider);
    const zone = container.read(shopZoneProvider);
    const contact = contactOf(form, { mode, repair, zone });
    const caseId = repair.id;
    if (mode === 'decision') {
      const record = asksAgain ? changeCustomerDecision : recordCustomerDecision;
      // Answers and contact go into one transaction, so neither is written without the other. The
      // new status comes from the transaction, as it depends on the answers.
      return writer.transaction(record, { caseId, entries: decisionEntries(form, asked), contact });
    }
    const advanceToReady = mode === 'ready';
    // In the `ready` mode a contact carries the move with it through `advanceToReady`. Without a
    // contact there is nothing to record, and the status is moved by itself.
    if (contact) await writer.transaction(recordContact, { caseId, contact, advanceToReady });
    else await writer.transaction(moveCaseStatus, { caseId, to: 'ready_for_pickup' });
    return advanceToReady ? 'ready_for_pickup' : undefined;
  };
}

/** Closes the dialog and shows the new status. */
export function useContactSaved({ summary }: CaseDetail, mode: ContactMode) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  return (status: CaseStatus | undefined) => {
    // Passes true to whoever opened the dialog, which `openContact` returns as "something was
    // saved".
    close(true);
    const reference = caseDisplayReference(summary);
    // Comes first because the last sentence needs a status to look up its label. A contact that
    // was only noted ends here.
    if (!status) showSnack(container, t(saved));
    else if (mode === 'ready') showSnack(container, t(texts.markedReady, { reference }));
    else showSnack(container, t(statusReached, { reference, status: t(caseStatuses.labels[status]) }));
  };
}
