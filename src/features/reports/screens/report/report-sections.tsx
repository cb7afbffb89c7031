/*
 * Renders the sections in their given order and wraps each run of bar lists in one shared
 * container.
 */
import type { ReportSection } from '../../data/report/sections.ts';
import { ReportSectionView } from './report-section.tsx';
import styles from './report-sections.module.css';

interface ReportSectionsProps {
  id: string;
  sections: readonly ReportSection[];
}

/** All sections of a report. Consecutive lists of bars stand side by side. */
export function ReportSections({ id, sections }: ReportSectionsProps) {
  const views = sections.map((section, index) => {
    // A section without a name is known by its position: the third one of `stock` becomes
    // report-section-stock-2. The result is also the React key, so it must be unique within a
    // report.
    const { name = index, testId = `report-section-${id}-${name}` } = section;
    return {
      isBars: section.look === 'bars',
      view: <ReportSectionView key={testId} section={section} testId={testId} />,
    };
  });
  return views.map(({ isBars, view }, index) => {
    if (!isBars) return view;
    // The first list of a run has already drawn this one. For tiles, bars, bars, table, index 1
    // finds the end at 3 and takes 1 and 2, so index 2 gives nothing.
    if (views[index - 1]?.isBars) return null;
    const end = views.findIndex((other, place) => place > index && !other.isBars);
    // If no other kind of section follows, `end` is -1, and the run goes to the end of the report.
    const together = views.slice(index, end < 0 ? undefined : end);
    return (
      <div key={view.key} className={styles.beside}>
        {together.map((one) => one.view)}
      </div>
    );
  });
}
