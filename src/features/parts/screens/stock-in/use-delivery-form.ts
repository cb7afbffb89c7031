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
 * A delivery to fill in. Once it is recorded, the prices that changed are told, and `close` closes the form, as `cancel`
 * does. Whatever else interrupts it, what was typed is there when the form opens again.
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
    check: checkDelivery,
    async save(typed) {
      const delivery = deliveryOf(typed);
      if (!delivery) return false;
      tell(
        delivery.lines.length,
        await container.read(syncWriterProvider).transaction(receiveStock, delivery),
      );
      // One that stays is known by its id, and dropped when the form opens again.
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
