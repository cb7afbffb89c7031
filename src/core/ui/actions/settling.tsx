import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './settling.module.css';

/** As long as a finger is on its way to what somebody has read. */
const SETTLING_MS = 300;

interface SettlingProps {
  /** What the buttons do: where it changes, a press that was on its way was meant for something else, and does nothing. */
  meaning: string | undefined;
  children: ReactNode;
}

/**
 * Around buttons whose meaning follows what colleagues do, and that act at once.
 *
 *     <Settling meaning={next.customerName}><IntentButton label={t(send)} onPress={() => send(next)} /></Settling>
 */
export function Settling({ meaning, children }: SettlingProps) {
  const box = useRef<HTMLDivElement>(null);
  const shown = useRef(meaning);
  useLayoutEffect(() => {
    if (shown.current === meaning) return;
    shown.current = meaning;
    box.current?.animate({ pointerEvents: ['none', 'none'] }, SETTLING_MS);
  }, [meaning]);
  return (
    <div ref={box} className={styles.settling}>
      {children}
    </div>
  );
}
