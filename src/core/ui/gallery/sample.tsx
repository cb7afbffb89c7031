import type { ReactNode } from 'react';
import styles from './sample.module.css';

/** A component in one of its states, with a name. `wide` gives it the full width, for parts of a page. */
export function Sample({ name, wide, children }: { name: string; wide?: boolean; children: ReactNode }) {
  return (
    <section className={styles.sample}>
      <p className={styles.name}>{name}</p>
      <div className={wide ? styles.wide : styles.content}>{children}</div>
    </section>
  );
}
