import { type KeyboardEvent, useState } from 'react';
import { WedgeReader } from './wedge-reader.ts';

/**
 * For the box around a field: hears what a barcode scanner types into it, behind what is there already, such as the code
 * before.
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
