/*
 * Shows the delivery form as a modal dialog. The opener passes an optional first part down to the
 * form hook, which holds the values, the kept draft and the saving, while the shared delivery
 * fields draw the content. Saving and cancelling both end in closing the modal.
 */
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { stockIn } from '../../texts.ts';
import { DeliveryFields } from './delivery-fields.tsx';
import { recordStockIn } from './texts.ts';
import { useDeliveryForm } from './use-delivery-form.ts';

/**
 * Opens the form for a delivery, beginning with a part. Offer it to members with the rights `parts.manage` and
 * `parts.view_buy_price`.
 */
export function askForDelivery(container: Container, first?: PartSummary): Promise<unknown> {
  return showModal(container, <StockInDialog first={first} />, { size: 'l', fullScreenOnPhone: true });
}

function StockInDialog({ first }: { first: PartSummary | undefined }) {
  const t = useText();
  const close = useClose();
  // The wrapper calls close without arguments, so what the form passes on after saving does not
  // become the result of the dialog.
  const { form, cancel } = useDeliveryForm(first, () => close());
  return (
    <FormDialog
      title={t(stockIn)}
      form={form}
      savesOnEnter={false}
      onCancel={cancel}
      saveLabel={t(recordStockIn)}
      saveIntent="positive"
      testIds={{ save: 'stock-in-submit', cancel: 'stock-in-cancel' }}
    >
      <DeliveryFields form={form} />
    </FormDialog>
  );
}
