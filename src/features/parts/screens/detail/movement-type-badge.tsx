import { type StockMovementType, stockMovementTypes } from '#core/codes/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';

const [brings, takes, corrects] = ['completed', 'inProgress', 'pending'] as const;

/** A correction can go either way: its quantity tells. */
const tones: Record<StockMovementType, StatusTone> = {
  purchase: brings,
  case_use: takes,
  case_return: brings,
  adjustment: corrects,
  transfer_out: takes,
  transfer_in: brings,
  initial: brings,
  sale: takes,
  sale_return: brings,
  supplier_return: takes,
};

/** Why pieces came or went. */
export function MovementTypeBadge({ type }: { type: StockMovementType }) {
  const t = useText();
  return <StatusBadge tone={tones[type]} label={t(stockMovementTypes.labels[type])} size="s" />;
}
