import { type StockMovementType, stockMovementTypes } from '#core/codes/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';

const [brings, takes, corrects] = ['completed', 'inProgress', 'pending'] as const;

/**
 * The colour shows whether a movement adds or takes pieces. An adjustment can do both, so it has a colour of its own.
 */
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

export function MovementTypeBadge({ type }: { type: StockMovementType }) {
  const t = useText();
  return <StatusBadge tone={tones[type]} label={t(stockMovementTypes.labels[type])} size="s" />;
}
