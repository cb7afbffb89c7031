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
 * Adds a part to the catalogue that was searched or scanned for something else, such as a delivery, and gives it back to
 * that. Undefined if none was made. Offer it to members with the right `parts.manage`.
 */
export async function askForNewPart(
  container: Container,
  searched: string,
): Promise<PartSummary | undefined> {
  const dialog = <NewPartDialog searched={searched.trim()} />;
  const id = await showModal<string>(container, dialog, { size: 'l', fullScreenOnPhone: true });
  const viewer = container.read(viewerProvider);
  return id && viewer ? readPart(container.read(appDatabaseProvider), viewer, id) : undefined;
}

function NewPartDialog({ searched }: { searched: string }) {
  const t = useText();
  const isOnline = useWatch(isOnlineProvider);
  const { form, editing } = usePartForm({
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
      {/* Its first pieces come with what it was made for. */}
      <StockFields form={form} isNew={false} />
    </FormDialog>
  );
}
