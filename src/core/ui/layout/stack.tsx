import type { ReactNode } from 'react';
import styles from './stack.module.css';

interface StackProps {
  children: ReactNode;
  /** One of the distances of the design system: `4` is `--space-4`. */
  gap?: 1 | 2 | 3 | 4 | 5 | 6;
  /** Where the children stand across the line; without it a stack stretches them and a row puts them in its middle. */
  align?: 'start' | 'center' | 'end' | 'baseline';
  as?: 'div' | 'ul' | 'ol';
  testId?: string | undefined;
}

/**
 * Things below each other.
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
 * Things beside each other, which go on below where there is no room.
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
