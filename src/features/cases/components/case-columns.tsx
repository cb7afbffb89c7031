/*
 * Defines the table columns for repairs and puts them together into one set for active and one for
 * closed repairs. A column pairs a value that renders the cell with, for all but devices, a sort
 * that gives a plain key, so the order does not depend on the markup. Both sets use the same
 * column objects, so a change to reference, customer, devices or balance shows in both tables.
 */
import { mdiClockOutline } from '@mdi/js';
import { caseStatuses } from '#core/codes/cases.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { nowProvider } from '#core/time/now.ts';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Icon } from '#core/ui/icon.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { type CaseSummary, caseDisplayReference } from '../data/case-summary.ts';
import { daysLate } from '../data/lateness.ts';
import { columnTitles } from '../texts.ts';
import styles from './case-columns.module.css';
import { CaseDevices } from './case-devices.tsx';
import { CaseReference } from './case-reference.tsx';
import { CaseStatusBadge } from './case-status-badge.tsx';

const reference: Column<CaseSummary> = {
  key: 'ref',
  title: columnTitles.reference,
  value: (repair) => <CaseReference repair={repair} />,
  sort: caseDisplayReference,
  share: 3,
  minWidth: 152,
};

const customer: Column<CaseSummary> = {
  key: 'customer',
  title: columnTitles.customer,
  value: (repair) => <Customer repair={repair} />,
  // Lower case keeps names that differ only in capitals together.
  sort: (repair) => repair.customerName.toLowerCase(),
  share: 5,
  minWidth: 104,
};

const devices: Column<CaseSummary> = {
  key: 'devices',
  title: columnTitles.devices,
  value: (repair) => <CaseDevices repair={repair} lines={2} />,
  share: 4,
  minWidth: 80,
};

const status: Column<CaseSummary> = {
  key: 'status',
  title: columnTitles.status,
  value: (repair) => <CaseStatusBadge status={repair.status} />,
  // Sorts by the place of the status in caseStatuses.all, not by its label, so the order is the
  // same in each language.
  sort: (repair) => caseStatuses.all.indexOf(repair.status),
  share: 3,
  minWidth: 146,
};

const technician: Column<CaseSummary> = {
  key: 'technician',
  title: columnTitles.technician,
  value: (repair) => repair.technicianName && <UserText>{repair.technicianName}</UserText>,
  // Gives undefined for a repair without a technician.
  sort: (repair) => repair.technicianName?.toLowerCase(),
  share: 2,
  minWidth: 124,
  desktopOnly: true,
};

const promised: Column<CaseSummary> = {
  key: 'promised',
  title: columnTitles.promised,
  value: (repair) => repair.promisedAt !== null && <PromisedDate repair={repair} />,
  // Turns null into undefined, so a missing date has the same form of key as a missing technician.
  sort: (repair) => repair.promisedAt ?? undefined,
  share: 2,
  minWidth: 114,
};

const closed: Column<CaseSummary> = {
  key: 'closed',
  title: columnTitles.closed,
  value: (repair) => repair.closedAt !== null && <Formatted as="date" value={repair.closedAt} />,
  sort: (repair) => repair.closedAt ?? undefined,
  share: 2,
  minWidth: 110,
};

const balance: Column<CaseSummary> = {
  key: 'balance',
  title: columnTitles.balance,
  value: (repair) => <MoneyText amount={repair.balance} tone="signed" />,
  sort: (repair) => repair.balance,
  align: 'end',
  share: 2,
  minWidth: 92,
};

export const activeCaseColumns = [reference, customer, devices, status, technician, promised, balance];

/** Repairs that are over: how they ended, and when. */
export const closedCaseColumns = [
  reference,
  customer,
  devices,
  { ...status, title: columnTitles.outcome },
  closed,
  balance,
];

function Customer({ repair }: { repair: CaseSummary }) {
  const format = useFormats();
  return (
    <span className={styles.customer}>
      <UserText>{repair.customerName}</UserText>
      {repair.customerPhone && <span className={styles.phone}>{format.phone(repair.customerPhone)}</span>}
    </span>
  );
}

function PromisedDate({ repair }: { repair: CaseSummary }) {
  // Watching the time lets the cell turn late while the table stays open.
  const now = useWatch(nowProvider);
  // The column renders this only when promisedAt is set, so the fallback to now just satisfies the
  // type.
  const date = <Formatted as="date" value={repair.promisedAt ?? now} />;
  // Compares with undefined and not for a falsy value, so a result of 0 days would still be marked
  // as late.
  if (daysLate(repair, now) === undefined) return date;
  return (
    <span className={styles.late}>
      <Icon path={mdiClockOutline} size={16} />
      {date}
    </span>
  );
}
