/*
 * Takes the diagnoses of a case's devices in one dialog and adds up the proposed prices while they
 * are typed. The case is watched, and its devices give the starting values, the base against which
 * changes are found, and the stored state that goes along with a save. Checking and saving pick
 * their diagnoses separately, through diagnosesToCheck and begunDiagnoses. Form lines and devices
 * are paired by index, so both lists have to keep the same length and order.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { caseStatuses } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Totals } from '#core/ui/figures/totals.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { billedCaseProvider } from '../../data/bill/case-content.ts';
import { caseDisplayReference } from '../../data/case-summary.ts';
import { type CaseDetail, caseDetailProvider } from '../../data/detail/case-detail.ts';
import { laborPriceLinesProvider } from '../../data/labor-prices.ts';
import { saveDiagnosis, storedDiagnosis } from '../../data/workflow/save-diagnosis.ts';
import { tellingNews } from '../moves/telling-news.ts';
import { moveFailed, saved, statusReached } from '../moves/texts.ts';
import { customerPays } from './customer-pays.ts';
import {
  begunDiagnoses,
  checkDiagnosis,
  type DeviceDiagnosis,
  devicesToDiagnose,
  diagnosesToCheck,
  diagnosisEntry,
  diagnosisOf,
} from './device-diagnosis.ts';
import { DeviceDiagnosisFields } from './device-diagnosis-fields.tsx';
import { suggestLaborPrices } from './labor-suggestions.ts';
import * as texts from './texts.ts';

/** A form for the diagnosis of each device, with the price of its repair. */
export function DiagnosisForm({ opened }: { opened: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  // Decides about prices in every place at once: whether they are checked, saved, suggested and
  // totalled. A new price field has to follow it too.
  const maySetPrice = useWatch(currentPermissionsProvider).has('cases.set_price');
  const prices = useWatch(laborPriceLinesProvider).data ?? [];
  // Falls back to the case as it was opened while the watched one has no data, so the form never
  // renders without devices to read.
  const detail = useWatch(caseDetailProvider(opened.summary.id)).data ?? opened;
  const reference = caseDisplayReference(detail.summary);
  const devices = devicesToDiagnose(detail, opened);
  // The first device without a diagnosis takes the focus. If each has one already, this is
  // undefined and no device asks for it.
  const next = devices.find(({ diagnosis }) => !diagnosis);
  // The key contains the cycle as well as the case, so a repair that comes back for another cycle
  // does not share the key of the former one.
  const form = useForm(
    { diagnoses: devices.map(diagnosisOf) },
    {
      of: `diagnosis ${detail.summary.id} ${detail.summary.currentCycle}`,
      // Returns one entry for each diagnosis, with an empty object for those that can wait, so
      // that problems stay at the index of their device. If only the second of three was changed,
      // the result is [{}, its problems, {}].
      check({ diagnoses }) {
        const checked = diagnosesToCheck(diagnoses, devices);
        return {
          diagnoses: diagnoses.map((one) => (checked.includes(one) ? checkDiagnosis(one, maySetPrice) : {})),
        };
      },
      // The entries can be more than what was checked: an unchanged device that already has a
      // diagnosis is sent along with a changed one. The state before covers every device in the
      // form, including those without an entry.
      save({ diagnoses }) {
        const found = {
          caseId: detail.summary.id,
          entries: begunDiagnoses(diagnoses, devices).map(diagnosisEntry),
          before: devices.map(storedDiagnosis),
          canSetPrice: maySetPrice,
        };
        // Only wrapped here, not started: tellingNews receives the write as a function.
        const write = () => container.read(syncWriterProvider).transaction(saveDiagnosis, found);
        return tellingNews(container, found.caseId, write);
      },
      // Without a reached status there is nothing to name, and the message just says that the
      // diagnosis was saved.
      done(reached) {
        close(true);
        const status = reached && t(caseStatuses.labels[reached]);
        showSnack(container, status ? t(statusReached, { reference, status }) : t(saved));
      },
      failed: moveFailed,
    },
  );
  const { diagnoses } = form.values;
  const total = totalOf(diagnoses);
  // Until the bill has loaded, the amount due is undefined and its line is left out. It is also
  // left out if it equals the quote total, as the same figure would appear twice.
  const billed = useWatch(billedCaseProvider(detail.summary.id)).data;
  const due = billed && customerPays(billed, diagnoses);
  return (
    <FormDialog
      title={t(texts.title, { reference: isolate(reference) })}
      form={form}
      testIds={{ save: 'diag-save' }}
    >
      {form.lines('diagnoses').map((diagnosis, index) => (
        <DeviceDiagnosisFields
          key={diagnosis.key}
          device={devices[index]!}
          form={diagnosis}
          maySetPrice={maySetPrice}
          autoFocus={devices[index] === next}
          suggestions={
            maySetPrice && !devices[index]!.laborFree ? suggestLaborPrices(devices[index]!, prices) : []
          }
        />
      ))}
      {maySetPrice && (
        <Totals
          totals={[
            {
              label: t(texts.quoteTotal),
              amount: total,
              sum: true,
              testId: 'diag-total',
            },
            due !== undefined &&
              due !== total && { label: t(texts.withAllBesides), amount: due, testId: 'diag-customer-pays' },
          ]}
        />
      )}
    </FormDialog>
  );
}

/**
 * A price without a number in it counts as 0. Prices of 5000 and 3000 and an empty one make 8000;
 * if the device at 3000 is not repairable, 5000.
 */
function totalOf(diagnoses: readonly DeviceDiagnosis[]): number {
  // A device that is given up can still hold a typed price, which must not reach the quote.
  const repairable = diagnoses.filter(({ notRepairable }) => !notRepairable);
  return sumOf(repairable, ({ proposedPrice }) => numberIn(proposedPrice) ?? 0);
}
