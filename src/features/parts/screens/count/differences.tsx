/*
 * Lists the lines of a count that are off, and tells the parent which part was pressed. It keeps
 * no state: the list follows from `lines` at each render, so a corrected line drops out once its
 * quantities agree.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { countDifferences, differenceOf, signed } from '../../data/counts/count-differences.ts';
import type { CountLine } from '../../data/counts/open-count.ts';
import styles from './differences.module.css';
import * as texts from './texts.ts';

interface DifferencesProps {
  lines: readonly CountLine[];
  /**
   * Receives the id of the part, not that of the line, which serves as the React key.
   */
  onPick: (partId: string) => void;
}

/** The parts whose counted quantity differs from the expected one. */
export function Differences({ lines, onPick }: DifferencesProps) {
  const t = useText();
  const format = useFormats();
  // If nothing differs, the section gets a text for its empty state, otherwise false. A difference
  // above 0 is styled as `more`, a negative one as `fewer`.
  const { lines: wrong } = countDifferences(lines);
  return (
    <Section
      title={t(texts.differences)}
      empty={wrong.length === 0 && t(texts.noDifference)}
      testId="count-differences"
    >
      {wrong.map((line) => (
        <SectionRow
          key={line.id}
          label={line.partName}
          detail={t(texts.expectedAndCounted, {
            expected: format.quantity(line.expectedQty),
            counted: format.quantity(line.countedQty),
          })}
          end={
            <span className={differenceOf(line) > 0 ? styles.more : styles.fewer}>
              {isolate(signed(differenceOf(line)))}
            </span>
          }
          onPress={() => onPick(line.partId)}
          testId={`count-diff-${line.partId}`}
        />
      ))}
    </Section>
  );
}
