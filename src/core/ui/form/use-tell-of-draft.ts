import { useEffect, useEffectEvent, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '../feedback/snack.ts';
import { discardDraft, draftRestored } from './draft-texts.ts';

interface RestoredDraft {
  /** Undefined or false if there was none. */
  restored: unknown;
  /** False once the draft says nothing that is not saved. */
  isUnsaved?: boolean;
  discard?: () => unknown;
  /** What the notice says, if the draft lacks something that may not be kept. */
  notice?: Text | undefined;
}

/** Tells the user once that a form continues with its draft, and offers to start again. The notice goes with the draft. */
export function useTellOfDraft({ restored, isUnsaved = true, discard, notice }: RestoredDraft): void {
  const t = useText();
  const container = useContainer();
  const told = useRef<unknown>(undefined);
  const tell = useEffectEvent(() => {
    if (!restored || told.current === restored) return undefined;
    told.current = restored;
    if (!isUnsaved) return undefined;
    return showSnack(container, t(notice ?? draftRestored), {
      ...(notice && { duration: 10_000 }),
      ...(discard && { action: { label: t(discardDraft), onPress: discard } }),
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another record may have one, too
  useEffect(() => tell(), [restored, isUnsaved]);
}
