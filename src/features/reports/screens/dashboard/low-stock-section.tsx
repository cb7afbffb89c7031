/*
 * Shows the parts that run low, or a note when there are none. FigureSection reads a first portion
 * and takes care of failures and of members who may not see the figure; only the count of that
 * portion is used here, to choose between note and list. The list then reads its rows itself,
 * starting from the same limit, and offers the remainder below them.
 */
import { reservedCount } from '#core/l10n/counts/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { lowStockProvider } from '#features/parts/data/index.ts';
import { partPath, StockBadge } from '#features/parts/index.ts';
import { FigureSection } from './figure-section.tsx';
import * as texts from './texts.ts';

const FIRST = 10;

const firstLowStock = lowStockProvider(FIRST);

/** The parts that should be ordered first. */
export function LowStockSection() {
  const t = useText();
  return (
    <FigureSection title={t(texts.lowStock)} figure={firstLowStock} isShared testId="dashboard-low-stock">
      {({ count }) => (count === 0 ? <Note size="m">{t(texts.noLowStock)}</Note> : <LowParts />)}
    </FigureSection>
  );
}

/**
 * A component of its own because usePortion is a hook. FigureSection calls its children as a plain
 * function, and only once it has data, so a hook in there would run in some renders and not in
 * others.
 */
function LowParts() {
  const t = useText();
  const wayTo = useWayTo();
  const parts = usePortion(FIRST, lowStockProvider);
  return (
    <div>
      {parts.data?.map((part) => (
        <SectionRow
          key={part.id}
          label={part.name}
          detail={part.reservedQtyCache > 0 && t(reservedCount, { count: part.reservedQtyCache })}
          end={<StockBadge part={part} compact showsReserved={false} />}
          onPress={wayTo(partPath(part.id))}
          testId={`low-stock-${part.id}`}
        />
      ))}
      <Rest of={parts} testId="low-stock-more" />
    </div>
  );
}
