/*
 * Lists the shops of a pending sign-in and completes it for the one that is pressed. The choice,
 * its ticket and the password come from a shared provider, not from the route, so opening the page
 * without a pending choice leads back to login. Pressing a tile exchanges the ticket and the
 * shop's id for a response, which goes to finish.
 */
import { mdiChevronRight, mdiStorefrontOutline } from '@mdi/js';
import { useEffect, useState } from 'react';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { phoneShopCount } from '#core/l10n/counts/sign-in.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { AuthErrorText } from '#core/ui/auth/auth-error-text.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Tile } from '../../components/tile.tsx';
import { useFinishSignIn } from '../../components/use-finish-sign-in.tsx';
import { pendingShopChoiceProvider } from '../../data/pending-shop-choice.ts';
import { loginPath } from '../../paths.ts';

/** Asks members of several shops which one to open. */
export function ShopChoiceScreen() {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const navigator = useNavigator();
  const finish = useFinishSignIn();
  const pending = useWatch(pendingShopChoiceProvider);
  // Id of the last tile pressed. Together with open.busy it puts the spinner on that tile alone;
  // the others keep their chevron.
  const [chosen, setChosen] = useState<string>();
  const open = useAction(
    async (shopId: string) => {
      // Set before the request starts, so that the spinner is on the right tile while it runs. The
      // tiles lose their onPress meanwhile, which keeps a second shop from being selected.
      setChosen(shopId);
      if (pending) await finish(await api.selectShop(pending.choice.ticket, shopId), pending.password);
    },
    undefined,
    { showsError: true },
  );
  // Navigation is a side effect and has to wait until after the render, which returns null in the
  // meantime.
  useEffect(() => {
    if (!pending) navigator.go(loginPath);
  }, [pending, navigator]);

  if (!pending) return null;
  const { shops } = pending.choice;
  return (
    <AuthLayout title={t(phoneShopCount, { count: shops.length })} allowBack>
      {shops.map(({ id, name, role }) => (
        <Tile
          key={id}
          title={name}
          subtitle={role}
          start={<Icon path={mdiStorefrontOutline} size={24} />}
          end={open.busy && id === chosen ? <Spinner size={20} /> : <Icon path={mdiChevronRight} />}
          onPress={open.busy ? undefined : () => open.run(id)}
          testId={`auth.shop.${id}`}
        />
      ))}
      <AuthErrorText text={open.message} />
    </AuthLayout>
  );
}
