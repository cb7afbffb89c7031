/*
 * Turns two amounts into one coloured note and hands the same sentence to the visible text and to
 * Announced.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Announced } from '#core/ui/announced.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { balanced, over, short } from './texts.ts';

/** Compares the counted cash with the expected amount. */
export function CashDifference({ expected, counted }: { expected: number; counted: number }) {
  const t = useText();
  const format = useFormats();
  // Negative means that cash is missing: 4800 counted against 5000 expected gives -200, which is
  // short. With 5200 it is +200, which is over. Only exactly 0 counts as balanced.
  const difference = counted - expected;
  const [words, tone] =
    difference === 0
      ? ([balanced, 'success'] as const)
      : difference < 0
        ? ([short, 'danger'] as const)
        : ([over, 'warning'] as const);
  const told = t(words, { expected: format.money(expected), counted: format.money(counted) });
  return (
    <Note size="m" tone={tone} testId="cash-difference">
      <strong>{told}</strong>
      <Announced>{told}</Announced>
    </Note>
  );
}
