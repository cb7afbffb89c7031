/*
 * Draws an icon-only button for the account, which leaves the press to its parent and has the same
 * test id as the menu in `AccountMenu`.
 */
import { mdiAccountCircleOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { account } from './texts.ts';

export function AccountButton({ onPress }: { onPress: () => void }) {
  const t = useText();
  return (
    <IntentButton
      label={t(account)}
      icon={mdiAccountCircleOutline}
      iconOnly
      intent="neutral"
      variant="transparent"
      onPress={onPress}
      testId="users.account.menu"
    />
  );
}
