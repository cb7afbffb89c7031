import { useEffect, useEffectEvent, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '../feedback/snack.ts';
import { discardDraft, draftRestored } from './draft-texts.ts';

interface RestoredDraft {
  /** Undefined or false if there was none. */
  restored: unknown;
  /** False once the draft says nothing that is not saved. */
  isUnsaved?: boolean;
  discard?: () => unknown;
}

/** Tells the user once that a form continues with its draft, and offers to start again. The notice goes with the draft. */
export function useTellOfDraft({ restored, isUnsaved = true, discard }: RestoredDraft): void {
  const t = useText();
  const container = useContainer();
  const told = useRef<unknown>(undefined);
  const tell = useEffectEvent(() => {
    if (!restored || told.current === restored) return undefined;
    told.current = restored;
    if (!isUnsaved) return undefined;
    return showSnack(container, t(draftRestored), {
      ...(discard && { action: { label: t(discardDraft), onPress: discard } }),
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another record may have one, too
  useEffect(() => tell(), [restored, isUnsaved]);
}
