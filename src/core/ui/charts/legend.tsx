import styles from './legend.module.css';

interface LegendProps {
  entries: readonly { name: string; color: string }[];
}

/** What the colours of a chart mean. */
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
