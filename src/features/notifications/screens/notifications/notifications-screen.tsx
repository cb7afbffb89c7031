/*
 * Puts together the notifications page: an action that marks everything as read, above tabs for
 * all notifications, the unread ones and the preferences. Both lists are the same component with a
 * different `unreadOnly`. The action does not speak to the tabs; it reloads the shared providers,
 * and what watches them follows.
 */
import { mdiCheckAll } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Tabs } from '#core/ui/layout/tabs.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { markAllRead } from '../../data/notification-list.ts';
import * as texts from '../../texts.ts';
import { NotificationList } from './notification-list.tsx';
import { PreferencesTab } from './preferences-tab.tsx';

/** The member's notifications, and their preferences for them. */
export function NotificationsScreen() {
  const t = useText();
  const container = useContainer();
  // Once the server has answered, both lists start again from their first page, so further pages
  // that were loaded are dropped. If the call fails, nothing is reloaded.
  const reading = useAction(() => markAllRead(container));
  return (
    <Page
      title={t(texts.notifications)}
      actions={[
        {
          label: t(texts.markAllRead),
          icon: mdiCheckAll,
          intent: 'primary',
          loading: reading.busy,
          onPress: reading.run,
          testId: 'notifications-read-all',
        },
      ]}
      maxWidth={800}
    >
      <Tabs
        testId="notifications-tabs"
        tabs={[
          { id: 'all', label: t(texts.all), content: <NotificationList unreadOnly={false} /> },
          { id: 'unread', label: t(texts.unread), content: <NotificationList unreadOnly /> },
          { id: 'preferences', label: t(texts.preferences), content: <PreferencesTab /> },
        ]}
      />
    </Page>
  );
}
