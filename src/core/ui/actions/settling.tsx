import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import styles from './settling.module.css';

/** How long a finger takes to press what somebody has just read. */
const SETTLING_MS = 300;

interface SettlingProps {
  /** What the buttons do. When it changes, a press that comes right after was meant for the old meaning, and is ignored. */
  meaning: string | undefined;
  children: ReactNode;
}

/**
 * Protects rows of buttons that act at once, and whose meaning can change through the work of colleagues. A single
 * `IntentButton` does that by itself.
 *
 *     <Settling meaning={next.customerName}><IntentButton label={t(send)} onPress={() => send(next)} /></Settling>
 */
export function Settling({ meaning, children }: SettlingProps) {
  return (
    <div ref={useSettling<HTMLDivElement>(meaning)} className={styles.settling}>
      {children}
    </div>
  );
}

/** Has an element ignore presses for a moment when its meaning changes and, if wanted, when it appears. */
export function useSettling<Box extends HTMLElement>(
  meaning: string | undefined,
  { alsoAtFirst = false } = {},
): RefObject<Box | null> {
  const box = useRef<Box>(null);
  const shown = useRef(alsoAtFirst ? undefined : meaning);
  useLayoutEffect(() => {
    if (shown.current === meaning) return;
    shown.current = meaning;
    settle(box.current);
  }, [meaning]);
  return box;
}

/** Has an element ignore presses for a moment. */
export function settle(element: Element | null): void {
  element?.animate({ pointerEvents: ['none', 'none'] }, SETTLING_MS);
}
