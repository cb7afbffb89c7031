/*
 * Defines how each column of the quote list shows a quote and by what value it sorts. `value`
 * gives what is displayed and `sort` a plain value to compare, so the order does not depend on the
 * formatted text. Columns without `sort` offer no such value. Cells that need translated text are
 * small components, because hooks cannot be called in the plain `value` functions.
 */
import { quoteStatuses } from '#core/codes/sales.ts';
import { useText } from '#core/l10n/language.ts';
import * as words from '#core/l10n/words.ts';
import type { Day } from '#core/time/day.ts';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { menuColumn } from '#core/ui/list/menu-column.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { QuoteNumber } from '../../components/quote-number.tsx';
import { QuoteStatusBadge } from '../../components/quote-status-badge.tsx';
import { ValidUntil } from '../../components/valid-until.tsx';
import { shownQuoteStatus } from '../../data/expiry.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { quotedDevices } from '../../data/read/quoted-devices.ts';
import { noCustomer, validUntil, walkIn } from '../../texts.ts';
import * as texts from './texts.ts';

/** The columns of the list. `today` is needed to sort by the status that quotes have today. */
export const quoteColumns = (today: Day): readonly Column<QuoteSummary>[] => [
  {
    key: 'number',
    title: texts.number,
    value: (quote) => <QuoteNumber quote={quote} />,
    sort: (quote) => quote.number,
    width: 150,
  },
  {
    key: 'date',
    title: words.date,
    value: ({ issuedAt }) => <Formatted as="date" value={issuedAt} />,
    sort: (quote) => quote.issuedAt,
    width: 110,
  },
  {
    key: 'customer',
    title: words.customer,
    value: (quote) => <Customer quote={quote} />,
    // Lower case keeps capitals from splitting the order, so “adam” and “Adam” sort together. A
    // quote without a customer name gives undefined.
    sort: (quote) => quote.customerName?.toLowerCase(),
    share: 2,
    minWidth: 140,
  },
  {
    key: 'devices',
    title: words.devices,
    value: (quote) => <Devices quote={quote} />,
    share: 2,
    minWidth: 140,
  },
  {
    key: 'total',
    title: texts.total,
    value: ({ total, currency }) => <MoneyText amount={total} currency={currency} />,
    sort: (quote) => quote.total,
    align: 'end',
    width: 130,
  },
  {
    key: 'status',
    title: words.status,
    value: (quote) => <QuoteStatusBadge quote={quote} />,
    // Sorts by position in the list of statuses, not by the alphabet: the third status gives 2.
    // The status is the one shown for `today`, so the columns have to be built again when the day
    // changes.
    sort: (quote) => quoteStatuses.all.indexOf(shownQuoteStatus(quote, today)),
    width: 130,
  },
  {
    key: 'valid-until',
    title: validUntil,
    value: (quote) => <ValidUntil quote={quote} />,
    sort: (quote) => quote.validUntil,
    width: 140,
  },
  {
    key: 'created-by',
    title: texts.createdBy,
    // A missing name leaves the cell empty.
    value: ({ createdByName }) => createdByName && <UserText>{createdByName}</UserText>,
    minWidth: 120,
    desktopOnly: true,
  },
  menuColumn,
];

/**
 * An empty name is treated like a missing one. The id then chooses the text, as on the card.
 */
function Customer({ quote: { customerName, customerId } }: { quote: QuoteSummary }) {
  const t = useText();
  return customerName ? <UserText>{customerName}</UserText> : t(customerId ? noCustomer : walkIn);
}

/**
 * The description is put together in the viewer's language, hence the `t` passed along.
 */
function Devices({ quote }: { quote: QuoteSummary }) {
  const t = useText();
  return <UserText>{quotedDevices(quote, t)}</UserText>;
}
