import { useEffect, useEffectEvent } from 'react';
import { state } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';

interface PageScanner {
  readonly take: (code: string) => void;
}

/** The visible page, if it handles codes that are scanned outside of its fields. */
export const pageScannerProvider = state<PageScanner | undefined>('pageScanner', () => undefined);

/** Handles codes that are scanned on this page while it is visible, in place of the search for repairs. */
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
