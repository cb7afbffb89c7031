import { useContext } from 'react';
import type { LoginResponse } from '#core/auth/login-response.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { PageContext, useNavigator } from '#core/navigation/navigator.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { pendingShopChoiceProvider } from '../data/pending-shop-choice.ts';
import { shopChoicePath } from '../paths.ts';
import { SecondFactorDialog } from './second-factor/second-factor-dialog.tsx';

/**
 * Continues after the server's answer to a sign-in: opens the shop, or first asks which shop or for a second factor.
 * Does nothing if the user has left the page.
 *
 *     const finish = useFinishSignIn();
 *     await finish(await api.loginWithPassword(phone, password), password);
 */
export function useFinishSignIn() {
  const container = useContainer();
  const navigator = useNavigator();
  const page = useContext(PageContext);

  return async function finish(response: LoginResponse, password?: string): Promise<void> {
    if (page && !page.isShown()) return;
    switch (response.next) {
      case 'open':
        await container.read(sessionActionsProvider).signIn(response.session, { password });
        return container.set(pendingShopChoiceProvider, undefined);
      case 'chooseShop':
        container.set(pendingShopChoiceProvider, { choice: response.choice, password });
        return void navigator.push(shopChoicePath);
      case 'secondFactor': {
        const dialog = <SecondFactorDialog challengeToken={response.challengeToken} />;
        const answer = await showModal<LoginResponse>(container, dialog, {
          size: 's',
          dismissible: false,
        });
        if (answer) await finish(answer, password);
      }
    }
  };
}
