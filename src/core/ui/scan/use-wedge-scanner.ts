import { useEffect, useEffectEvent } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { openModalsProvider } from '../modal/open-modals.ts';
import { hearScanner } from './hear-scanner.ts';

/**
 * Listens for a barcode scanner that works as a keyboard, wherever the focus is. Codes that are scanned into a field, or while
 * a dialog is open, are ignored.
 *
 *     useWedgeScanner((code) => navigator.push(`/scan?q=${encodeURIComponent(code)}`));
 */
export function useWedgeScanner(onScan: (code: string) => unknown): void {
  const container = useContainer();
  const scanned = useEffectEvent((code: string, isInFigures: boolean) => {
    if (!isInFigures && container.read(openModalsProvider).length === 0) onScan(code);
  });
  useEffect(() => hearScanner({ onScan: (code, isInFigures) => scanned(code, isInFigures) }), []);
}
