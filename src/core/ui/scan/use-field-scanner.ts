import { type KeyboardEvent, useState } from 'react';
import { WedgeReader } from './wedge-reader.ts';

/**
 * For the box around a field: recognises a code that a barcode scanner types into it, even after a value that is already
 * there.
 *
 *     <div onKeyDownCapture={useFieldScanner(take)}><TextField … /></div>
 */
export function useFieldScanner(onScan: (code: string) => void): (event: KeyboardEvent) => void {
  const [scanner] = useState(() => new WedgeReader());
  return (event) => {
    const code = scanner.press(event);
    if (code === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    onScan(code);
  };
}
