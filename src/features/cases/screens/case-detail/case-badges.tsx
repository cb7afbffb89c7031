/*
 * Turns the state of a repair into a row of badges. The status is always there; the others each
 * appear on their own condition, so several can stand side by side. Lateness and warranty depend
 * on the clock, and watching the time providers lets those badges change while the page is open.
 */
import { reopeningCount } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { nowProvider, todayProvider } from '#core/time/now.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { CaseStatusBadge } from '../../components/case-status-badge.tsx';
import { LateBadge } from '../../components/late-badge.tsx';
import { SampleBadge } from '../../components/sample-badge.tsx';
import { type CaseDetail, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import { daysLate } from '../../data/lateness.ts';
import { isUnderWarranty } from '../../data/workflow/warranty.ts';
import { createdOffline, urgent } from '../../texts.ts';
import { underWarranty } from './texts.ts';

/** The status of a repair, how late it is, and other marks such as “urgent”. */
export function CaseBadges({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const now = useWatch(nowProvider);
  const today = useWatch(todayProvider);
  const { status, demo, priority, currentCycle } = detail.summary;
  // One covered device is enough for the badge, and only devices of the current cycle are asked.
  const isCovered = devicesOfCurrentCycle(detail).some((device) =>
    isUnderWarranty(device.warrantyUntil, today),
  );
  // Undefined means not late. The check below compares with undefined and not with zero, so a
  // result of 0 days would still show the badge.
  const late = daysLate(detail.summary, now);
  // Cycles count from 1, the first repair. Cycle 3 therefore reads as 2 reopenings, and cycle 1
  // gets no such badge.
  return (
    <>
      <CaseStatusBadge status={status} size="m" />
      {late !== undefined && <LateBadge days={late} testId="case-badge-overdue" />}
      {demo && <SampleBadge testId="case-sample" />}
      {priority === 'urgent' && <StatusBadge tone="refused" label={t(urgent)} testId="case-badge-urgent" />}
      {currentCycle > 1 && (
        <StatusBadge
          tone="inspected"
          label={t(reopeningCount, { count: currentCycle - 1 })}
          testId="case-badge-reopened"
        />
      )}
      {isCovered && <StatusBadge tone="delivered" label={t(underWarranty)} testId="case-badge-warranty" />}
      {detail.createdOffline && (
        <StatusBadge tone="cancelled" label={t(createdOffline)} testId="case-offline-badge" />
      )}
    </>
  );
}
