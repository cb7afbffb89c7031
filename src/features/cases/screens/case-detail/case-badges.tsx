import type { ReactNode } from 'react';
import { overdueDays } from '#core/l10n/counts/days.ts';
import { reopeningCount } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/index.ts';
import { nowProvider, todayProvider } from '#core/time/now.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';
import { daysSince, isCaseOverdue } from '../../data/case-summary.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import { isUnderWarranty } from '../../data/detail/warranties.ts';
import { SampleBadge } from '../../parts/sample-badge.tsx';
import { createdOffline } from '../../texts.ts';
import { underWarranty, urgent } from './texts.ts';

/** What sets a repair apart, beside its status; nothing for an ordinary one. */
export function useCaseBadges(detail: CaseDetail): ReactNode {
  const t = useText();
  const now = useWatch(nowProvider);
  const today = useWatch(todayProvider);
  const { demo, priority, currentCycle, promisedAt } = detail.summary;
  const isCovered = devicesOfCurrentCycle(detail).some((device) =>
    isUnderWarranty(device.warrantyUntil, today),
  );
  const daysLate = promisedAt !== null && isCaseOverdue(detail.summary, now) && daysSince(promisedAt, now);
  const badges = [
    demo && <SampleBadge key="sample" testId="case-sample" />,
    priority === 'urgent' && badge('case-badge-urgent', 'refused', t(urgent)),
    currentCycle > 1 &&
      badge('case-badge-reopened', 'inspected', t(reopeningCount, { count: currentCycle - 1 })),
    isCovered && badge('case-badge-warranty', 'delivered', t(underWarranty)),
    daysLate !== false && badge('case-badge-overdue', 'waitingParts', t(overdueDays, { count: daysLate })),
    detail.createdOffline && badge('case-offline-badge', 'cancelled', t(createdOffline)),
  ];
  return badges.some(Boolean) ? badges : undefined;
}

function badge(testId: string, tone: StatusTone, label: string): ReactNode {
  return <StatusBadge key={testId} tone={tone} label={label} testId={testId} />;
}
