/*
 * Shows the status of a used device as a badge with a translated label.
 */
import { type UsedDeviceStatus, usedDeviceStatuses } from '#core/codes/used-devices.ts';
import { useText } from '#core/l10n/language.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';

/**
 * Being a full record, it fails to compile if a status is added without a tone. The tones are
 * shared names, so several read like repair stages.
 */
const tones: Readonly<Record<UsedDeviceStatus, StatusTone>> = {
  in_stock: 'accepted',
  reserved: 'waitingParts',
  sold: 'delivered',
  returned_to_seller: 'returned',
  written_off: 'pending',
  seized: 'cancelled',
};

interface UsedDeviceStatusBadgeProps {
  status: UsedDeviceStatus;
  size?: 's' | 'm';
  testId?: string;
}

export function UsedDeviceStatusBadge({ status, ...badge }: UsedDeviceStatusBadgeProps) {
  const t = useText();
  return <StatusBadge {...badge} tone={tones[status]} label={t(usedDeviceStatuses.labels[status])} />;
}
