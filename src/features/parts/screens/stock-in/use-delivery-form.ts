import { useState } from 'react';
import { newId } from '#core/data/new-id.ts';
import { stockInRecorded } from '#core/l10n/counts/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { type BuyPriceChange, receiveStock } from '../../data/stock/receive-stock.ts';
import { checkDelivery, deliveryOf, emptyDelivery, hasPart } from './delivery.ts';
import * as texts from './texts.ts';
import { useDeliveryDraft } from './use-delivery-draft.ts';

/**
 * The form for a delivery. After saving, it shows which buying prices have changed. `close` is called then and by
 * `cancel`. If the form is interrupted in another way, its input is kept for the next time.
 */
export function useDeliveryForm(first: PartSummary | undefined, close: () => unknown) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const [id, setId] = useState(() => newId());

  function tell(count: number, changes: readonly BuyPriceChange[]) {
    const lines = changes.map(({ name, before, after }) =>
      t(texts.priceChanged, {
        name,
        before: before === null ? '—' : format.money(before),
        after: format.money(after),
      }),
    );
    const message = [t(stockInRecorded, { count }), ...lines].join('\n');
    showSnack(container, message, { testId: 'stock-in-done' });
  }

  const form = useForm(emptyDelivery(id, first), {
    of: 'delivery',
    check: checkDelivery,
    async save(typed) {
      const delivery = deliveryOf(typed);
      if (!delivery) return false;
      tell(
        delivery.lines.length,
        await container.read(syncWriterProvider).transaction(receiveStock, delivery),
      );
      // If this fails, the draft is recognised by its id and dropped when the form opens again.
      await clearDraft().catch(() => {});
      return true;
    },
    failed: texts.notRecorded,
    hasDraft: true,
    done: close,
  });

  const clearDraft = useDeliveryDraft(form, ({ id, lines, ...delivery }) => {
    setId(id);
    form.change(delivery);
    form.changeLines('lines', (begun) => [...lines, ...begun.filter((line) => !hasPart(lines, line.part))]);
  });

  function cancel() {
    void clearDraft();
    close();
  }

  return { form, cancel };
}
