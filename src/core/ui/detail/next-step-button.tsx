import { useLayoutEffect, useRef } from 'react';
import { ActionButton } from '../page/action-button.tsx';
import type { PageAction } from '../page/page-action.ts';
import styles from './next-step-button.module.css';

/** As long as a finger is on its way to what somebody has read. */
const SETTLING_MS = 400;

/**
 * What comes next for a record. A colleague may take it further just before the press: that was meant for the step before,
 * and does nothing.
 */
export function NextStepButton({ action, size }: { action: PageAction; size?: 'm' }) {
  const button = useRef<HTMLDivElement>(null);
  const shown = useRef(action.label);
  useLayoutEffect(() => {
    if (shown.current === action.label) return;
    shown.current = action.label;
    button.current?.animate({ pointerEvents: ['none', 'none'] }, SETTLING_MS);
  }, [action.label]);
  return (
    <div ref={button} className={styles.step}>
      <ActionButton action={action} variant="filled" size={size} testId="tvx_detail.next_step" />
    </div>
  );
}
