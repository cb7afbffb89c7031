import { state } from '#core/providers/index.ts';

/** Whether the app is locked; nothing until that has been read. */
export const appLockProvider = state<boolean | undefined>('appLock', () => false);
