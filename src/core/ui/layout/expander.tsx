/*
 * Draws a title that opens and closes the details below it, with the browser's own `details`
 * element. The browser does the toggling, and `onToggle` copies the result into the state, so that
 * the next render agrees with what is on the page.
 */
import { mdiChevronDown } from '@mdi/js';
import { type ReactNode, useState } from 'react';
import { Icon } from '../icon.tsx';
import styles from './expander.module.css';

interface ExpanderProps {
  title: string;
  /** A short hint of the contents. */
  detail?: string;
  /**
   * Read at the first render only. Changing it later neither opens nor closes the details.
   */
  initiallyOpen?: boolean;
  /**
   * Rendered while closed too.
   */
  children: ReactNode;
  testId?: string;
}

/**
 * Hides details that few people need behind a title.
 *
 *     <Expander title={t(texts.advanced)}>…</Expander>
 */
export function Expander({ title, detail, initiallyOpen = false, children, testId }: ExpanderProps) {
  const [isOpen, setOpen] = useState(initiallyOpen);
  return (
    <details
      open={isOpen}
      onToggle={(event) => setOpen(event.currentTarget.open)}
      className={styles.expander}
      data-testid={testId}
    >
      <summary className={styles.summary}>
        <span className={styles.words}>
          {title}
          {detail && <span className={styles.detail}>{detail}</span>}
        </span>
        <span className={styles.chevron}>
          <Icon path={mdiChevronDown} />
        </span>
      </summary>
      <div className={styles.content}>{children}</div>
    </details>
  );
}
