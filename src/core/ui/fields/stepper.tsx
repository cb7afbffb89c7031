import { mdiMinus, mdiPlus } from '@mdi/js';
import type { ReactNode } from 'react';
import { IconButton } from '../actions/icon-button.tsx';
import type { Action } from '../actions/intent-button.tsx';
import styles from './stepper.module.css';

interface StepperProps {
  /** Removes one. Leave out `onPress` if there is nothing to remove. */
  less: Omit<Action, 'icon'>;
  more: Omit<Action, 'icon'>;
  /** The quantity in the middle: a text, or a `QuantityField` without a visible label. */
  children: ReactNode;
  /** The quantity is a field, and the Tab key goes from one to the next. */
  isTyped?: boolean;
}

/**
 * A quantity with buttons for one more and one less.
 *
 *     <Stepper less={{ label: t(oneLess), onPress: remove }} more={{ label: t(oneMore), onPress: add }}>
 *       {format.quantity(line.qty)}
 *     </Stepper>
 */
export function Stepper({ less, more, children, isTyped = false }: StepperProps) {
  return (
    <span className={styles.stepper}>
      <IconButton {...less} icon={mdiMinus} skipsTab={isTyped} />
      <span className={styles.quantity}>{children}</span>
      <IconButton {...more} icon={mdiPlus} skipsTab={isTyped} />
    </span>
  );
}
