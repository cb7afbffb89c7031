/*
 * Decides what the cash register page shows: a refusal without `cash.manage`, otherwise an open
 * session or the way to start one. `Register` waits for the open sessions and the branch name,
 * then picks one session to display. It remembers which session is being counted and which was
 * closed last; `OpenSession` reports both through `onCount` and `onClosed`, and the next render
 * chooses the session and the banners from them. The session id is also the React key, so that
 * moving to another session starts with a fresh form.
 */
import { mdiReceiptTextOutline } from '@mdi/js';
import { useState } from 'react';
import { mayAny } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { inOwnDirection, isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { branchNamed } from '#core/l10n/words.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { workplaceNameProvider } from '#core/shop/branch-names.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { seesExpenses } from '../../data/expenses/sees-expenses.ts';
import { type CashSession, openCashSessionsProvider } from '../../data/sessions/cash-sessions.ts';
import { isRegisterClosedProvider } from '../../data/sessions/is-register-closed.ts';
import { expensesPath } from '../../paths.ts';
import { askForAccess, expenses, noAccess } from '../../texts.ts';
import { ClosedNow } from './closed-now.tsx';
import { OpenRegister } from './open-register.tsx';
import { OpenSession } from './open-session.tsx';
import { RegisterLayout } from './register-layout.tsx';
import * as texts from './texts.ts';
import { UnreadRegister } from './unread-register.tsx';

/** The cash register: opened in the morning, counted and closed in the evening. */
export function CashRegisterScreen() {
  const t = useText();
  const navigator = useNavigator();
  const permissions = useWatch(currentPermissionsProvider);
  // Offered by its own permission check and not by `cash.manage`, so somebody who is refused the
  // register can still reach the expenses from this page.
  const toExpenses = {
    label: t(expenses),
    icon: mdiReceiptTextOutline,
    onPress: () => navigator.push(expensesPath),
    testId: 'cash-expenses',
  };
  return (
    <Page
      title={t(texts.cashRegister)}
      actions={mayAny(permissions, seesExpenses) ? [toExpenses] : []}
      maxWidth={formWidths[2]}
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
  const branch = useWatch(workplaceNameProvider);
  const open = useWatch(openCashSessionsProvider).data;
  const isClosed = useWatch(isRegisterClosedProvider);
  // Id of the session whose count has begun. An id that has left the list of open sessions does no
  // harm, because the search below then falls back to the first open one.
  const [counted, setCounted] = useState<string>();
  // `next` is the session expected on screen after the closing. If A is closed while B is also
  // open, `next` is B and the result of A stands above B. If nothing else was open, `next` is
  // undefined, and the result disappears as soon as a new session is opened.
  const [closed, setClosed] = useState<{ readonly id: string; readonly next: string | undefined }>();
  // An empty list is truthy and goes on to the opening form; only a list that has not been read
  // stops here.
  if (!open) return <UnreadRegister of={openCashSessionsProvider} />;
  // Its name stands above the notes that are counted.
  if (branch.data === undefined && branch.status === 'loading')
    return <UnreadRegister of={workplaceNameProvider} />;
  // A session that is being counted stays on the screen, even if a newer one arrives from another device.
  const session = open.find(({ id }) => id === counted) ?? open[0];
  // Comparing by reference works because `session` comes from the same array. With A and B open
  // and B being counted, this finds A.
  const other = open.find((one) => one !== session);
  return (
    <Stack gap={4}>
      {branch.data && (
        <strong data-testid="cash-branch">{t(branchNamed, { name: inOwnDirection(branch.data) })}</strong>
      )}
      {closed && closed.next === session?.id && <ClosedNow sessionId={closed.id} />}
      {other && <AlsoOpen session={other} />}
      {session ? (
        <OpenSession
          key={session.id}
          session={session}
          onCount={(isBegun) => setCounted(isBegun ? session.id : undefined)}
          onClosed={(id) => setClosed({ id, next: other?.id })}
        />
      ) : (
        // An open session may still arrive from the server. Opening one now would make two.
        <RegisterLayout first={isClosed ? <OpenRegister /> : <UnlessArriving>{null}</UnlessArriving>} />
      )}
    </Stack>
  );
}

/** Warns that two devices have opened the register without a connection, and that each session has to be counted. */
function AlsoOpen({ session: { openedAt, openedByName } }: { session: CashSession }) {
  const t = useText();
  const format = useFormats();
  const time = isolate(format.dateTime(openedAt));
  const name = isolate(openedByName ?? '—');
  return <Banner tone="warning" message={t(texts.openedTwice, { time, name })} testId="cash-also-open" />;
}
