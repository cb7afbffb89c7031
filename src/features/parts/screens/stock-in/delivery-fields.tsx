/*
 * Draws the body shared by the stock-in dialog and the stock-in page. Picking a part changes the
 * lines of the form, the form then yields one set of line fields per part, and the total is worked
 * out again from the form's values on each render. It holds no state of its own: everything typed
 * lives in the form that the caller passes in.
 */
import { flushSync } from 'react-dom';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { namedOptions } from '#core/ui/fields/option.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { PartFinder } from '../../components/picker/part-finder.tsx';
import { partSuppliersProvider } from '../../data/catalogue/part-options.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { partFields } from '../../texts.ts';
import { deliveryTotal, type TypedDelivery, withPart } from './delivery.ts';
import { DeliveryLineFields, lineId } from './delivery-line-fields.tsx';
import * as texts from './texts.ts';

/** The fields of a delivery: its parts, its supplier and its total. */
export function DeliveryFields({ form }: { form: FormOf<TypedDelivery> }) {
  const t = useText();
  // An empty list, whether still loading or really empty, hides the supplier choice here and in
  // the lines.
  const suppliers = useWatch(partSuppliersProvider).data ?? [];
  // Undefined as long as there is no line or one of them is incomplete, so no partial sum is shown
  // as the total.
  const total = deliveryTotal(form.values);

  /** Adds a part and scrolls to its line, which may be far down. */
  function add(part: PartSummary) {
    // The new line must be in the DOM before it can be looked up below, so flushSync makes React
    // render it at once. The updater builds on the latest lines; picking a part that is already
    // listed raises its quantity, say from 2 to 3.
    flushSync(() => form.changeLines('lines', (lines) => withPart(lines, part)));
    // With "nearest", the page stays still if the line is already in full view.
    document.getElementById(lineId(part))?.scrollIntoView({ block: 'nearest' });
  }

  return (
    <>
      <PartFinder
        onPick={add}
        untracked={texts.notTracked}
        isDelivery
        error={form.error('lines')}
        testIds={{
          search: 'stock-in-search',
          match: 'stock-in-match',
          noMatch: 'stock-in-no-match',
          notice: 'stock-in-untracked',
          error: 'stock-in-no-lines',
        }}
      />
      {form.values.lines.length > 0 && (
        <Section title={t(texts.receivedParts)} open>
          {form.lines('lines').map((line) => (
            <DeliveryLineFields key={line.key} line={line} suppliers={suppliers} />
          ))}
        </Section>
      )}
      <FormSection>
        {suppliers.length > 0 && (
          <SelectField
            {...form.field('supplierId')}
            label={t(partFields.supplier)}
            helper={t(texts.supplierHint)}
            options={[{ value: null, label: '—' }, ...namedOptions(suppliers)]}
            testId="stock-in-supplier"
          />
        )}
        <TextField
          {...form.field('reference')}
          label={t(texts.reference)}
          maxLength={textLimits.delivery.reference}
          keepsCodes
          testId="stock-in-reference"
        />
        {total !== undefined && (
          <Totals totals={[{ label: t(texts.total), amount: total, sum: true }]} testId="stock-in-total" />
        )}
      </FormSection>
    </>
  );
}
