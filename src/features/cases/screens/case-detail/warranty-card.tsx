import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { dayOf } from '#core/time/day.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { Card } from '#core/ui/layout/card.tsx';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { caseWarranties, isUnderWarranty } from '../../data/detail/warranties.ts';
import { underWarranty, warrantyEnd, warrantyExpired, warrantyUntil } from './texts.ts';
import styles from './warranty-card.module.css';

/** How long the shop answers for a repair, once it does. */
export function WarrantyCard({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const format = useFormats();
  const now = useContainer().read(clockProvider)();
  const today = dayOf(now, useWatch(shopZoneProvider));
  const warranties = caseWarranties(detail);
  if (warranties.length === 0) return null;
  return (
    <Card title={t(warrantyEnd)} testId="case-warranty">
      {warranties.map(({ until, device }) => (
        <p
          key={device?.itemIndex ?? 'case'}
          className={styles.warranty}
          data-testid={`case-warranty-${device?.itemIndex ?? 'case'}`}
        >
          <span>
            {device && <bdi>{device.name}</bdi>}
            {device && ' · '}
            {t(warrantyUntil, { date: format.day(until) })}
          </span>
          {isUnderWarranty(until, today) ? (
            <StatusBadge tone="delivered" label={t(underWarranty)} size="s" />
          ) : (
            <StatusBadge tone="cancelled" label={t(warrantyExpired)} size="s" />
          )}
        </p>
      ))}
    </Card>
  );
}
