/*
 * Renders the editor card of one device in a quote draft. Each field reads from and writes to the
 * device's own part of the form, while the prices arrive already calculated from the parent. Lines
 * and discount are left to LinesFields and DiscountButton, which work on the same part of the
 * form. The component is memoized, so a card renders again only if one of its props, or something
 * it watches itself, has changed.
 */
import { mdiDelete } from '@mdi/js';
import { memo } from 'react';
import type { PriceTier } from '#core/codes/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { FormLine } from '#core/ui/form/form-fields.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import { DeviceKindField } from '#features/cases/index.ts';
import type { QuoteItemDraft } from '../../data/draft/quote-draft.ts';
import { deviceType, labour, proposedRepair, reportedProblem } from '../../texts.ts';
import styles from './device-fields.module.css';
import { DiscountButton } from './discount-button.tsx';
import { LinesFields } from './lines-fields.tsx';
import * as texts from './texts.ts';

/**
 * The two prices are passed as plain numbers rather than as one totals object. Numbers are
 * compared by value, so a recalculation that leaves this device's prices alone does not by itself
 * make the memoized card render again.
 */
interface DeviceFieldsProps {
  /** The device's place in the list, from 0 on. */
  index: number;
  /**
   * Besides the values, this carries the ways to change them: remove takes the whole device out of
   * the quote, and addLine appends to its lines.
   */
  device: FormLine<QuoteItemDraft>;
  /**
   * Not used by the card itself, but handed on to the fields for the lines.
   */
  priceTier: PriceTier;
  /** The device's price before its discount. `subtotal` is the price after it. */
  gross: number;
  /**
   * Shown in the heading of the card, while the gross price goes to the discount button as the
   * price to be reduced.
   */
  subtotal: number;
}

/** The fields of one device: its make, its fault, and the labour and parts for its repair. */
export const DeviceFields = memo(function DeviceFields(props: DeviceFieldsProps) {
  const { index, device, priceTier, gross, subtotal } = props;
  const t = useText();
  const { brand, model } = device.values;
  // Prefix for the test ids of everything in the card. The first device gives quote-device-0 and
  // its lines start with quote-device-0-line. It follows the position, so removing a device shifts
  // the ids of those after it.
  const key = `quote-device-${index}`;
  // People count from 1, so the device at index 0 is titled with number 1. The remove button uses
  // the same title in its label.
  const title = t(texts.deviceNumber, { n: index + 1 });
  // Names the device in the title of the discount dialog. " Acme " with an empty model gives
  // "Acme"; if both are blank, the position takes its place, such as 2 for the device at index 1.
  const name = [brand.trim(), model.trim()].filter(Boolean).join(' ');
  return (
    <Section
      title={title}
      end={
        <>
          <span className={styles.subtotal} data-testid={`${key}-subtotal`}>
            <VisuallyHidden>{t(texts.deviceSubtotal)} </VisuallyHidden>
            <MoneyText amount={subtotal} />
          </span>
          <IconButton
            label={t(texts.remove, { name: title })}
            icon={mdiDelete}
            size="m"
            intent="danger"
            onPress={device.remove}
            testId={`${key}-remove`}
          />
        </>
      }
      testId={key}
    >
      <Stack gap={4}>
        <DeviceKindField
          label={t(deviceType)}
          value={device.values.deviceCategoryId}
          onChange={({ id }) => device.change({ deviceCategoryId: id })}
          error={device.error('deviceCategoryId')}
          keyPrefix={key}
        />
        <div className={styles.names}>
          <TextField {...device.field('brand')} label={t(texts.brand)} testId={`${key}-brand`} />
          <TextField {...device.field('model')} label={t(texts.model)} testId={`${key}-model`} />
        </div>
        <div className={styles.texts}>
          <TextField
            {...device.field('reportedProblem')}
            label={t(reportedProblem)}
            lines={2}
            required
            testId={`${key}-problem`}
          />
          <TextField
            {...device.field('proposedRepair')}
            label={t(proposedRepair)}
            lines={2}
            testId={`${key}-repair`}
          />
        </div>
        <div className={styles.labour}>
          <AmountField {...device.field('laborPrice')} label={t(labour)} testId={`${key}-labor`} />
        </div>
      </Stack>
      <Section title={t(texts.partsAndLines)}>
        <Stack gap={4}>
          <LinesFields
            lines={device.lines('lines')}
            onAdd={(line) => device.addLine('lines', line)}
            priceTier={priceTier}
            keyPrefix={`${key}-line`}
          />
          <DiscountButton
            of={device}
            label={texts.discount}
            editLabel={texts.editDiscount}
            title={t(texts.discountOn, { device: name || String(index + 1) })}
            price={gross}
            testId={`${key}-discount`}
          />
        </Stack>
      </Section>
    </Section>
  );
});
