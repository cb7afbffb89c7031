import type { ReactNode } from 'react';
import styles from './sample.module.css';

/** A component in one of its states, under a name. `wide` gives it the whole width, as a page part has. */
export function Sample({ name, wide, children }: { name: string; wide?: boolean; children: ReactNode }) {
  return (
    <section className={styles.sample}>
      <p className={styles.name}>{name}</p>
      <div className={wide ? styles.wide : styles.content}>{children}</div>
    </section>
  );
}
