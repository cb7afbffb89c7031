/*
 * Edits the extra fees of a repair as one list, in which rows can be added, changed and removed.
 * Each row is a line of the form with its own fields and its own problems. Saving converts the
 * typed amounts to numbers and sends the whole list together with the list as it was before, in
 * one transaction. The total is computed from the current form values, so it follows the typing.
 */
import { mdiDelete, mdiPlus } from '@mdi/js';
import { type CaseFeeType, caseFeeTypes } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import type { CaseFeeLine } from '#core/money/case-fees.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import type { FormLine } from '#core/ui/form/form-fields.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type CaseDetail, caseDetailProvider, isNothingRepaired } from '../../data/detail/case-detail.ts';
import { notChanged } from '../../data/edits/case-edit-refused.ts';
import { MOST_FEES, setExtraFees } from '../../data/edits/edit-prices.ts';
import { saved } from '../moves/texts.ts';
import styles from './edit-fees.module.css';
import * as texts from './texts.ts';

export const openEditFees = (container: Container, detail: CaseDetail) =>
  showModal<boolean>(container, <EditFees opened={detail} />, { size: 'l', fullScreenOnPhone: true });

/**
 * A fee while it is being edited. It differs from a stored line in its amount, which can be
 * undefined, as in a new row. `feeLineOf` leads back to the stored shape.
 */
interface Fee {
  readonly id: string;
  readonly type: CaseFeeType;
  readonly label: string;
  readonly amount: TypedNumber;
}

function EditFees({ opened }: { opened: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  // The watched detail replaces the one from the opening as soon as it has data.
  const detail = useWatch(caseDetailProvider(opened.summary.id)).data ?? opened;
  const { summary, feeLines } = detail;
  // The stored lines serve as drafts without conversion; only the type of the amount becomes
  // wider.
  const form = useForm(
    { fees: feeLines as readonly Fee[] },
    {
      of: `fees ${summary.id}`,
      // Gives one entry per row in the order of the rows, so each problem belongs to the line at
      // the same index.
      check: ({ fees }) => ({ fees: fees.map(checkFee) }),
      // Sends complete lists and no differences: a removed fee is absent from the first list and
      // present in the second. Both are converted the same way, so an untouched row does not
      // differ by its format.
      save: ({ fees }, { before }) =>
        container
          .read(syncWriterProvider)
          .transaction(setExtraFees, summary.id, fees.map(feeLineOf), before.fees.map(feeLineOf)),
      done() {
        close(true);
        showSnack(container, t(saved));
      },
      failed: notChanged,
    },
  );
  // These are the values being edited, not the saved lines. The add button therefore disappears at
  // `MOST_FEES` rows and returns when one is removed. A new row starts without label and amount,
  // which `checkFee` looks for.
  const { fees } = form.values;
  // Rows are keyed by `fee.key`, so removing one does not hand its fields to the next. The test
  // ids follow the position instead: once the first row is gone, the former `fee-1` is `fee-0`.
  return (
    <FormDialog title={t(texts.feesTitle)} form={form} testIds={{ save: 'fees-save' }}>
      {form.lines('fees').map((fee, index) => (
        <FeeFields key={fee.key} fee={fee} keyPrefix={`fee-${index}`} />
      ))}
      {fees.length < MOST_FEES && (
        <IntentButton
          label={t(texts.addFee)}
          icon={mdiPlus}
          variant="outline"
          onPress={() =>
            form.addLine('fees', { id: newId(), type: 'delivery', label: '', amount: undefined })
          }
          testId="fee-add"
        />
      )}
      {isNothingRepaired(detail) && <Note>{t(texts.feesNotDue)}</Note>}
      <Totals
        totals={[
          { label: t(texts.feesTotal), amount: sumOf(fees, amountOf), sum: true, testId: 'fees-form-total' },
        ]}
      />
    </FormDialog>
  );
}

/**
 * Keeps no state of its own. Values, problems and removal all come from the form line, so the
 * parent form stays the only owner of the list.
 */
function FeeFields({ fee, keyPrefix }: { fee: FormLine<Fee>; keyPrefix: string }) {
  const t = useText();
  return (
    <div className={styles.frame}>
      <div className={styles.fee}>
        <SegmentedChoice<CaseFeeType>
          {...fee.field('type')}
          label={t(texts.feeType)}
          options={codeOptions(t, caseFeeTypes)}
          testId={`${keyPrefix}-type`}
        />
        <TextField
          {...fee.field('label')}
          label={t(texts.feeLabel)}
          maxLength={textLimits.repair.fee}
          required
          testId={`${keyPrefix}-label`}
        />
        <AmountField
          {...fee.field('amount')}
          label={t(texts.feeAmount)}
          centimes
          plain
          required
          testId={`${keyPrefix}-amount`}
        />
        <IconButton
          label={t(texts.removeFee)}
          icon={mdiDelete}
          intent="danger"
          onPress={fee.remove}
          testId={`${keyPrefix}-remove`}
        />
      </div>
    </div>
  );
}

/**
 * The amount is first checked for being there, and `??` goes on to its format only if nothing was
 * reported. An empty field is thus called missing and not wrong.
 */
function checkFee({ label, amount }: Fee): Problems<Fee> {
  return {
    label: missing(label),
    amount: missing(amount) ?? wrongAmount(amount, { mayBeZero: true, centimes: true }),
  };
}

/**
 * The spread has to come first, so that the number replaces the typed amount. The id is kept, so a
 * line can be recognised before and after the edit.
 */
const feeLineOf = (fee: Fee): CaseFeeLine => ({ ...fee, amount: amountOf(fee) });

/**
 * An amount that gives no number counts as 0, which keeps the total a number while a row is
 * unfinished: 500, an empty row and 250 add up to 750.
 */
function amountOf({ amount }: Fee): number {
  return numberIn(amount) ?? 0;
}
