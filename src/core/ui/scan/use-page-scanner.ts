import { useEffect, useEffectEvent } from 'react';
import { state } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';

interface PageScanner {
  readonly take: (code: string) => void;
}

/** The page that is shown, where it does something of its own with a code that is scanned outside of its fields. */
export const pageScannerProvider = state<PageScanner | undefined>('pageScanner', () => undefined);

/** Takes what is scanned on this page while it is shown, in place of the search for repairs. */
export function usePageScanner(onScan: PageScanner['take'] | undefined): void {
  const container = useContainer();
  const take = useEffectEvent((code: string) => onScan?.(code));
  const isTaking = onScan !== undefined;
  useEffect(() => {
    if (!isTaking) return;
    const own: PageScanner = { take: (code) => take(code) };
    container.set(pageScannerProvider, own);
    return () => container.set(pageScannerProvider, (current) => (current === own ? undefined : current));
  }, [container, isTaking]);
}
