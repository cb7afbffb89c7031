import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import styles from './device-fact.module.css';

/** What somebody wrote of a device, with its line breaks and in its own direction. */
export function DeviceFact({ label, value }: { label: string; value: string }) {
  return <LabelValueRow label={label} value={<bdi className={styles.written}>{value}</bdi>} />;
}
