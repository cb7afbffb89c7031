import type { ReactNode } from 'react';
import styles from './card.module.css';

interface CardProps {
  title?: string;
  /** At the end of the title's line: a button, a figure, a badge. */
  end?: ReactNode;
  children?: ReactNode;
  testId?: string | undefined;
}

/**
 * A part of a page that belongs together.
 *
 *     <Card title={t(texts.devices)} end={<IntentButton label={t(add)} size="m" onPress={addDevice} />}>…</Card>
 */
export function Card({ title, end, children, testId }: CardProps) {
  return (
    <section className={styles.card} aria-label={title} data-testid={testId}>
      {(title || end) && (
        <header className={styles.header}>
          {title && <h2 className={styles.title}>{title}</h2>}
          {end && <div className={styles.end}>{end}</div>}
        </header>
      )}
      {children}
    </section>
  );
}
