/*
 * Renders one line of a quote draft as a row of fields, with warnings below it. A part shows its
 * name as fixed text, while other kinds of line have a name to type. Quantity, price and discount
 * are bound to the line's form, and the warnings are derived from the same values on each render.
 * It is memoized, so typing in one line need not render the others again if their props stay the
 * same.
 */
import { mdiClose } from '@mdi/js';
import { memo } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormLine } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { isOpenPrice, type QuoteLineDraft } from '../../data/draft/quote-draft.ts';
import styles from './line-fields.module.css';
import * as texts from './texts.ts';

/**
 * Parents pass the line's form and a test id that prefixes the ids of its fields, such as the one
 * ending in -qty for the quantity.
 */
interface LineFieldsProps {
  line: FormLine<QuoteLineDraft>;
  testId: string;
}

/** The fields of one line: its name, quantity and price. */
export const LineFields = memo(function LineFields({ line, testId }: LineFieldsProps) {
  const t = useText();
  // Without the permission the discount field is not rendered at all. That only hides it: a
  // discount the line already has stays in its values.
  const mayDiscount = useWatch(currentPermissionsProvider).has('discounts.apply');
  // For availability, null means that there is nothing to warn about, and this differs from 0. A
  // value of 0 or 0.5 shows the note about ordering, while 1 does not.
  const { kind, name, sku, unitPrice, available } = line.values;
  // With an open price the price field is required, and an empty one is pointed out below the row.
  const hasOpenPrice = isOpenPrice(line.values);
  // Read once because two places need it: the price field shows its error, and the note about a
  // missing price stays away while there is one, so the member does not see two messages for the
  // same gap. That note tests for undefined, so a price of 0 counts as filled in.
  const price = line.field('unitPrice');
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be laid out with its legend
    <div className={styles.frame} role="group" aria-label={name || t(texts.freeLine)} data-testid={testId}>
      <div className={styles.line}>
        <div className={styles.name}>
          {kind === 'part' ? (
            <PartName name={name} sku={sku} />
          ) : (
            <TextField {...line.field('name')} label={t(texts.freeLine)} required testId={`${testId}-name`} />
          )}
        </div>
        <div className={styles.quantity}>
          <QuantityField {...line.field('qty')} label={t(texts.quantity)} testId={`${testId}-qty`} />
        </div>
        <div className={styles.amount}>
          <AmountField {...price} label={t(texts.price)} required={hasOpenPrice} testId={`${testId}-price`} />
        </div>
        {mayDiscount && (
          <div className={styles.amount}>
            <AmountField
              {...line.field('discountAmount')}
              label={t(texts.discount)}
              testId={`${testId}-discount`}
            />
          </div>
        )}
        <div className={styles.remove}>
          <IconButton
            label={t(texts.remove, { name })}
            icon={mdiClose}
            onPress={line.remove}
            testId={`${testId}-remove`}
          />
        </div>
      </div>
      {available !== null && available < 1 && <Note tone="warning">{t(texts.toOrder)}</Note>}
      {hasOpenPrice && unitPrice === undefined && !price.error && (
        <Note tone="danger" testId={`${testId}-price-required`}>
          {t(texts.priceMissing, { name })}
        </Note>
      )}
    </div>
  );
});

/**
 * Each piece is isolated with bdi, because in a right-to-left page a Latin name next to a code
 * with digits could otherwise be displayed in a mixed-up order. Parts without a sku show the name
 * alone.
 */
function PartName({ name, sku }: Pick<QuoteLineDraft, 'name' | 'sku'>) {
  return (
    <p className={styles.part}>
      <bdi>{name}</bdi>
      {sku && <bdi className={styles.sku}>{sku}</bdi>}
    </p>
  );
}
