import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { ServerNeededNotice } from './server-needed-notice.tsx';

interface MoneyActionsProps {
  actions: readonly PageAction[];
  offlineTestId?: string;
}

/** Buttons to refund, write off and the like. Without a connection, a note says why most of them cannot be used. */
export function MoneyActions({ actions, offlineTestId }: MoneyActionsProps) {
  if (actions.length === 0) return null;
  return (
    <Stack gap={2}>
      {actions.some(({ onPress }) => !onPress) && <ServerNeededNotice testId={offlineTestId} />}
      <Row>
        {actions.map(({ label, icon, intent, onPress, testId }) => (
          <IntentButton
            key={label}
            variant="outline"
            size="m"
            {...{ label, icon, intent, onPress, testId }}
          />
        ))}
      </Row>
    </Stack>
  );
}
