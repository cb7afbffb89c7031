import { useLayoutEffect, useRef, useState } from 'react';
import { useWidth } from '../layout/form-factor.ts';
import { ActionButton } from '../page/action-button.tsx';
import type { PageAction } from '../page/page-action.ts';
import styles from './detail-bar.module.css';

interface DetailBarProps {
  nextStep: PageAction | undefined;
  secondary: PageAction | undefined;
}

/** The bar below a record on a phone: the next step, and one more action, which becomes an icon if there is too little room. */
export function DetailBar({ nextStep, secondary }: DetailBarProps) {
  const width = useWidth();
  const ruler = useRef<HTMLDivElement>(null);
  const [isTight, setTight] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the ruler is as long as the labels
  useLayoutEffect(() => {
    const row = ruler.current;
    if (row) setTight(row.scrollWidth > row.clientWidth);
  }, [width, nextStep?.label, secondary?.label]);
  if (!nextStep && !secondary) return null;
  return (
    <footer className={styles.bar} data-testid="tvx_detail.bar">
      {nextStep && secondary && (
        <div ref={ruler} className={styles.ruler} aria-hidden="true">
          <span>{secondary.label}</span>
          <span>{nextStep.label}</span>
        </div>
      )}
      {secondary && (
        <ActionButton
          action={{ ...secondary, shortcut: undefined }}
          iconOnly={isTight && nextStep !== undefined && secondary.icon !== undefined}
        />
      )}
      {nextStep && (
        <div className={styles.next}>
          <ActionButton
            action={{ ...nextStep, shortcut: undefined }}
            variant="filled"
            isGrave
            testId="tvx_detail.next_step"
          />
        </div>
      )}
    </footer>
  );
}
