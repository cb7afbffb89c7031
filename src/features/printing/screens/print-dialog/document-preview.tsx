import type { PrintSubject } from '../../data/print-subject.ts';
import styles from './document-preview.module.css';
import { PrintPreview } from './print-preview.tsx';
import { usePrintJob } from './use-print-job.ts';

/**
 * Shows a document on a page, as it is usually printed. Pass the same `subject` object as long as the document does not
 * change.
 */
export function DocumentPreview({ subject }: { subject: PrintSubject }) {
  const { settings, roll } = usePrintJob(subject);
  return (
    <div className={styles.preview}>
      <PrintPreview subject={subject} settings={settings} roll={roll} />
    </div>
  );
}
