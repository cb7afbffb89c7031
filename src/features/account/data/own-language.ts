import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { oneByOne } from '#core/data/one-by-one.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { languageProvider, untoldLanguageKey } from '#core/l10n/screen-language.ts';
import { service } from '#core/providers/index.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { accountApiProvider } from './account-api.ts';

/**
 * Tells the server the language that a member has chosen, be it before they signed in or without a connection: it writes its news
 * to them in that.
 */
export const ownLanguageProvider = service('ownLanguage', (ref) => {
  const preferences = ref.read(preferencesStoreProvider);
  const inTurn = oneByOne();

  async function tell(): Promise<void> {
    const session = ref.read(currentSessionProvider);
    const locale = ref.read(languageProvider);
    const isNews = preferences.read(untoldLanguageKey) === locale;
    if (!isNews || !session || isOffline(session) || !ref.read(isOnlineProvider)) return;
    await ref.read(accountApiProvider).update({ locale });
    if (preferences.read(untoldLanguageKey) === locale) await preferences.delete(untoldLanguageKey);
    await ref.read(sessionActionsProvider).updateUser(session, { locale });
  }

  // What could not be told is told with the next change of the session or the connection.
  const tryTo = () => void inTurn(tell).catch(() => {});
  for (const provider of [currentSessionProvider, languageProvider, isOnlineProvider])
    ref.listen<unknown>(provider, tryTo);
  tryTo();
});
