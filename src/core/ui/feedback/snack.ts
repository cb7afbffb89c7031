import { type Container, state } from '#core/providers/index.ts';
import type { Action } from '../actions/intent-button.tsx';

interface SnackOptions {
  action?: Action;
  /** In milliseconds; 4 seconds unless told otherwise. */
  duration?: number;
  testId?: string;
}

interface Snack extends SnackOptions {
  readonly id: string;
  readonly message: string;
}

/** What the snack bar says now, if it is on the screen. */
export const snackProvider = state<Snack | undefined>('snack', () => undefined);

/**
 * Tells for a moment how an action ended, in place of what the snack bar said before.
 *
 *     showSnack(container, t(paymentRecorded), { action: { label: t(printReceipt), onPress: print } });
 */
export function showSnack(
  container: Pick<Container, 'set'>,
  message: string,
  options: SnackOptions = {},
): void {
  container.set(snackProvider, { ...options, id: crypto.randomUUID(), message });
}
