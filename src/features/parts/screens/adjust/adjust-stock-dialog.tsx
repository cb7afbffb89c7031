/*
 * Shows the dialog that corrects the stock of a part in the current branch, either by a difference
 * or to a counted total. The typed values live in the form, which checks them against the stock as
 * it is now and saves them with `adjustStock` in a transaction of the sync writer. Two stocks are
 * kept apart: the live one for display and checks, and the one from when the dialog was opened,
 * which goes along with a counted total. A successful save closes the dialog with true, which is
 * what `askForAdjustment` resolves to.
 */
import { type StockAdjustmentReason, stockAdjustmentReasons } from '#core/codes/parts.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { workplaceNameProvider } from '#core/shop/branch-names.ts';
import { shopContextProvider } from '#core/shop/shop-context.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { codeOptions } from '#core/ui/fields/option.ts';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { tooLong } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { partDetailProvider } from '../../data/catalogue/part-detail.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { adjustStock } from '../../data/stock/adjust-stock.ts';
import { stockIn } from '../../data/stock/branch-stock.ts';
import { checkAdjustment, type TypedAdjustment } from './check-adjustment.ts';
import * as texts from './texts.ts';

/** Asks for the real quantity of a part. Resolves to true if the stock was corrected. */
export function askForAdjustment(container: Container, part: PartSummary): Promise<boolean | undefined> {
  return showModal<boolean>(container, <AdjustStockDialog part={part} />);
}

/**
 * Adds to the checked fields one that the user never sees: it is set together with the quantity,
 * so that both belong to the same moment.
 */
interface Typed extends TypedAdjustment {
  /** The stock when the quantity was typed, which can be before the app was locked. */
  readonly stockThen: number | undefined;
}

/**
 * `stockThen` stays undefined until the quantity field changes for the first time.
 */
const nothingTyped: Typed = {
  mode: 'by',
  quantity: undefined,
  stockThen: undefined,
  reason: 'damaged',
  note: '',
};

function AdjustStockDialog({ part }: { part: PartSummary }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const close = useClose<boolean>();
  const branchId = useWatch(shopContextProvider)?.branchId;
  const branch = useWatch(workplaceNameProvider).data;
  // Comes from the part that was passed in, so it does not follow later bookings. If the dialog
  // opens with 5 pieces and a colleague takes 2, `opened` is still 5 while `inStock` becomes 3.
  const opened = stockIn(part, branchId);
  // Follows the stored part while the dialog is open. The part passed in stands in until the watch
  // has data.
  const inStock = stockIn(useWatch(partDetailProvider(part.id)).data ?? part, branchId);
  const form = useForm(nothingTyped, {
    of: `adjust-stock ${part.id}`,
    // Checks against the live stock, so a counted total of 3 is refused as no change once the
    // stock has become 3. The length of the note is looked at only if the note is not missing, as
    // a field shows one problem.
    check: (typed) => {
      const problems = checkAdjustment(typed, inStock);
      return { ...problems, note: problems.note ?? tooLong(typed.note, textLimits.note) };
    },
    save: async (typed) => {
      // The check refuses a missing or unreadable quantity, so this merely narrows the type. A
      // typed -2 then becomes `{ by: -2 }` in the one mode, and a typed 7 becomes `{ to: 7 }` in
      // the other.
      const quantity = Number(typed.quantity);
      const change = typed.mode === 'by' ? { by: quantity } : { to: quantity };
      const adjustment = { partId: part.id, change, reason: typed.reason, note: typed.note };
      // `seen` is optional because only a counted total passes it on to the transaction.
      const adjust = (seen?: { stock: number }) =>
        container.read(syncWriterProvider).transaction(adjustStock, { ...adjustment, seen });
      // The stock kept with the quantity takes precedence, as the form may hold a quantity that
      // was typed before this dialog was mounted.
      const seen = { stock: typed.stockThen ?? opened };
      // A total depends on the stock the user had in mind, a difference does not: one broken piece
      // is -1 whatever the stock is by now. So only `to` goes through `decidedOn`.
      return typed.mode === 'to' ? decidedOn(container, seen, adjust) : adjust();
    },
    done: () => close(true),
    failed: texts.notAdjusted,
  });
  // The mode selects the labels, the hint and the keyboard below, and the reason decides whether
  // the note is marked as required.
  const { mode, reason } = form.values;
  const quantity = format.quantity(inStock);
  return (
    <FormDialog
      title={t(texts.title, { name: inOwnDirection(part.name) })}
      form={form}
      saveLabel={t(texts.adjust)}
      testIds={{ save: 'stock-adjust-submit', cancel: 'stock-adjust-cancel' }}
    >
      <Note size="m">
        {branch
          ? t(texts.inStockOf, { branch: inOwnDirection(branch), quantity })
          : t(texts.inStock, { quantity })}
      </Note>
      <SegmentedChoice
        {...form.field('mode')}
        label={t(texts.quantities[mode])}
        options={(['by', 'to'] as const).map((value) => ({ value, label: t(texts.modes[value]) }))}
        stretch
      />
      <QuantityField
        {...form.field('quantity')}
        onChange={(quantity) => form.change({ quantity, stockThen: opened })}
        label={t(texts.quantities[mode])}
        helper={mode === 'by' ? t(texts.signHint) : undefined}
        signed
        inputMode={mode === 'by' ? 'text' : 'numeric'}
        required
        autoFocus
        testId="stock-adjust-qty"
      />
      <SelectField<StockAdjustmentReason>
        {...form.field('reason')}
        label={t(texts.reason)}
        options={codeOptions(t, stockAdjustmentReasons)}
        required
        testId="stock-adjust-reason"
      />
      <TextField
        {...form.field('note')}
        label={t(texts.note)}
        lines={2}
        required={reason === 'other'}
        testId="stock-adjust-note"
      />
    </FormDialog>
  );
}
