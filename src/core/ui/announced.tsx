import { useEffect, useState } from 'react';
import styles from './visually-hidden.module.css';

/** After a pause, as a text may change with each key. */
const AFTER = 500;
/** Then it is gone, so that nobody comes across it beside what the page shows. */
const FOR = 5000;

/**
 * Says to screen readers what others see at a glance, once it appears and whenever it changes.
 *
 *     <Announced>{cart.lines.length > 0 ? t(totalIs, { total }) : ''}</Announced>
 */
export function Announced({ children: text }: { children: string }) {
  const [said, setSaid] = useState('');
  useEffect(() => {
    const timers = [setTimeout(setSaid, AFTER, text), setTimeout(setSaid, AFTER + FOR, '')];
    return () => timers.forEach(clearTimeout);
  }, [text]);
  return (
    <span role="status" className={`${styles.hidden} ${styles.announced}`}>
      {said}
    </span>
  );
}
