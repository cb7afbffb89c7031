/*
 * Shows a small form with a single amount, the estimated price of a repair, and writes it through
 * the sync writer. The starting value comes from the watched repair, or from the given summary
 * until that has data. An untouched amount starts no transaction, and an emptied one is stored as
 * null.
 */
import { useText } from '#core/l10n/language.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { wrongAmount } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { caseDetailProvider } from '../../data/detail/case-detail.ts';
import { notChanged } from '../../data/edits/case-edit-refused.ts';
import { setEstimatedPrice } from '../../data/edits/edit-prices.ts';
import { saved } from '../moves/texts.ts';
import * as texts from './texts.ts';

/** Changes the rough price from the intake. After the customer has answered an offer, it no longer matters. */
export const openEditEstimate = (container: Container, repair: CaseSummary) =>
  showModal<boolean>(container, <EditEstimate opened={repair} />, { size: 's' });

function EditEstimate({ opened }: { opened: CaseSummary }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  // Falls back as a whole, so id and price come from the same summary.
  const { id, estimatedPrice } = useWatch(caseDetailProvider(opened.id)).data?.summary ?? opened;
  // A missing price is null in the summary but undefined in the form. Saving turns it back with
  // `?? null`, which leaves a 0 as it is.
  const form = useForm(
    { estimate: (estimatedPrice ?? undefined) as TypedNumber },
    {
      of: `estimate ${id}`,
      // Zero is accepted here, because an estimate of 0 differs from having none.
      check: ({ estimate }) => ({ estimate: wrongAmount(estimate, { mayBeZero: true, centimes: true }) }),
      async save({ estimate }, { changes }) {
        // Asks for the key and not for its value: a test of the value could take a cleared field
        // or a 0 for no change.
        if (!('estimate' in changes)) return;
        await container
          .read(syncWriterProvider)
          .transaction(setEstimatedPrice, id, numberIn(estimate) ?? null);
      },
      done() {
        close(true);
        showSnack(container, t(saved));
      },
      failed: notChanged,
    },
  );
  return (
    <FormDialog title={t(texts.estimateTitle)} form={form} testIds={{ save: 'case-estimate-save' }}>
      <AmountField
        {...form.field('estimate')}
        label={t(texts.estimatedPrice)}
        helper={t(texts.emptyClearsEstimate)}
        centimes
        plain
        autoFocus
        testId="case-estimate-input"
      />
    </FormDialog>
  );
}
