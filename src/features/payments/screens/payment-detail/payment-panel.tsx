/*
 * Shows one payment in a modal, with a skeleton while it loads and a retry if that fails.
 * `PaymentPanel` watches the payment by its id and hands the loaded data to `Payment`, which
 * stacks the amount, the reversal, the facts, the allocations, the buttons and the receipt. These
 * parts get the same object, so new data from the provider reaches them together.
 */
import { inOwnDirection, isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { sale } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { otherBranch } from '#documents/texts.ts';
import { PaymentAmount } from '../../components/payment-row.tsx';
import { type PaymentDetail, paymentDetailProvider } from '../../data/payment-detail.ts';
import { unallocatedAmount } from '../../data/reversal.ts';
import { payments, paymentsNotLoaded } from '../../texts.ts';
import { ReceiptPreview } from '../receipt/receipt-preview.tsx';
import { PaymentButtons } from './payment-buttons.tsx';
import { PaymentFacts } from './payment-facts.tsx';
import * as texts from './texts.ts';

/** One payment with its details, its use and its actions. */
export function PaymentPanel({ paymentId }: { paymentId: string }) {
  const t = useText();
  const container = useContainer();
  // The data is tested before the status below, so a payment that is present stays visible
  // whatever the status says. The retry must refresh the provider of the same id as the one
  // watched here.
  const payment = useWatch(paymentDetailProvider(paymentId));
  // Until the number is known, the title falls back to the general word for payments.
  const title = payment.data ? t(texts.paymentNumber, { number: isolate(payment.data.number) }) : t(payments);
  return (
    <ModalScaffold title={title} testIds={{ close: 'payment-detail-close' }}>
      {payment.data ? (
        <Payment payment={payment.data} />
      ) : payment.status === 'loading' ? (
        <Skeleton variant="detail" count={3} padding={0} testId="payment-detail-loading" />
      ) : (
        <LoadErrorView
          detail={t(paymentsNotLoaded)}
          onRetry={() => container.refresh(paymentDetailProvider(paymentId))}
          retryTestId="payment-detail-retry"
          testId="payment-detail-error"
        />
      )}
    </ModalScaffold>
  );
}

function Payment({ payment }: { payment: PaymentDetail }) {
  const t = useText();
  const format = useFormats();
  const { receivedAt, receivedByName } = payment;
  const time = format.dateTime(receivedAt);
  // The sentence "received by" has a slot for the name, so a dash fills it when there is none. The
  // other wording below gets the plain `receivedByName` instead.
  const name = receivedByName ? inOwnDirection(receivedByName) : '—';
  // The label also decides the note below: it is compared by identity with `texts.collected`, so
  // `amountLabel` has to return that very object. Money handed back and write-offs are not
  // described as "received by".
  const label = amountLabel(payment);
  return (
    <Stack gap={4}>
      <Stack gap={1}>
        <Facts>
          <Fact label={t(label)} large testId="payment-detail-amount">
            <PaymentAmount payment={payment} />
          </Fact>
        </Facts>
        <Note>
          {label === texts.collected
            ? t(texts.receivedBy, { time: isolate(time), name })
            : joinFacts([time, receivedByName])}
        </Note>
      </Stack>
      <Reversal payment={payment} />
      <PaymentFacts payment={payment} />
      <Allocations payment={payment} />
      <PaymentButtons payment={payment} />
      <ReceiptPreview payment={payment} />
    </Stack>
  );
}

/**
 * The type is checked before the sign, so a write-off keeps its own label whatever its amount.
 * Otherwise -2000 is "returned", while 2000 and 0 are "collected".
 */
function amountLabel({ type, amount }: PaymentDetail) {
  if (type === 'write_off') return texts.writtenOff;
  return amount < 0 ? texts.returned : texts.collected;
}

/** Says that the payment was reversed, or which payment it reverses. */
function Reversal({ payment: { isReversed, reversal, reversedNumber } }: { payment: PaymentDetail }) {
  const t = useText();
  const format = useFormats();
  // The first line stands alone when `isReversed` is set but `reversal` is missing; the falsy
  // entries are filtered out before joining. With a reversal the banner has three lines: the
  // statement, the number and the date.
  const lines = [
    t(texts.wasReversed),
    reversal && t(texts.reversedBy, { number: isolate(reversal.number) }),
    reversal && t(texts.reversedOn, { date: format.date(reversal.receivedAt) }),
  ];
  return (
    <>
      {(isReversed || reversal) && (
        <Banner
          isFact
          tone="danger"
          message={lines.filter(Boolean).join('\n')}
          testId="payment-detail-reversed"
        />
      )}
      {reversedNumber && (
        <Note size="m" testId="payment-detail-reversal-of">
          {t(texts.reversalOf, { number: isolate(reversedNumber) })}
        </Note>
      )}
    </>
  );
}

/** The repairs and sales that used the payment, and what is left of it. */
function Allocations({ payment }: { payment: PaymentDetail }) {
  const t = useText();
  // For a write-off the remainder counts as 0, so it does not appear as customer credit.
  const unallocated = payment.type === 'write_off' ? 0 : unallocatedAmount(payment);
  // A repair or sale without a visible number still gets its line, labelled as another branch, so
  // that its amount is not lost from the list.
  const { allocations, settledSales } = payment;
  // The section disappears only when nothing used the payment and nothing is left. A payment of
  // 3000 with no allocations and 3000 unallocated still shows its remainder.
  if (allocations.length + settledSales.length === 0 && unallocated === 0) return null;
  return (
    <Section title={t(texts.allocations)}>
      <Totals
        totals={[
          ...allocations.map(({ caseReference, amount }) => ({
            label: caseReference ? isolate(caseReference) : t(otherBranch),
            amount,
          })),
          ...settledSales.map(({ number, amount }) => ({
            label: number ? `${t(sale)} ${isolate(number)}` : joinFacts([t(sale), t(otherBranch)]),
            amount,
          })),
          unallocated !== 0 && {
            label: t(texts.unallocated),
            amount: unallocated,
            testId: 'payment-detail-unallocated',
          },
        ]}
      />
    </Section>
  );
}
