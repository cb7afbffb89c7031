import { ApiError, isRefusal } from '#core/api/api-error.ts';
import { answersHeardProvider } from '#core/api/hear-answer.ts';
import { text } from '#core/l10n/text.ts';
import { service } from '#core/providers/index.ts';
import { currentSessionProvider, isOffline } from './session.ts';
import { typedHereProvider, whySignInAgainProvider } from './typed-here.ts';

const notSentYet = text(
  'Vos changements restent sur cet appareil. Reconnectez-vous une fois pour les envoyer.',
  'Your changes stay on this device. Sign in again once to send them.',
  'تبقى تغييراتك على هذا الجهاز. أعد الاتصال مرة واحدة لإرسالها.',
);

/** Signs a member whom this device let in by itself in at the server, as soon as that answers. */
export const localSessionWatchProvider = service('localSessionWatch', (ref) => {
  let isTrying = false;

  async function tryServer(): Promise<void> {
    const session = ref.read(currentSessionProvider);
    if (isTrying || !session || !isOffline(session)) return;
    const typed = ref.read(typedHereProvider);
    if (typed?.userId !== session.user.id) return ref.set(whySignInAgainProvider, notSentYet);
    // Somebody else may have typed theirs meanwhile.
    const forget = () => ref.set(typedHereProvider, (known) => (known === typed ? undefined : known));
    isTrying = true;
    try {
      const { openAtServer } = await import('./open-at-server.ts');
      if (!(await openAtServer(ref, session, typed))) forget();
    } catch (error) {
      // What the server refuses once, it refuses again, and each wrong PIN counts.
      const isOpen = error instanceof ApiError && (!isRefusal(error) || error.kind === 'rateLimited');
      if (!isOpen) forget();
    } finally {
      isTrying = false;
    }
  }

  ref.listen(answersHeardProvider, () => void tryServer());
  ref.listen(currentSessionProvider, (session) => {
    if (isOffline(session)) return;
    ref.set(typedHereProvider, undefined);
    ref.set(whySignInAgainProvider, undefined);
  });
});
