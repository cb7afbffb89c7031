/*
 * Turns a stock level into a small badge by looking up its label and tone.
 */
import { useText } from '#core/l10n/language.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';
import type { StockLevel } from '../data/stock/stock-level.ts';

/**
 * Exported because the stock bar reads its label from here too. The record type demands an entry
 * for each level.
 */
export const stockLevelLabels: Record<StockLevel, Text> = {
  ok: text('En stock', 'In stock', 'متوفر'),
  low: text('Stock bas', 'Low stock', 'مخزون منخفض'),
  out: text('Rupture', 'Out of stock', 'نفد المخزون'),
};

/**
 * The tones are named after statuses of the badge, not after stock levels.
 */
const tones: Record<StockLevel, StatusTone> = { ok: 'completed', low: 'waitingParts', out: 'cancelled' };

export function StockLevelBadge({ level }: { level: StockLevel }) {
  const t = useText();
  return <StatusBadge tone={tones[level]} label={t(stockLevelLabels[level])} size="s" />;
}
