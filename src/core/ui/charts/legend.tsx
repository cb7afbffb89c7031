/*
 * Pairs each name with a swatch of its colour.
 */
import styles from './legend.module.css';

interface LegendProps {
  /**
   * The name is also the React key, so two entries must not share one.
   */
  entries: readonly { name: string; color: string }[];
}

/** The meaning of a chart's colours. */
export function Legend({ entries }: LegendProps) {
  return (
    <div className={styles.legend}>
      {entries.map(({ name, color }) => (
        <span key={name} className={styles.entry}>
          <span className={styles.sample} style={{ background: color }} />
          {name}
        </span>
      ))}
    </div>
  );
}
