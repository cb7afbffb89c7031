import { useText } from '#core/l10n/language.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { notLoaded } from './texts.ts';

/** Takes the place of the register until it has been read: nobody counts a drawer of which a part is missing. */
export function UnreadRegister({ of }: { of: LiveProvider<unknown> }) {
  const t = useText();
  return (
    <NoDataView
      of={of}
      skeleton={{ variant: 'detail', count: 2, testId: 'cash-loading' }}
      failed={{ title: t(notLoaded), testId: 'cash-load-error', retryTestId: 'cash-load-retry' }}
    />
  );
}
