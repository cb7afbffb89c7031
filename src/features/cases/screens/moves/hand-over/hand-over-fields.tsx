/*
 * The form with which devices are returned, whether repaired or not. Its values feed the amounts
 * due, which decide both what the payment section shows and whether the form may be saved. Saving
 * seals the signature, compares the amount due with the debt agreed to, and only then writes the
 * hand-over in one transaction. After that the receipt is printed and the parent is told the final
 * status.
 */
import { useState } from 'react';
import type { CaseStatus } from '#core/codes/cases.ts';
import { isGivenUp } from '#core/codes/cases.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { todayProvider } from '#core/time/now.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { type Signature, signaturePng } from '#core/ui/signature/signature.ts';
import { SignatureField } from '#core/ui/signature/signature-field.tsx';
import { LeavingParts } from '#features/parts/index.ts';
import { printAfter } from '#features/printing/index.ts';
import type { BilledCase } from '../../../data/bill/case-content.ts';
import { caseDisplayReference } from '../../../data/case-summary.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import { handOverCase } from '../../../data/workflow/hand-over.ts';
import { refuseImpossible } from '../../../data/workflow/move-case-status.ts';
import {
  idCheckRequiredSetting,
  signatureRequiredSetting,
} from '../../../data/workflow/workflow-settings.ts';
import { tellingNews } from '../telling-news.ts';
import { notSaved } from '../texts.ts';
import { HandOverChecks } from './hand-over-checks.tsx';
import { amountsDue, beginHandOver, checkHandOver, feesOf, type HandOverForm } from './hand-over-form.ts';
import { IdCheckFields } from './id-check-fields.tsx';
import { PaymentFields } from './payment-fields.tsx';
import { ReturnedDevices } from './returned-devices.tsx';
import * as texts from './texts.ts';

interface HandOverFieldsProps {
  /** `detail` and `billed` are live: a payment made meanwhile shows at once. */
  detail: CaseDetail;
  billed: BilledCase;
  onDone: (end: CaseStatus) => void;
}

export function HandOverFields({ detail, billed, onDone }: HandOverFieldsProps) {
  const t = useText();
  const container = useContainer();
  const isIdRequired = useWatch(idCheckRequiredSetting);
  const isSignatureRequired = useWatch(signatureRequiredSetting);
  const { summary } = detail;
  // Fixed when the form opens. The detail is live, and saving moves the repair away from
  // `quote_refused`: without the state, the title, the button and the checks would switch to those
  // of a repaired device while the dialog is still open.
  const [isUnrepaired] = useState(summary.status === 'quote_refused');
  const devices = devicesOfCurrentCycle(detail);
  const deviceIds = devices.map(({ id }) => id);

  // The key holds the cycle as well as the repair, so a repair that comes back for another cycle
  // has a key of its own.
  const form = useForm(beginHandOver(devices, isUnrepaired), {
    of: `hand-over ${summary.id} ${summary.currentCycle}`,
    check(values) {
      // Calculated anew from the typed fees at each check. If a stored fee of 800 is changed to
      // 500, the bill is worked out with 500; if it is left alone, `feesOf` omits it and the
      // device's own fee counts.
      const { remaining } = amountsDue(billed, feesOf(values));
      return checkHandOver(values, { deviceIds, remaining, isIdRequired, isSignatureRequired });
    },
    async save(values, { id }) {
      // Compares the live status with the end fixed at opening, as a colleague may have moved the
      // repair meanwhile. It stands before the signature is sealed, so that a refusal here leaves
      // no file behind.
      refuseImpossible(summary.status, isUnrepaired ? 'returned_unrepaired' : 'delivered');
      const { idType, lastFour, checks, signature } = values;
      // The same map goes into the write and into the amount due, so the debt is judged by the
      // fees that are saved.
      const fees = feesOf(values);
      const handOver = {
        caseId: summary.id,
        idCheck: idType && { type: idType, lastFour },
        signature: await sealSignature(container, id, signature),
        diagnosisFees: fees,
        checks: new Map(Object.entries(checks)),
        today: container.read(todayProvider),
      };
      // Taken together with `remaining` from the same bill. The two have to belong together, since
      // the difference from the balance seen later is added to that remainder.
      const { balance } = billed.content.repair;
      const { remaining } = amountsDue(billed, fees);
      const write = () =>
        decidedOn(container, { balance }, async (seen) => {
          // Brings the remainder up to the balance seen now. With 2000 remaining and a balance
          // that went from 5000 to 6000, 3000 is due: if only 2000 was agreed, nothing is written.
          // With the balance still at 5000, 2000 is due and the hand-over goes through as a debt.
          const due = remaining + seen.balance - balance;
          // More than somebody has agreed to leave as a debt: the form shows it by now, and asks for that.
          if (due > Math.max(0, values.agreedDebt)) return false;
          // `leavesDebt` follows the amount just worked out, not the one on the form. If a payment
          // has meanwhile brought it to 0 or below, no debt is left, even if one had been agreed.
          const given = { ...handOver, leavesDebt: due > 0, seen };
          return container.read(syncWriterProvider).transaction(handOverCase, given);
        });
      // Gets the write as a function, not as a promise already running, so `tellingNews` decides
      // when it starts.
      return tellingNews(container, summary.id, write);
    },
    done(end) {
      // Not awaited: a slow printer must not hold up the closing screen.
      void printAfter(container, 'handover', summary.id);
      onDone(end);
    },
    failed: notSaved,
  });
  // Follows the value fixed at opening, as do the label of the save button and the choice to show
  // the checks.
  const title = isUnrepaired ? texts.giveBackTitle : texts.handOverTitle;
  return (
    <FormDialog
      title={t(title, { reference: isolate(caseDisplayReference(summary)) })}
      form={form}
      saveLabel={t(isUnrepaired ? texts.giveBack : texts.handOver)}
      testIds={{ save: 'handover-confirm' }}
    >
      <ReturnedDevices detail={detail} form={form} />
      <LeavingParts
        caseId={summary.id}
        devices={devices.map(({ id, decision }) => ({ id, isRepaired: !isGivenUp(decision) }))}
      />
      {!isUnrepaired && <HandOverChecks devices={devices} form={form} />}
      <PaymentFields repair={summary} amounts={amountsDue(billed, feesOf(form.values))} form={form} />
      <IdCheckFields form={form} isRequired={isIdRequired} />
      <SignatureField
        {...form.field('signature')}
        label={t(texts.signature)}
        padLabel={t(texts.signatureArea)}
        clearLabel={t(texts.clearSignature)}
        required={isSignatureRequired}
        testId="handover-signature"
      />
    </FormDialog>
  );
}

/** Stores the signature as a file. The hand-over attaches it to the repair when that is saved. */
async function sealSignature(container: Container, id: string, signature: Signature) {
  // An empty signature is allowed here, since `checkHandOver` has already refused it if the shop
  // requires one. No file is then made, and the hand-over is saved without a signature.
  if (signature.length === 0) return undefined;
  const picture = { bytes: await signaturePng(signature), mime: 'image/png' };
  // The id comes from the form's save and names both the sealed file and the signature in the
  // hand-over, which ties the two together.
  return { id, file: await container.read(attachmentStoreProvider).seal(id, picture, 'untouched') };
}

/**
 * Derived from `useForm`, so the parts of the dialog that take the form follow its type without a
 * second declaration.
 */
export type HandOverFormFields = ReturnType<typeof useForm<HandOverForm>>;
