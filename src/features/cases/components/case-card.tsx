import { dayCountShort } from '#core/l10n/counts/days.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { type CaseSummary, caseDeviceLine, daysSince } from '../data/case-summary.ts';
import { daysLate } from '../data/lateness.ts';
import styles from './case-card.module.css';
import { CaseDevices } from './case-devices.tsx';
import { CaseReference } from './case-reference.tsx';
import { CaseStatusBadge } from './case-status-badge.tsx';
import { LateBadge } from './late-badge.tsx';

interface CaseCardProps {
  repair: CaseSummary;
  now: number;
  /** On the board, where the column says the status, the card names the technician in its place. */
  inColumn?: boolean;
}

/** One repair at a glance: whose it is, what it is, how late, and what is still owed. */
export function CaseCard({ repair, now, inColumn = false }: CaseCardProps) {
  const format = useFormats();
  return (
    <div className={styles.card}>
      <div className={styles.line}>
        <span className={styles.first}>
          <CaseReference repair={repair} />
        </span>
        <Age repair={repair} now={now} />
        {!inColumn && <CaseStatusBadge status={repair.status} />}
      </div>
      <FactLine>
        {joinFacts([repair.customerName, repair.customerPhone && format.phone(repair.customerPhone)])}
      </FactLine>
      <div className={styles.line}>
        <span className={`${styles.first} ${styles.small}`}>
          {inColumn ? (
            <FactLine>{joinFacts([caseDeviceLine(repair), repair.technicianName])}</FactLine>
          ) : (
            <CaseDevices repair={repair} />
          )}
        </span>
        {repair.balance > 0 && (
          <span className={styles.owed}>
            <MoneyText amount={repair.balance} tone="signed" />
          </span>
        )}
      </div>
    </div>
  );
}

/** When the repair was closed. Before that, by how many days it is late, or else for how long it has been here. */
function Age({ repair, now }: { repair: CaseSummary; now: number }) {
  const t = useText();
  const format = useFormats();
  const late = daysLate(repair, now);
  if (late !== undefined) return <LateBadge days={late} short size="s" />;
  return (
    <span className={styles.small}>
      {repair.closedAt === null
        ? t(dayCountShort, { count: daysSince(repair.receivedAt, now) })
        : format.date(repair.closedAt)}
    </span>
  );
}
