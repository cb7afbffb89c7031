import { useEffect, useEffectEvent } from 'react';
import { useGetsKeys } from '../page/use-gets-keys.ts';
import { hearScanner } from './hear-scanner.ts';

/** Receives scanned codes for a form that is filled by scanning, on a page or in a dialog, wherever the focus is. */
export function useFormScanner(onScan: ((code: string) => void) | undefined): void {
  const getsKeys = useGetsKeys();
  const scanned = useEffectEvent((code: string) => onScan?.(code));
  const hears = useEffectEvent((event: KeyboardEvent) => onScan !== undefined && getsKeys(event));
  useEffect(() => hearScanner({ hears: (event) => hears(event), onScan: (code) => scanned(code) }), []);
}
