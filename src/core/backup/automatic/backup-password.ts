import { syncSessionProvider } from '#core/auth/session.ts';
import { secureStoreProvider } from '#core/device/capabilities.ts';
import { live, type Ref, state } from '#core/providers/index.ts';

/** The device keeps one password for each shop. */
const keyOf = (tenantId: string) => `tvx.local_backup.password.${tenantId}`;

/** Increases when a password is set, so that `backupPasswordSetProvider` checks again. */
const passwordChangesProvider = state('backupPasswordChanges', () => 0);

/** Whether the automatic backup has a password for the signed-in shop. */
export const backupPasswordSetProvider = live('backupPasswordSet', async (ref) => {
  ref.watch(passwordChangesProvider);
  const shop = ref.watch(syncSessionProvider)?.tenantId;
  return shop !== undefined && Boolean(await readBackupPassword(ref, shop));
});

export function readBackupPassword(ref: Pick<Ref, 'read'>, tenantId: string): Promise<string | undefined> {
  return ref.read(secureStoreProvider).read(keyOf(tenantId));
}

/** Stores the password for automatic backups of the signed-in shop. */
export async function saveBackupPassword(ref: Pick<Ref, 'read' | 'set'>, password: string): Promise<void> {
  const shop = ref.read(syncSessionProvider)?.tenantId;
  if (!shop) return;
  await ref.read(secureStoreProvider).write(keyOf(shop), password);
  ref.set(passwordChangesProvider, (count) => count + 1);
}
