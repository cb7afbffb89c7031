import styles from './bar-list.module.css';

export interface Bar {
  readonly key: string;
  readonly label: string;
  readonly value: number;
  /** The value in readable form. */
  readonly text: string;
}

/**
 * Amounts for comparison, each with its name and a bar on the same scale.
 *
 *     <BarList label={t(byMethod)} bars={methods.map(({ method, amount }) => ({ key: method, label: …, value: amount, text: format.money(amount) }))} />
 */
export function BarList({ label, bars }: { label?: string | undefined; bars: readonly Bar[] }) {
  const most = Math.max(1, ...bars.map(({ value }) => value));
  return (
    <ul className={styles.bars} aria-label={label}>
      {bars.map(({ key, label: name, value, text }) => (
        <li key={key} className={styles.row}>
          <span className={styles.name} dir="auto" data-tooltip={name}>
            {name}
          </span>
          <span className={styles.track}>
            {value > 0 && <span className={styles.bar} style={{ inlineSize: `${(100 * value) / most}%` }} />}
          </span>
          <span className={styles.value}>{text}</span>
        </li>
      ))}
    </ul>
  );
}
