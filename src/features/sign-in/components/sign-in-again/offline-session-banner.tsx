/*
 * Shows a banner for as long as the current session is an offline one, with a button that opens
 * the dialog for signing in again. It watches the session and the reason for the request, so it
 * appears, changes its words and goes away by itself.
 */
import { mdiCloudOffOutline } from '@mdi/js';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { whySignInAgainProvider } from '#core/auth/typed-here.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { localSignIn, signInAgain } from './texts.ts';

/** Asks a member who was signed in offline to sign in at the server. Until then, nothing can be synced. */
export function OfflineSessionBanner() {
  const t = useText();
  const container = useContainer();
  const session = useWatch(currentSessionProvider);
  const why = useWatch(whySignInAgainProvider);
  // Has to come after the hooks, which React needs in the same order on each render, with or
  // without a banner.
  if (!session || !isOffline(session)) return null;

  async function askToSignIn(): Promise<void> {
    // Loaded on demand, so the banner can be shown without the code of the dialog.
    const { SignInAgainDialog } = await import('./sign-in-again-dialog.tsx');
    // The session was checked above, but TypeScript does not carry that check into a declared
    // function.
    await showModal(container, <SignInAgainDialog session={session!} />, { size: 's' });
  }

  // A known reason gives a warning in its own words. Without one, the banner is neutral and only
  // says that the sign-in was local.
  return (
    <Banner
      tone={why ? 'warning' : 'neutral'}
      icon={mdiCloudOffOutline}
      message={t(why ?? localSignIn)}
      action={{
        label: t(signInAgain),
        onPress: askToSignIn,
        testId: 'auth.offline.reconnect',
      }}
      testId="auth.offline.banner"
    />
  );
}
