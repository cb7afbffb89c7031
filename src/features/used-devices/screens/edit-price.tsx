/*
 * Opens a small dialog that changes the asking price of one used device. The dialog watches the
 * device's row, so it works with the newest price, and saves through the sync writer. An empty
 * field and a missing price are the same thing to the user, so null turns into undefined on the
 * way into the form and back into null on the way out.
 */
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { wrongAmount } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type UsedDevice, usedDeviceProvider } from '../data/stock/used-device.ts';
import { askingPrice as askingPriceLabel } from '../texts.ts';
import { notMoved } from './moves/texts.ts';

export const editPriceLabel = text('Modifier le prix', 'Edit the price', 'تعديل السعر');

/** Changes the price that the counter asks for a used device, for instance once it has been refurbished. */
export function editPrice(container: Container, device: UsedDevice): Promise<unknown> {
  return showModal(container, <EditPrice opened={device} />, { size: 's' });
}

function EditPrice({ opened }: { opened: UsedDevice }) {
  const t = useText();
  const container = useContainer();
  // Falls back to the device the dialog was opened with while the provider has no data, so the
  // field has a price from the first render.
  const { id, askingPrice } = useWatch(usedDeviceProvider(opened.id)).data ?? opened;
  const form = useForm(
    { askingPrice: (askingPrice ?? undefined) as TypedNumber },
    {
      of: `price-used-device ${id}`,
      // A price of 0 is allowed here, as it is for the asking price in the purchase form.
      check: (typed) => ({ askingPrice: wrongAmount(typed.askingPrice, { mayBeZero: true }) }),
      async save(typed, { changes }) {
        // An untouched price ends here without a write.
        if (!('askingPrice' in changes)) return;
        // Uses ?? so that 0 is stored as a price: 1500 gives 1500, 0 gives 0, and an empty field
        // gives null, which removes the price.
        const values = { askingPrice: numberIn(typed.askingPrice) ?? null };
        // Hands over the one column that was edited, so no older values of other columns go along.
        await container.read(syncWriterProvider).update(usedDevices, id, values);
      },
      failed: notMoved,
      done: useClose(),
    },
  );
  return (
    <FormDialog title={t(editPriceLabel)} form={form} testIds={{ save: 'used-device-price-save' }}>
      <AmountField
        {...form.field('askingPrice')}
        label={t(askingPriceLabel)}
        autoFocus
        testId="used-device-asking-price"
      />
    </FormDialog>
  );
}
