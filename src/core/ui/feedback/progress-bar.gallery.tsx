/*
 * Gallery samples of the progress bar and the ring, each with known values and without one, where
 * the bar shows its moving form and the ring a spinner.
 */
import { Sample } from '../gallery/sample.tsx';
import { ProgressBar } from './progress-bar.tsx';
import { ProgressRing } from './progress-ring.tsx';

export function ProgressGallery() {
  return (
    <>
      <Sample name="known and unknown" wide>
        <div style={{ display: 'grid', gap: 16 }}>
          <ProgressBar label="60 %" value={0.6} />
          <ProgressBar label="…" />
        </div>
      </Sample>
      <Sample name="one of several">
        <ProgressRing value={0.1} />
        <ProgressRing value={0.7} />
        <ProgressRing value={undefined} />
      </Sample>
    </>
  );
}
