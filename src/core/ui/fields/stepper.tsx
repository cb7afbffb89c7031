import { mdiMinus, mdiPlus } from '@mdi/js';
import type { ReactNode } from 'react';
import { IconButton } from '../actions/icon-button.tsx';
import type { Action } from '../actions/intent-button.tsx';
import styles from './stepper.module.css';

interface StepperProps {
  /** Takes one away; without `onPress` while there is none to take. */
  less: Omit<Action, 'icon'>;
  more: Omit<Action, 'icon'>;
  /** The quantity between them: its text, or a `QuantityField` without a label of its own. */
  children: ReactNode;
}

/**
 * A quantity that goes up and down by one.
 *
 *     <Stepper less={{ label: t(oneLess), onPress: remove }} more={{ label: t(oneMore), onPress: add }}>
 *       {format.quantity(line.qty)}
 *     </Stepper>
 */
export function Stepper({ less, more, children }: StepperProps) {
  return (
    <span className={styles.stepper}>
      <IconButton {...less} icon={mdiMinus} />
      <span className={styles.quantity}>{children}</span>
      <IconButton {...more} icon={mdiPlus} />
    </span>
  );
}
