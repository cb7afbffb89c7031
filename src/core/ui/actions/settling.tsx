import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './settling.module.css';

/** How long a finger takes to press what somebody has just read. */
const SETTLING_MS = 300;

interface SettlingProps {
  /** What the buttons do. When it changes, a press that comes right after was meant for the old meaning, and is ignored. */
  meaning: string | undefined;
  children: ReactNode;
}

/**
 * Protects buttons that act at once, and whose meaning can change through the work of colleagues.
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
