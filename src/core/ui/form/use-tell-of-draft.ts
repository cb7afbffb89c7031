import { useEffect, useEffectEvent, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '../feedback/snack.ts';
import { discardDraft, draftRestored } from './draft-texts.ts';

/** Tells the user once that a form continues with its draft, and offers to start again. */
export function useTellOfDraft(restored: unknown, discard: () => unknown): void {
  const t = useText();
  const container = useContainer();
  const told = useRef<unknown>(undefined);
  const tell = useEffectEvent(() => {
    if (!restored || told.current === restored) return;
    told.current = restored;
    showSnack(container, t(draftRestored), { action: { label: t(discardDraft), onPress: discard } });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another record may have one, too
  useEffect(() => tell(), [restored]);
}
