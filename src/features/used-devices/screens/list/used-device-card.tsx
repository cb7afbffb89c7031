/*
 * Draws one used device as a card: an icon, a title, a line of facts, and the price above the
 * status badge. It only reads the device it is given and holds no state; the list screen supplies
 * the device and handles opening it.
 */
import { mdiCellphone } from '@mdi/js';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { sellerSummary } from '../../components/seller-summary.ts';
import { syncIcon } from '../../components/sync-icon.ts';
import { UsedDeviceStatusBadge } from '../../components/used-device-status-badge.tsx';
import { formatImei, type UsedDevice, usedDeviceLabel } from '../../data/stock/used-device.ts';

/** One used device in the list on a phone. */
export function UsedDeviceCard({ device }: { device: UsedDevice }) {
  const t = useText();
  const { id, reference, serialImei, askingPrice, status } = device;
  // A device without a sync mark gets the phone icon, and one without a label takes its reference
  // as title. Reference and IMEI are isolated so that Arabic text around them does not reorder
  // their characters. A null asking price shows no amount, while a price of 0 is still drawn.
  return (
    <ListCard
      start={<Icon path={syncIcon(device) ?? mdiCellphone} />}
      title={usedDeviceLabel(device) || reference}
      details={joinFacts([
        isolate(reference),
        serialImei && isolate(formatImei(serialImei)),
        sellerSummary(t, device),
      ])}
      end={
        <Stack gap={1} align="end">
          {askingPrice !== null && <MoneyText amount={askingPrice} />}
          <UsedDeviceStatusBadge status={status} size="s" />
        </Stack>
      }
      testId={`used-device-${id}`}
    />
  );
}
