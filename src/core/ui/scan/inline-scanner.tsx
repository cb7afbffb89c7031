import { useState } from 'react';
import { CameraView } from './camera-view.tsx';
import { RepeatedCodes } from './repeated-codes.ts';

/**
 * A camera that keeps reading codes, within a page that handles one after another. The surrounding box determines its size.
 *
 *     <div className={styles.camera}><InlineScanner onScan={lookUp} /></div>
 */
export function InlineScanner({ onScan }: { onScan: (code: string) => void }) {
  const [codes] = useState(() => new RepeatedCodes());
  return (
    <CameraView
      onCode={(code) => {
        if (!codes.isNew(code, performance.now())) return;
        navigator.vibrate?.(30);
        onScan(code);
      }}
    />
  );
}
