import { reservedCount } from '#core/l10n/counts/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { lowStockProvider } from '#features/parts/data/index.ts';
import { partPath, StockBadge } from '#features/parts/index.ts';
import { FigureSection } from './figure-section.tsx';
import * as texts from './texts.ts';

/** The parts that should be ordered first. */
export function LowStockSection() {
  const t = useText();
  const navigator = useNavigator();
  return (
    <FigureSection title={t(texts.lowStock)} figure={lowStockProvider} isShared testId="dashboard-low-stock">
      {(parts) =>
        parts.length === 0 ? (
          <Note size="m">{t(texts.noLowStock)}</Note>
        ) : (
          parts.map((part) => (
            <SectionRow
              key={part.id}
              label={part.name}
              detail={part.reservedQtyCache > 0 && t(reservedCount, { count: part.reservedQtyCache })}
              end={<StockBadge part={part} compact showsReserved={false} />}
              onPress={() => navigator.push(partPath(part.id))}
              testId={`low-stock-${part.id}`}
            />
          ))
        )
      }
    </FigureSection>
  );
}
