import { mdiAccountCircleOutline } from '@mdi/js';
import { setLocked } from '#core/auth/app-lock.ts';
import { switchUser } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/index.ts';
import { MenuButton } from '#core/ui/menu/menu-button.tsx';
import { account, myProfile } from './texts.ts';

export function AccountMenu({ onProfile }: { onProfile: () => void }) {
  const t = useText();
  const container = useContainer();
  return (
    <MenuButton
      label={t(account)}
      icon={mdiAccountCircleOutline}
      actions={[
        { label: t(myProfile), onPress: onProfile, testId: 'users.account.profile' },
        {
          label: t(switchUser),
          onPress: () => setLocked(container, true),
          testId: 'users.account.switch_user',
        },
      ]}
      testId="users.account.menu"
    />
  );
}
