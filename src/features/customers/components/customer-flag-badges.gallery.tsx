/*
 * Shows a customer with all three flags and 12 repairs, in both sizes, so that every badge can be
 * seen.
 */
import { Sample } from '#core/ui/gallery/sample.tsx';
import { CustomerFlagBadges } from './customer-flag-badges.tsx';

const customer = { isVip: true, isBlacklisted: true, paysLate: true };

export function FlagBadges() {
  return (
    <Sample name="every flag; compact">
      <CustomerFlagBadges customer={customer} loyalCount={12} />
      <CustomerFlagBadges customer={customer} loyalCount={12} compact />
    </Sample>
  );
}
