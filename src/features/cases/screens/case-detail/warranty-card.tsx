/*
 * Lists the warranties of a repair, each with its end date and a badge that tells whether it still
 * runs. `caseWarranties` derives them from the detail, and `isUnderWarranty` compares each end
 * with today.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { todayProvider } from '#core/time/now.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { caseWarranties } from '../../data/detail/warranties.ts';
import { isUnderWarranty } from '../../data/workflow/warranty.ts';
import { underWarranty, warrantyEnd, warrantyExpired, warrantyUntil } from './texts.ts';

/** How long the shop's warranty for a repair lasts, once it has begun. */
export function WarrantyCard({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const format = useFormats();
  // The day is watched, so a page left open overnight can change its badges.
  const today = useWatch(todayProvider);
  const warranties = caseWarranties(detail);
  // This comes after the hooks, so their order stays the same when a warranty begins.
  if (warranties.length === 0) return null;
  // A warranty with a device shows the name as label and the date below it. One without a device
  // has the date as its label and uses the fixed key `case`, so the list can hold just one of
  // those. `bdi` keeps a name in another script from disturbing the text around it.
  return (
    <Section title={t(warrantyEnd)} testId="case-warranty">
      {warranties.map(({ until, device }) => (
        <SectionRow
          key={device?.itemIndex ?? 'case'}
          label={device ? <bdi>{device.name}</bdi> : t(warrantyUntil, { date: format.day(until) })}
          detail={device && t(warrantyUntil, { date: format.day(until) })}
          end={
            isUnderWarranty(until, today) ? (
              <StatusBadge tone="delivered" label={t(underWarranty)} size="s" />
            ) : (
              <StatusBadge tone="cancelled" label={t(warrantyExpired)} size="s" />
            )
          }
          testId={`case-warranty-${device?.itemIndex ?? 'case'}`}
        />
      ))}
    </Section>
  );
}
