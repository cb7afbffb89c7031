import { type Container, state } from '#core/providers/index.ts';
import type { Action } from '../actions/intent-button.tsx';

interface SnackOptions {
  action?: Action;
  /** In milliseconds. The default is 4 seconds. */
  duration?: number;
  testId?: string;
}

interface Snack extends SnackOptions {
  readonly id: string;
  readonly message: string;
}

/** The present message of the snack bar. */
export const snackProvider = state<Snack | undefined>('snack', () => undefined);

/**
 * Shows briefly how an action ended. It replaces the message before. Returns what takes it away early.
 *
 *     showSnack(container, t(paymentRecorded), { action: { label: t(printReceipt), onPress: print } });
 */
export function showSnack(
  container: Pick<Container, 'set'>,
  message: string,
  options: SnackOptions = {},
): () => void {
  const id = crypto.randomUUID();
  container.set(snackProvider, { ...options, id, message });
  return () => container.set(snackProvider, (shown) => (shown?.id === id ? undefined : shown));
}
