/*
 * Shows a banner while the current session is an offline one, with a button that ends this session
 * so that the member can sign in again. The session is watched, so the banner goes away by itself
 * once the session is no longer offline.
 */
import { mdiCloudOffOutline } from '@mdi/js';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';

const localSignIn = text('Hors ligne — connexion locale', 'Offline — local sign-in', 'غير متصل — دخول محلي');
const signInAgain = text('Se reconnecter', 'Sign in again', 'إعادة الاتصال');

/** For a member whom this device let in by itself: nothing reaches the server before they sign in there. */
export function OfflineSessionBanner() {
  const t = useText();
  const container = useContainer();
  const session = useWatch(currentSessionProvider);
  // With the reason none, whySignedOutProvider has no message to show afterwards.
  const signOut = useAction(() => container.read(sessionActionsProvider).signOut('none'));
  // This must stay below the hooks, as React needs them to run in the same order on each render.
  if (!isOffline(session)) return null;
  return (
    <Banner
      tone="neutral"
      icon={mdiCloudOffOutline}
      message={t(localSignIn)}
      action={{
        label: t(signInAgain),
        loading: signOut.busy,
        onPress: signOut.run,
        testId: 'auth.offline.reconnect',
      }}
      testId="auth.offline.banner"
    />
  );
}
