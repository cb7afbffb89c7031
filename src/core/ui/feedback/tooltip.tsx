import { Tooltip as Base } from '@base-ui/react/tooltip';
import type { ReactElement } from 'react';
import styles from './tooltip.module.css';

/**
 * Says in words what a control does, under the pointer or the keyboard's focus. Only for the eye: the control needs
 * a name of its own. A line break in the text starts a new line.
 *
 *     <Tooltip text={t(texts.print)}><button aria-label={t(texts.print)}>…</button></Tooltip>
 */
export function Tooltip({ text, children }: { text: string; children: ReactElement }) {
  return (
    <Base.Root>
      <Base.Trigger render={children} />
      <Base.Portal>
        <Base.Positioner sideOffset={4} className={styles.positioner}>
          <Base.Popup className={styles.tooltip}>{text}</Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  );
}
