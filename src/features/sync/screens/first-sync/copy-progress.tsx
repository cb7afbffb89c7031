/*
 * Turns a snapshot progress into one sentence and a bar, both inside a status region so that
 * changes can be announced. The phase picks the sentence, and the byte counts fill it in and set
 * the bar.
 */
import { useLanguage, useText } from '#core/l10n/language.ts';
import { formatQuantity } from '#core/money/quantity.ts';
import type { SnapshotProgress } from '#core/sync/snapshot/snapshot-progress.ts';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import { Card } from '#core/ui/layout/card.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import styles from './first-sync-screen.module.css';
import * as texts from './texts.ts';

/**
 * Bytes in one megabyte as shown here: 3,355,443 bytes become 3.2 and 10,485,760 become 10.
 */
const MEGABYTE = 1_048_576;

interface CopyProgressProps {
  progress: SnapshotProgress | undefined;
  minutesLeft: number | undefined;
}

/** The current step of the first copy, and the remaining time. */
export function CopyProgress({ progress, minutesLeft }: CopyProgressProps) {
  const t = useText();
  const language = useLanguage();
  // Without progress this reads as phase 'done' with 0 of 0 bytes. A missing total falls back to
  // the bytes so far.
  const { phase = 'done', bytes = 0, total = bytes } = progress ?? {};
  const megabytes = (size: number) => formatQuantity(size / MEGABYTE, language, { decimals: 1 });
  const words = t(texts.phases[phase], { done: megabytes(bytes), total: megabytes(total) });
  // Only a download with a total above zero has a fraction, which also keeps the division below
  // from running on 0.
  const isKnown = phase === 'downloading' && Boolean(progress?.total);
  return (
    <Card>
      <div className={styles.progress} role="status">
        <p>{words}</p>
        <ProgressBar label={words} value={isKnown ? Math.min(bytes / total, 1) : undefined} />
        {minutesLeft !== undefined && <Note>{t(texts.minutesLeft, { minutes: minutesLeft })}</Note>}
      </div>
    </Card>
  );
}
