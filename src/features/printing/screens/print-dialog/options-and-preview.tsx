/*
 * Lays out two ready-made pieces of content by the measured width of their own container, not of
 * the window. The choice between them is kept here and only matters while the container is narrow.
 */
import { type ReactNode, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { useMeasuredWidth } from '#core/ui/layout/use-measured-width.ts';
import styles from './options-and-preview.module.css';
import * as texts from './texts.ts';

/** The width from which both fit side by side. */
const BOTH_FROM = 600;

/** Shows options and preview side by side, or one at a time on narrow screens. */
export function OptionsAndPreview({ options, preview }: { options: ReactNode; preview: ReactNode }) {
  const t = useText();
  const [measure, width] = useMeasuredWidth();
  // Survives a change of width: after a wide phase, the narrow layout returns to the view chosen
  // before.
  const [view, setView] = useState<'options' | 'preview'>('options');
  // At 600 both are shown, at 599 only one. The hidden one is unmounted, so state that must last
  // belongs in the parent.
  const isWide = width >= BOTH_FROM;
  return (
    <div ref={measure} className={isWide ? styles.wide : styles.narrow}>
      {!isWide && (
        <SegmentedChoice
          label={t(texts.preview)}
          value={view}
          onChange={setView}
          options={[
            { value: 'options', label: t(texts.options), testId: 'print-view-options' },
            { value: 'preview', label: t(texts.preview), testId: 'print-view-preview' },
          ]}
          stretch
          testId="print-view"
        />
      )}
      {(isWide || view === 'options') && <div>{options}</div>}
      {(isWide || view === 'preview') && <div className={styles.preview}>{preview}</div>}
    </div>
  );
}
