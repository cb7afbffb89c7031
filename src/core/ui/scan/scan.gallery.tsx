/*
 * Shows the scanning parts for trying out: a camera for a single code, a camera within the page,
 * and the messages for camera problems. Codes from either camera and from a barcode scanner all go
 * through `add` into one list, which is printed under the first sample.
 */
import { mdiQrcodeScan } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { open, scan } from '#core/l10n/messages.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '../actions/intent-button.tsx';
import { Sample } from '../gallery/sample.tsx';
import { CameraProblem } from './camera-problem.tsx';
import { InlineScanner } from './inline-scanner.tsx';
import { scanWithCamera } from './scan-with-camera.tsx';
import { useScanner } from './use-scanner.ts';

export function Scanners() {
  const t = useText();
  const container = useContainer();
  const [codes, setCodes] = useState<string[]>([]);
  const [isInline, setInline] = useState(false);
  // Leaving the camera dialog gives `undefined`, which is listed as a dash. The updater form
  // matters because `add` may run long after the render that made it, once the dialog's promise
  // settles; with `codes` itself, entries added meanwhile would be lost.
  const add = (code: string | undefined) => setCodes((all) => [...all, code ?? '—']);
  useScanner(add);
  return (
    <>
      <Sample name="camera for one code; a scanner that types is heard too">
        <IntentButton
          label={t(scan)}
          icon={mdiQrcodeScan}
          onPress={async () => add(await scanWithCamera(container))}
          testId="scan"
        />
        <output data-testid="codes">{codes.join(' ')}</output>
      </Sample>
      <Sample name="camera in a page" wide>
        {isInline ? (
          <div style={{ height: 260, borderRadius: 12, overflow: 'hidden' }}>
            <InlineScanner onScan={add} />
          </div>
        ) : (
          <IntentButton label={t(open)} variant="outline" onPress={() => setInline(true)} testId="inline" />
        )}
      </Sample>
    </>
  );
}

/**
 * Builds one error for each kind of message. The name is the second argument of `DOMException`,
 * and the plain `Error` falls through to `failed`.
 */
export function CameraProblems() {
  return (
    <Sample name="refused, missing, failed">
      <CameraProblem error={new DOMException('', 'NotAllowedError')} onRetry={() => {}} />
      <CameraProblem error={new DOMException('', 'NotFoundError')} onRetry={() => {}} />
      <CameraProblem error={new Error()} onRetry={() => {}} />
    </Sample>
  );
}
