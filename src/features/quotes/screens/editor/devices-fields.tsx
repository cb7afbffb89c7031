/*
 * Lists the device cards of a quote draft and adds new ones at the end. The form owns the devices,
 * and the totals calculated from it are matched to them by position. Adding a device also moves
 * the focus into its card, so the new card has to be in the page before it is looked up. Once the
 * list has MOST_ITEMS devices, the add button loses its handler.
 */
import { mdiPlus } from '@mdi/js';
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { useText } from '#core/l10n/language.ts';
import { devices as devicesLabel } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { MOST_ITEMS } from '../../data/draft/check-quote.ts';
import { emptyItem, type QuoteDraft } from '../../data/draft/quote-draft.ts';
import type { QuoteTotals } from '../../data/quote-totals.ts';
import { DeviceFields } from './device-fields.tsx';
import * as texts from './texts.ts';

interface DevicesFieldsProps {
  form: FormOf<QuoteDraft>;
  /**
   * Must be calculated from the same devices as the form holds, in the same order. Each card reads
   * its entry by index without a check, so a shorter list would throw while rendering.
   */
  totals: QuoteTotals;
}

/** The devices of a quote, with a card for each. */
export function DevicesFields({ form, totals }: DevicesFieldsProps) {
  const t = useText();
  const container = useContainer();
  const categories = useWatch(deviceCategoriesProvider).data;
  // Limits the search for the new card to this list.
  const cards = useRef<HTMLDivElement>(null);
  const devices = form.lines('devices');

  /** Adds a device and moves the focus into it. */
  async function addNext() {
    // Whoever adds one right after the page has opened can be faster than the categories are read.
    const [category] = categories ?? (await container.load(deviceCategoriesProvider));
    // A normal state update could be rendered after this function has gone on, and the lookup
    // below would then find the previous card. If the shop has no categories, the device starts
    // without one.
    flushSync(() => form.addLine('devices', emptyItem(category?.id)));
    // The last marked element is the new card, because devices are added at the end.
    const card = [...(cards.current?.querySelectorAll('[data-device]') ?? [])].at(-1);
    // The browser would scroll just far enough to show the input. That is suppressed here, and the
    // next step brings the whole card into view.
    card?.querySelector<HTMLElement>('input')?.focus({ preventScroll: true });
    card?.scrollIntoView();
  }

  return (
    <div ref={cards}>
      <Section title={t(devicesLabel)} open>
        {devices.map((device, index) => (
          <div key={device.key} data-device>
            <DeviceFields
              index={index}
              device={device}
              priceTier={form.values.priceTier}
              gross={totals.devices[index]!.gross}
              subtotal={totals.devices[index]!.subtotal}
            />
          </div>
        ))}
        <Row>
          <IntentButton
            label={t(texts.addDevice)}
            icon={mdiPlus}
            variant="outline"
            size="m"
            onPress={devices.length < MOST_ITEMS ? addNext : undefined}
            testId="quote-add-device"
          />
        </Row>
      </Section>
    </div>
  );
}
