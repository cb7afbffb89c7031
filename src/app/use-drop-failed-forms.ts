import { useEffect } from 'react';
import { useContainer } from '#core/providers/react.tsx';

/** A page or dialog may have failed because of what it was to fill in again. The next try begins without that. */
export function useDropFailedForms(): void {
  const container = useContainer();
  useEffect(() => {
    void import('#core/ui/form/interrupted-forms.ts').then(({ dropFailed }) => dropFailed(container));
  }, [container]);
}
