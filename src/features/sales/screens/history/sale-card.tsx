/*
 * Lays out a sale summary as a list card, with its number and tier letter as the title and the
 * amount above its standing at the end. Those four marks come from `sale-marks.tsx`, which the
 * table columns use too, so a voided sale has its total struck out in both.
 */
import { mdiReceiptTextOutline } from '@mdi/js';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import type { SaleSummary } from '../../data/history/sale-summary.ts';
import { walkIn } from '../../texts.ts';
import { SaleAmount, SaleNumber, SaleStanding, TierLetter } from './sale-marks.tsx';

/** One sale in the list on a phone. The day is in the heading above. */
export function SaleCard({ sale }: { sale: SaleSummary }) {
  const t = useText();
  const format = useFormats();
  // A sale whose `customerName` is null is listed under the walk-in text, between the time and the
  // seller.
  return (
    <ListCard
      start={<Icon path={mdiReceiptTextOutline} />}
      title={
        <Row>
          <SaleNumber sale={sale} />
          <TierLetter sale={sale} />
        </Row>
      }
      details={joinFacts([format.time(sale.soldAt), sale.customerName ?? t(walkIn), sale.soldByName])}
      end={
        <Stack gap={1} align="end">
          <SaleAmount sale={sale} amount={sale.total} />
          <SaleStanding sale={sale} align="end" />
        </Stack>
      }
      testId={`sale-${sale.id}`}
    />
  );
}
