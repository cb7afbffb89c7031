import { useWatch } from '#core/providers/index.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { type Action, type Intent, IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { ServerNeededNotice } from './server-needed-notice.tsx';

export interface MoneyAction extends Action {
  readonly intent: Intent;
  /** Is done on this device; everything else waits for a connection. */
  readonly worksOffline?: boolean;
}

/** What can be done about money, as buttons. Offline they say why most of it has to wait. */
export function MoneyActions({ actions }: { actions: readonly (MoneyAction | false)[] }) {
  const isOnline = useWatch(isOnlineProvider);
  const offered = actions.filter((action) => action !== false);
  if (offered.length === 0) return null;
  const isWaiting = !isOnline && offered.some(({ worksOffline }) => !worksOffline);
  return (
    <Stack gap={2}>
      {isWaiting && <ServerNeededNotice testId="money-actions-offline" />}
      <Row>
        {offered.map(({ worksOffline = false, onPress, ...action }) => (
          <IntentButton
            key={action.label}
            variant="outline"
            size="m"
            {...action}
            {...((isOnline || worksOffline) && { onPress })}
          />
        ))}
      </Row>
    </Stack>
  );
}
