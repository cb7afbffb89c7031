/*
 * Describes the columns of the payments table: what a cell shows and which plain value it sorts
 * by. The two are kept apart, so a cell can hold an icon, a badge or a formatted date while
 * sorting works on the raw data. `Method` and `Type` are components because they call `useText`,
 * which the plain `value` functions should not do.
 */
import { type PaymentType, paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { paymentMethodIcons } from '../../components/payment-icons.ts';
import { PaymentMarks } from '../../components/payment-marks.tsx';
import { PaymentAmount } from '../../components/payment-row.tsx';
import type { PaymentListItem } from '../../data/list-payments.ts';
import { amount, columnTitles, method, type } from '../../texts.ts';

/**
 * The `Record` type demands a tone for each payment type, so a new type does not compile until it
 * gets one here.
 */
const tones: Readonly<Record<PaymentType, StatusTone>> = {
  deposit: 'accepted',
  partial: 'inProgress',
  final: 'completed',
  refund: 'cancelled',
  write_off: 'refused',
  reversal: 'returned',
};

export const paymentColumns: readonly Column<PaymentListItem>[] = [
  {
    key: 'date',
    title: columnTitles.time,
    value: ({ receivedAt }) => <Formatted as="dateTime" value={receivedAt} />,
    sort: (payment) => payment.receivedAt,
    width: 152,
  },
  {
    key: 'number',
    title: columnTitles.number,
    value: (payment) => <PaymentMarks payment={payment} />,
    sort: (payment) => payment.number,
    minWidth: 136,
    desktopOnly: true,
  },
  {
    key: 'case',
    title: columnTitles.repair,
    // The repair's reference wins over the sale's number, and the sort below follows the same
    // order. `dir="ltr"` keeps the parts of a reference in order on an Arabic page.
    value: ({ caseReference, saleNumber }) => {
      const reference = caseReference ?? saleNumber;
      return reference && <bdi dir="ltr">{reference}</bdi>;
    },
    // Turns null into `undefined` for a payment with neither reference.
    sort: (payment) => payment.caseReference ?? payment.saleNumber ?? undefined,
    minWidth: 120,
  },
  {
    key: 'customer',
    title: columnTitles.customer,
    value: (payment) => payment.customerName && <UserText>{payment.customerName}</UserText>,
    // Lower case puts "amal" and "Amal" together; a missing name gives `undefined`.
    sort: (payment) => payment.customerName?.toLowerCase(),
    share: 2,
  },
  {
    key: 'method',
    title: method,
    value: (payment) => payment.method && <Method payment={payment} />,
    // Sorts by the position in the list of codes, not by the translated label, so the order is the
    // same in each language. The test is on the method, because position 0 is a valid result.
    sort: (payment) => (payment.method ? paymentMethods.all.indexOf(payment.method) : undefined),
    minWidth: 160,
  },
  {
    key: 'type',
    title: type,
    value: (payment) => <Type payment={payment} />,
    sort: (payment) => paymentTypes.all.indexOf(payment.type),
    minWidth: 120,
    desktopOnly: true,
  },
  {
    key: 'amount',
    title: amount,
    value: (payment) => <PaymentAmount payment={payment} />,
    // The amount keeps its sign, so -500 ranks below 200.
    sort: (payment) => payment.amount,
    minWidth: 120,
    align: 'end',
  },
  {
    key: 'received-by',
    title: columnTitles.receivedBy,
    value: (payment) => payment.receivedByName && <UserText>{payment.receivedByName}</UserText>,
    sort: (payment) => payment.receivedByName?.toLowerCase(),
    minWidth: 112,
    desktopOnly: true,
  },
];

/**
 * The column already skips payments without a method; the check here also narrows the type for the
 * two lookups.
 */
function Method({ payment: { method: code } }: { payment: PaymentListItem }) {
  const t = useText();
  if (!code) return null;
  return (
    <Row>
      <Icon path={paymentMethodIcons[code]} size={18} />
      {t(paymentMethods.labels[code])}
    </Row>
  );
}

function Type({ payment: { type: code } }: { payment: PaymentListItem }) {
  const t = useText();
  return <StatusBadge tone={tones[code]} label={t(paymentTypes.labels[code])} size="s" />;
}
