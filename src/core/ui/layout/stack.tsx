import type { ReactNode } from 'react';
import styles from './stack.module.css';

interface StackProps {
  children: ReactNode;
  /** The distance, as in the design system: `4` is `--space-4`. */
  gap?: 1 | 2 | 3 | 4 | 5 | 6;
  /** The alignment across the line. By default a `Stack` stretches its children, and a `Row` centres them. */
  align?: 'start' | 'center' | 'end' | 'baseline';
  as?: 'div' | 'ul' | 'ol';
  testId?: string | undefined;
}

/**
 * Arranges things below each other.
 *
 *     <Stack gap={4}>
 *       <TextField … />
 *       <Note>{t(texts.whatItIsFor)}</Note>
 *     </Stack>
 */
export function Stack({ gap = 3, ...stack }: StackProps) {
  return <Line {...stack} gap={gap} className={styles.stack} />;
}

/**
 * Arranges things side by side, in several lines if necessary.
 *
 *     <Row><IntentButton … /><IntentButton … /></Row>
 */
export function Row({ gap = 2, ...row }: StackProps) {
  return <Line {...row} gap={gap} className={styles.row} />;
}

function Line({ as: Element = 'div', gap, align, testId, className, children }: StackProps & ClassName) {
  return (
    <Element
      className={className}
      style={{ gap: `var(--space-${gap})`, alignItems: align, justifyItems: align }}
      data-testid={testId}
    >
      {children}
    </Element>
  );
}

interface ClassName {
  className: string | undefined;
}
