import { mdiBellOutline } from '@mdi/js';
import { toasterProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { Badged } from '#core/ui/feedback/badged.tsx';
import { unreadNotificationsProvider } from '../data/unread-count.ts';
import { notifications } from '../texts.ts';

/** Opens the notifications, and shows how many are unread. */
export function NotificationBell({ onOpen }: { onOpen: () => void }) {
  const t = useText();
  const container = useContainer();
  function open() {
    // A good moment to ask for the permission to show notifications, because the user is interested in them.
    container.read(toasterProvider)?.askPermission();
    onOpen();
  }
  return (
    <Badged count={useWatch(unreadNotificationsProvider).data} most={99}>
      <IconButton label={t(notifications)} icon={mdiBellOutline} onPress={open} testId="notification-bell" />
    </Badged>
  );
}
