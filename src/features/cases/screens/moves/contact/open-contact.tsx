/*
 * Loads a repair, shows the contact dialog for it and reduces the dialog's result to whether
 * something was saved.
 */
import type { Container } from '#core/providers/index.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { endMessageOffer } from '#features/messages/index.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { caseDetailProvider } from '../../../data/detail/case-detail.ts';
import { ContactDialog } from './contact-dialog.tsx';
import type { ContactMode } from './contact-form.ts';

/** Opens the dialog for a contact with the customer. Resolves to true if something was saved. */
export async function openContact(
  container: Container,
  { id }: Pick<CaseSummary, 'id'>,
  mode: ContactMode = 'log',
  options: { asksAgain?: boolean } = {},
): Promise<boolean> {
  const detail = await container.load(caseDetailProvider(id));
  // Without a detail there is nothing to show. The offer of a message is then left as it is.
  if (!detail) return false;
  endMessageOffer(container);
  const dialog = <ContactDialog opened={detail} mode={mode} {...options} />;
  // Only an explicit `true` counts as saved, so a dialog closed without a value gives false.
  return (await showModal<boolean>(container, dialog, { fullScreenOnPhone: true })) === true;
}
