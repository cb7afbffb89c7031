import { mdiClockOutline } from '@mdi/js';
import { dayCountShort, overdueDays } from '#core/l10n/counts/days.ts';
import { useText } from '#core/l10n/language.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';

interface LateBadgeProps {
  days: number;
  /** Shows the clock and the count alone, beside other badges. */
  short?: boolean;
  size?: 's' | 'm';
  testId?: string;
}

/** For how long a repair is overdue. */
export function LateBadge({ days, short = false, size = 'm', testId }: LateBadgeProps) {
  const t = useText();
  const words = t(overdueDays, { count: days });
  return (
    <StatusBadge
      tone="cancelled"
      icon={mdiClockOutline}
      label={short ? t(dayCountShort, { count: days }) : words}
      spoken={words}
      size={size}
      testId={testId}
    />
  );
}
