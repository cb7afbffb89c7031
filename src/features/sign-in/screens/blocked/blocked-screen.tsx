/*
 * Picks one of three views for a device that cannot go on: the required update, the pending wipe,
 * or a page with the cause and a button to sign in again. The choice follows watched providers, so
 * the view changes by itself when the update state or the wipe changes.
 */
import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { appUpdateProvider } from '#core/update/app-update.ts';
import { UpdateRequiredView } from '#core/update/update-required-view.tsx';
import { signedOutByShop, whySignedOutProvider } from '../../data/why-signed-out.ts';
import { BlockedPage } from './blocked-page.tsx';
import { erased, ownerOnly, signInAgain, signInToContinue } from './texts.ts';
import { WipeView } from './wipe-view.tsx';

/**
 * Explains why the app cannot be used: it is too old, its data must be erased, or the shop has shut out this device.
 */
export function BlockedScreen() {
  const t = useText();
  const container = useContainer();
  const wipe = useWatch(localWipeProvider);
  // The provider gives undefined for a sign-out with the reason none, but the page needs a title.
  const why = useWatch(whySignedOutProvider) ?? signedOutByShop;
  const isTooOld = useWatch(appUpdateProvider).kind === 'required';
  const signOut = useAction(() => container.read(sessionActionsProvider).signOut('none'));
  // Comes before the wipe, so an app that must be updated does not offer to erase anything, even
  // if a wipe reason is set.
  if (isTooOld) return <UpdateRequiredView />;
  if (wipe.reason) return <WipeView reason={wipe.reason} />;
  return (
    <BlockedPage title={t(why)}>
      <p data-testid="auth.blocked.hint">{t(wipe.done ? erased : signInToContinue)}</p>
      <p>{t(ownerOnly)}</p>
      <IntentButton
        label={t(signInAgain)}
        size="xl"
        loading={signOut.busy}
        onPress={signOut.run}
        testId="auth.blocked.sign_in"
      />
    </BlockedPage>
  );
}
