/*
 * Opens the part form in a dialog on top of other work and resolves to the new part. The form
 * closes the dialog with an id, and that id is then used to read the full summary from the app
 * database.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { isBarcode } from '../../data/catalogue/find-meant-part.ts';
import { readPart } from '../../data/catalogue/part-detail.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { needsConnection, newPart } from '../../texts.ts';
import { IdentityFields } from './identity-fields.tsx';
import { PriceFields } from './price-fields.tsx';
import { StockFields } from './stock-fields.tsx';
import { usePartForm } from './use-part-form.ts';

/**
 * Adds a part to the catalogue that was searched or scanned for something else, such as a repair, and gives it back to that.
 * Undefined if none was made. The first pieces of a delivered one are those of its delivery, so nobody is asked for them.
 */
export async function askForNewPart(
  container: Container,
  searched: string,
  isDelivered: boolean,
): Promise<PartSummary | undefined> {
  // Trimmed once here, so the barcode test, the prefilled value and the form's name all work from
  // the same text.
  const dialog = <NewPartDialog searched={searched.trim()} isDelivered={isDelivered} />;
  const id = await showModal<string>(container, dialog, { size: 'l', fullScreenOnPhone: true });
  // Read after the dialog has closed, so it is the viewer of that moment and not of when the
  // dialog was opened. Without a viewer the result is undefined even if a part was made.
  const viewer = container.read(viewerProvider);
  return id && viewer ? readPart(container.read(appDatabaseProvider), viewer, id) : undefined;
}

function NewPartDialog({ searched, isDelivered }: { searched: string; isDelivered: boolean }) {
  const t = useText();
  const isOnline = useWatch(isOnlineProvider);
  // The searched text fills one field: if isBarcode accepts it, it becomes the barcode, otherwise
  // the name. It is also part of the form's name, so searches for different texts do not share
  // one. The close function takes a string, matching the id that showModal waits for.
  const { form, editing } = usePartForm({
    of: `new-part ${searched}`,
    stored: undefined,
    begun: isBarcode(searched) ? { barcode: searched } : { name: searched },
    done: useClose<string>(),
  });
  return (
    <FormDialog
      title={t(newPart)}
      form={form}
      savesOnEnter={false}
      testIds={{ save: 'part-form-submit', cancel: 'part-form-cancel' }}
    >
      {!isOnline && <Banner tone="warning" message={t(needsConnection)} testId="part-form-offline" />}
      <IdentityFields form={form} stored={undefined} />
      <PriceFields form={form} editing={editing} />
      <StockFields form={form} isNew={!isDelivered} />
    </FormDialog>
  );
}
