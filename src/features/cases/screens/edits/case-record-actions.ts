/*
 * Carries out two actions on a whole repair that need consent first: replacing its tracking link
 * and deleting it. Each asks in a modal, stops without writing if the user backs out, and
 * otherwise hands its transaction and the message for success to runEdit. Only the deletion asks
 * for a reason and reports its outcome to the caller.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { deleteLabel } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { askReason } from '#core/ui/modal/ask-reason.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { deleteCase } from '../../data/edits/delete-case.ts';
import { renewTrackingLink } from '../../data/edits/renew-tracking-link.ts';
import { runEdit } from './run-edit.ts';
import { deletion, newLink } from './texts.ts';

/** Replaces the link by which the customer follows their repair. */
export async function replaceTrackingLink(container: Container, { id }: CaseSummary): Promise<void> {
  // Read once and not watched, as this runs outside a component; all texts of one run share the
  // language.
  const t = container.read(screenTextProvider);
  const isSure = await confirmDanger(container, {
    title: t(newLink.title),
    message: t(newLink.message),
    confirmLabel: t(newLink.confirm),
  });
  if (!isSure) return;
  await runEdit(
    container,
    () => container.read(syncWriterProvider).transaction(renewTrackingLink, id),
    t(newLink.done),
  );
}

/** Resolves to true if the repair was deleted. */
export async function askToDeleteCase(container: Container, repair: CaseSummary): Promise<boolean> {
  const t = container.read(screenTextProvider);
  // Isolated, so that the reference keeps its own direction inside a right-to-left sentence. It
  // serves the question and the closing message.
  const reference = isolate(caseDisplayReference(repair));
  const reason = await askReason(container, {
    of: `delete-repair ${repair.id}`,
    title: t(deletion.title, { reference }),
    message: t(deletion.message),
    confirmLabel: t(deleteLabel),
    danger: true,
    testIds: { primary: 'case-delete-confirm' },
  });
  // Only undefined stops here. An empty reason is not the same as backing out and would go on to
  // the deletion.
  if (reason === undefined) return false;
  const remove = () => container.read(syncWriterProvider).transaction(deleteCase, repair.id, reason);
  // The caller gets the result of runEdit, so consent alone does not count as deleted.
  return runEdit(container, remove, t(deletion.done, { reference }));
}
