import type { PrintSubject } from '../../data/print-subject.ts';
import styles from './document-preview.module.css';
import { PrintPreview } from './print-preview.tsx';
import { usePrintJob } from './use-print-job.ts';

/** A document as part of a page, as it usually comes out of the printer. `subject` is the same object while it is the same. */
export function DocumentPreview({ subject }: { subject: PrintSubject }) {
  const { settings, roll } = usePrintJob(subject);
  return (
    <div className={styles.preview}>
      <PrintPreview subject={subject} settings={settings} roll={roll} />
    </div>
  );
}
