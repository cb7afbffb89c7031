/*
 * Keeps content on one line by measuring it against the box around it and scaling it down when it
 * is wider.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './fitted-line.module.css';

/** A single line, whose text shrinks if there is too little room. */
export function FittedLine({ className, children }: { className?: string; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  const line = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    const fit = () => {
      if (!box.current || !line.current) return;
      // A box of 120 and a line of 160 give 0.75; a wider box stays at 1. `offsetWidth` ignores
      // the scale, so fitting again doesn't shrink the line further.
      const scale = Math.min(1, box.current.clientWidth / line.current.offsetWidth);
      // Without any width the result is 0 or NaN, and 1 is used instead.
      line.current.style.scale = String(scale || 1);
    };
    // Observing also reports the first size, so `fit` needs no call of its own. Watching the line
    // catches new text, although the effect runs only on mount.
    const observer = new ResizeObserver(fit);
    for (const { current } of [box, line]) if (current) observer.observe(current);
    return () => observer.disconnect();
  }, []);
  return (
    <div ref={box} className={`${styles.box} ${className}`}>
      <span ref={line} className={styles.line}>
        {children}
      </span>
    </div>
  );
}
