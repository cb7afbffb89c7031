import { useEffect, useEffectEvent, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/index.ts';
import { showSnack } from '../feedback/snack.ts';
import { discardDraft, draftRestored } from './draft-texts.ts';

/** Says that a form opens with what was left in it, and offers to begin anew. */
export function useTellOfDraft(isRestored: boolean, discard: () => unknown): void {
  const t = useText();
  const container = useContainer();
  const isTold = useRef(!isRestored);
  const tell = useEffectEvent(() => {
    if (isTold.current) return;
    isTold.current = true;
    showSnack(container, t(draftRestored), { action: { label: t(discardDraft), onPress: discard } });
  });
  useEffect(() => tell(), []);
}
