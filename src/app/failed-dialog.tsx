/*
 * Renders nothing: once mounted, it drops the open modals, reports the error and then calls
 * `onClosed`. This runs in an effect because it changes state outside this component.
 */
import { useEffect, useEffectEvent } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { tellFailure } from '#core/ui/feedback/show-failure.ts';
import { dropModals } from '#core/ui/modal/open-modals.ts';
import { useDropFailedForms } from './use-drop-failed-forms.ts';

/** Replaces a dialog that failed. The page below stays as it is. */
export function FailedDialog({ error, onClosed }: { error: unknown; onClosed: () => void }) {
  const container = useContainer();
  const close = useEffectEvent(() => {
    dropModals(container);
    tellFailure(container, error);
    onClosed();
  });
  // The empty list keeps later renders from reporting the error again.
  useEffect(() => close(), []);
  useDropFailedForms();
  return null;
}
