/*
 * Shows the camera's picture and passes on the codes and the video element that `watchCamera`
 * reports. An effect starts the watch once the video element is on the page and aborts it on
 * unmount. If the watch fails, the error takes the place of the video, and a retry brings the
 * video back and starts a new watch.
 */
import { mdiFlashlight } from '@mdi/js';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { CameraProblem } from './camera-problem.tsx';
import styles from './camera-view.module.css';
import { type Torch, watchCamera } from './watch-camera.ts';

const torchLabel = text('Lampe', 'Torch', 'المصباح');

interface CameraViewProps {
  onCode?: (code: string) => void;
  /** Called with the video when it starts, and with `undefined` when it ends. */
  onVideo?: (video: HTMLVideoElement | undefined) => void;
  /** What to do if there is no camera. */
  withoutCamera?: string;
}

/** The camera's picture, filling the box around it. The camera is on while this component is on the screen. */
export function CameraView({ onCode, onVideo, withoutCamera }: CameraViewProps) {
  const t = useText();
  const video = useRef<HTMLVideoElement>(null);
  const [attempt, setAttempt] = useState(1);
  const [error, setError] = useState<unknown>();
  const [torch, setTorch] = useState<Torch>();
  // Effect events call the latest callbacks, so a parent that passes a new function on each render
  // does not restart the camera.
  const reportCode = useEffectEvent((code: string) => onCode?.(code));
  const reportVideo = useEffectEvent((shown: HTMLVideoElement | undefined) => onVideo?.(shown));
  // Only whether there is a callback matters to the effect: the camera restarts when `onCode`
  // appears or disappears, not when it changes.
  const readsCodes = onCode !== undefined;

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt turns the camera on anew
  useEffect(() => {
    const watch = new AbortController();
    const events = {
      onTorch: setTorch,
      onVideo: (shown: HTMLVideoElement) => reportVideo(shown),
      onCode: readsCodes ? (code: string) => reportCode(code) : undefined,
    };
    watchCamera(video.current!, watch.signal, events).catch((problem: unknown) => {
      // After an unmount or a restart, a late failure belongs to an old watch and must not replace
      // the current picture.
      if (watch.signal.aborted) return;
      reportVideo(undefined);
      setError(problem);
    });
    return () => watch.abort();
  }, [attempt, readsCodes]);

  // Clearing the error renders the video element again, and the new attempt number reruns the
  // effect, which then finds that element in `video.current`. Without the new number, the effect
  // would not run.
  function tryAgain() {
    setError(undefined);
    setTorch(undefined);
    setAttempt(attempt + 1);
  }

  if (error !== undefined) {
    return (
      <div className={styles.problem}>
        <CameraProblem error={error} withoutCamera={withoutCamera} onRetry={tryAgain} />
      </div>
    );
  }
  return (
    <div className={styles.view}>
      <video
        ref={video}
        className={readsCodes ? styles.filling : styles.whole}
        muted
        playsInline
        data-testid="camera-view"
      />
      {torch && (
        <div className={styles.torch}>
          <IntentButton
            label={t(torchLabel)}
            icon={mdiFlashlight}
            iconOnly
            variant="subtle"
            onPress={() => torch.toggle()}
          />
        </div>
      )}
    </div>
  );
}
