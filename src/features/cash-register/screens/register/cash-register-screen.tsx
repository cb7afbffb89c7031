import { mdiReceiptTextOutline } from '@mdi/js';
import { useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { openCashSessionProvider } from '../../data/sessions/cash-sessions.ts';
import { expensesPath } from '../../paths.ts';
import { askForAccess, expenses, noAccess } from '../../texts.ts';
import { ClosedNow } from './closed-now.tsx';
import { OpenRegister } from './open-register.tsx';
import { OpenSession } from './open-session.tsx';
import { PastSessions } from './past-sessions.tsx';
import * as texts from './texts.ts';

/** The drawer: opened in the morning, counted in the evening. */
export function CashRegisterScreen() {
  const t = useText();
  const navigator = useNavigator();
  const permissions = useWatch(currentPermissionsProvider);
  const toExpenses = {
    label: t(expenses),
    icon: mdiReceiptTextOutline,
    onPress: () => navigator.push(expensesPath),
    testId: 'cash-expenses',
  };
  return (
    <Page
      title={t(texts.cashRegister)}
      actions={permissions.has('payments.view') ? [toExpenses] : []}
      maxWidth={formWidths[1]}
    >
      {permissions.has('cash.manage') ? (
        <Register />
      ) : (
        <AccessDeniedView title={t(noAccess)} message={t(askForAccess)} testId="cash-forbidden" />
      )}
    </Page>
  );
}

function Register() {
  const t = useText();
  const container = useContainer();
  const { status, data: session } = useWatch(openCashSessionProvider);
  const [closedId, setClosedId] = useState<string>();
  if (session === undefined) {
    if (status !== 'error') return <Skeleton variant="detail" count={2} padding={0} testId="cash-loading" />;
    const retry = () => container.refresh(openCashSessionProvider);
    return <LoadErrorView title={t(texts.notLoaded)} onRetry={retry} testId="cash-load-error" />;
  }
  return (
    <Stack gap={4}>
      {session ? (
        <OpenSession key={session.id} session={session} onClosed={setClosedId} />
      ) : (
        // A second one would be opened beside the one that is on its way.
        <UnlessArriving>
          {closedId && <ClosedNow sessionId={closedId} />}
          <OpenRegister />
        </UnlessArriving>
      )}
      <PastSessions />
    </Stack>
  );
}
