/*
 * Shows one of the two notification lists as a load error, a skeleton, an empty message, or rows
 * with a button for more. All of it follows from what the shared provider holds, so a row that is
 * read or dismissed changes the list without telling this component.
 */
import { mdiBellOffOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { showMore } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Settling } from '#core/ui/actions/settling.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { loadMore, notificationListProvider, reloadNotifications } from '../../data/notification-list.ts';
import { caughtUp, loadFailed, none } from '../../texts.ts';
import { NotificationRow } from './notification-row.tsx';

export function NotificationList({ unreadOnly }: { unreadOnly: boolean }) {
  const t = useText();
  const container = useContainer();
  const { status, data } = useWatch(notificationListProvider(unreadOnly));
  const loading = useAction(() => loadMore(container, unreadOnly));
  // An error takes over the view only while there is nothing to show. If data is still there, the
  // rows stay. Retrying loads both lists and the unread count again, not just this list.
  if (!data && status === 'error') {
    return (
      <LoadErrorView
        title={t(loadFailed)}
        onRetry={() => reloadNotifications(container)}
        testId="notifications-load-error"
      />
    );
  }
  if (!data) return <Skeleton variant="list" count={6} padding={0} />;
  const { notifications, next } = data;
  // No rows does not mean no more notifications. If every loaded entry has been dismissed, or read
  // in the unread list, but `next` is set, the button below must stay: it is the only way to the
  // remaining pages.
  if (notifications.length === 0 && !next) {
    const title = t(unreadOnly ? caughtUp : none);
    return <StateView icon={mdiBellOffOutline} title={title} testId="notifications-empty" />;
  }
  // `meaning` consists of the ids alone. It changes when a row comes, goes or moves, but not when
  // one is merely marked as read in the full list: 'a,b' stays 'a,b'.
  return (
    <Stack>
      <Settling meaning={notifications.map(({ id }) => id).join()}>
        <Section>
          {notifications.map((notification) => (
            <NotificationRow key={notification.id} notification={notification} />
          ))}
        </Section>
      </Settling>
      {next !== undefined && (
        <IntentButton
          label={t(showMore)}
          variant="outline"
          loading={loading.busy}
          onPress={loading.run}
          testId="notifications-more"
        />
      )}
    </Stack>
  );
}
