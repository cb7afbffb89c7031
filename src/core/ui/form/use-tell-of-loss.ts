import { useEffect, useEffectEvent, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '../feedback/snack.ts';

const takenOut = text(
  'Un collègue a retiré ce que vous étiez en train de modifier.',
  'A colleague has removed what you were changing.',
  'أزال زميل ما كنت تعدّله.',
);

/** Tells whoever works on a line of a form, such as a device of a quote, that a colleague has taken it out. */
export function useTellOfLoss(losses: number): void {
  const t = useText();
  const container = useContainer();
  /** A page that is shown again runs its effects anew. */
  const told = useRef(0);
  const tell = useEffectEvent(() => {
    const isNew = losses > told.current;
    told.current = losses;
    if (isNew) showSnack(container, t(takenOut), { duration: 10_000, testId: 'form-loss' });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: told once for each
  useEffect(() => tell(), [losses]);
}
