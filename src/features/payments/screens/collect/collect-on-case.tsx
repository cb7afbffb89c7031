import { RowMissing } from '#core/db/row-missing.ts';
import { cases } from '#core/db/tables/cases.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { untilRead } from '#core/providers/until-read.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CashDrawer } from '#features/cash-register/index.ts';
import { printAfter, printCase } from '#features/printing/index.ts';
import { caseBalanceProvider } from '../../data/case-balance.ts';
import type { AgreedBill } from '../../data/collect/agreed-bill.ts';
import type { RecordedPayment } from '../../data/recorded-payment.ts';
import { paymentRecorded, printReceipt } from '../../texts.ts';
import { CollectDialog } from './collect-dialog.tsx';
import { isOtherMoney } from './is-other-money.ts';

/**
 * Takes a payment for a repair, with or without a connection. Resolves to the payment, or to undefined if none was
 * made. Offer it to members with the right `payments.create`.
 *
 *     const payment = await collectOnCase(container, repair.id);
 */
export async function collectOnCase(
  container: Container,
  caseId: string,
  agreed?: AgreedBill,
): Promise<RecordedPayment | undefined> {
  // A price that was saved a moment ago may not be on the screen yet.
  container.refresh(caseBalanceProvider(caseId));
  const repair = await container.load(caseBalanceProvider(caseId));
  if (!repair) {
    showFailure(container, new RowMissing(cases, caseId));
    return undefined;
  }
  if (!(await isOtherMoney(container, repair.customerId))) return undefined;
  const opened = (await container.load(caseBalanceProvider(caseId))) ?? repair;
  await untilRead(container, CashDrawer.reads());
  const payment = await showModal<RecordedPayment>(
    container,
    <CollectDialog opened={opened} agreed={agreed} />,
  );
  if (payment) {
    const t = container.read(screenTextProvider);
    showSnack(container, t(paymentRecorded, { number: payment.number }), {
      action: {
        label: t(printReceipt),
        onPress: () => printCase(container, caseId, { type: 'payment_receipt', paymentId: payment.id }),
        testId: 'case-payments-print',
      },
      testId: 'case-payments-recorded',
    });
    void printAfter(container, 'payment', caseId, payment.id);
  }
  return payment;
}
