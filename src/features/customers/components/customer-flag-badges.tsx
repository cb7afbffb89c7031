import { loyalCustomerBadge } from '#core/l10n/counts/customers.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { Intent } from '#core/ui/actions/intent-button.tsx';
import { vip } from '../texts.ts';
import styles from './customer-flag-badges.module.css';

const paysLateLabel = text('Paie en retard', 'Pays late', 'يتأخر في الدفع');
const blacklisted = text('Liste noire', 'Blacklisted', 'القائمة السوداء');

interface CustomerFlagBadgesProps {
  customer: { readonly isVip: boolean; readonly isBlacklisted: boolean; readonly paysLate: boolean };
  /** The number of repairs, if it should be shown that the customer is a loyal one. */
  loyalCount?: number | undefined;
  compact?: boolean;
  testId?: string;
}

/** Badges for what the staff should know at a glance, such as the blacklist. Empty if there is nothing to know. */
export function CustomerFlagBadges({
  customer: { isVip, isBlacklisted, paysLate },
  loyalCount,
  compact = false,
  testId,
}: CustomerFlagBadgesProps) {
  const t = useText();
  const badges: [intent: Intent, label: string | false][] = [
    ['positive', loyalCount !== undefined && t(loyalCustomerBadge, { count: loyalCount })],
    ['communicate', isVip && t(vip)],
    ['warning', paysLate && t(paysLateLabel)],
    ['danger', isBlacklisted && t(blacklisted)],
  ];
  const shown = badges.filter(([, label]) => label);
  if (shown.length === 0) return null;
  return (
    <span className={compact ? `${styles.badges} ${styles.compact}` : styles.badges} data-testid={testId}>
      {shown.map(([intent, label]) => (
        <span
          key={intent}
          className={styles.badge}
          style={{ background: `var(--${intent}-subtle)`, color: `var(--${intent}-on-subtle)` }}
        >
          {label}
        </span>
      ))}
    </span>
  );
}
