/*
 * Puts a customer's name and compact flag badges on one line; no loyalCount is passed, so the
 * badge for loyal customers does not appear here.
 */
import { UserText } from '#core/ui/list/user-text.tsx';
import type { CustomerSummary } from '../data/customer-list.ts';
import { CustomerFlagBadges } from './customer-flag-badges.tsx';
import styles from './customer-name.module.css';

export function CustomerName({ customer }: { customer: CustomerSummary }) {
  return (
    <span className={styles.line} data-testid={`customer-${customer.id}`}>
      <span className={styles.name}>
        <UserText>{customer.name}</UserText>
      </span>
      <CustomerFlagBadges customer={customer} compact />
    </span>
  );
}
