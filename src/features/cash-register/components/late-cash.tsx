/*
 * Warns whoever opens the register about cash taken since the last closing, which the new report
 * will count by itself. The amount is watched, so the note appears or goes as it changes.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { lateCashProvider } from '../data/sessions/late-cash.ts';

const movedSince = text(
  'Espèces encaissées depuis la dernière clôture : {amount}. Elles compteront dans ce rapport : ne les ajoutez pas au fond de caisse.',
  'Cash taken since the last closing: {amount}. It will count in this report, so leave it out of the opening float.',
  'النقد المحصّل منذ آخر إقفال: {amount}. سيُحسب في هذا التقرير، فلا تُضفه إلى الرصيد الافتتاحي.',
);

/** For whoever opens the register: tells of the cash that somebody took after the last count. */
export function LateCash() {
  const t = useText();
  const format = useFormats();
  // While the amount is loading or could not be read, it counts as zero and no note is shown.
  const amount = useWatch(lateCashProvider).data ?? 0;
  // Stays below the hooks, which React needs to run in the same order on each render.
  if (amount === 0) return null;
  return (
    <Note tone="warning" size="m" testId="cash-late">
      {t(movedSince, { amount: isolate(format.money(amount)) })}
    </Note>
  );
}
