import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { isOutOfReach } from '#core/api/api-error.ts';
import { whoAmI } from '#core/api/who-am-i.ts';
import { text } from '#core/l10n/text.ts';
import type { Ref } from '#core/providers/index.ts';
import { syncEngineStatusProvider } from '#core/sync/sync-status.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { MINUTE } from '#core/time/durations.ts';
import { authApiProvider } from './auth-api.ts';
import { sessionActionsProvider } from './session-controller.ts';

export const offlineSignOut = text(
  'Se déconnecter sans internet ?',
  'Sign out without internet?',
  'تسجيل الخروج دون إنترنت؟',
);
export const noWayBack = text(
  "Sans internet, seuls ceux qui se sont déjà connectés ici avec leur mot de passe pourront rouvrir l'atelier sur cet appareil.",
  'Without internet, only those who have signed in here with their password can open the shop on this device again.',
  'دون إنترنت، لن يستطيع فتح الورشة على هذا الجهاز من جديد إلا من سبق أن سجّل الدخول هنا بكلمة مروره.',
);

/** A line on which the sync got through so recently is only slow. */
const RECENT_MS = 10 * MINUTE;

/** Whether the server answers. Ask before steps that cannot be undone without it. */
export async function canReachServer(ref: Pick<Ref, 'read'>): Promise<boolean> {
  const asked = ref.read(apiClientProvider).call({ ...whoAmI, timeout: 3000 });
  return asked.then(
    () => true,
    (error) => !isOutOfReach(error) || (error.kind === 'timeout' && isInStep(ref)),
  );
}

function isInStep(ref: Pick<Ref, 'read'>): boolean {
  const { lastFailure, lastSuccessAt = 0 } = ref.read(syncEngineStatusProvider);
  return lastFailure === undefined && ref.read(deviceClockProvider)() - lastSuccessAt < RECENT_MS;
}

/** Signs the member out of this device, and tells the server if it can be reached. */
export async function signOutOfDevice(ref: Pick<Ref, 'read'>): Promise<void> {
  await ref.read(authApiProvider).logout();
  await ref.read(sessionActionsProvider).signOut('none');
}
