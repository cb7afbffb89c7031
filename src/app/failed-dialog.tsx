import { useEffect, useEffectEvent } from 'react';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { dropModals } from '#core/ui/modal/open-modals.ts';

/** A dialog that fails closes, and the pages below it stay as they are. */
export function FailedDialog({ error, onClosed }: { error: unknown; onClosed: () => void }) {
  const container = useContainer();
  const errorText = useErrorText();
  const close = useEffectEvent(() => {
    dropModals(container);
    showSnack(container, errorText(error));
    onClosed();
  });
  useEffect(() => close(), []);
  return null;
}
