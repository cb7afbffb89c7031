/*
 * Shows one open session: who opened it and when, its totals, the cash taken out, and the form
 * that closes it. Nothing appears until the session is read and the first loading of its expenses
 * has ended. The same `totals` then feed the summary and the closing form, so the drawer is
 * compared with the figure on display. `onCount` and `onClosed` pass through to the form
 * untouched.
 */
import { mdiMinusCircleOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Announced } from '#core/ui/announced.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { sessionExpensesProvider } from '../../data/expenses/list-expenses.ts';
import { type CashSession, cashSessionProvider } from '../../data/sessions/cash-sessions.ts';
import { cashOut } from '../../texts.ts';
import { openExpenseEditor } from '../expense-editor/open-expense-editor.tsx';
import { CloseRegister } from './close-register.tsx';
import { RegisterLayout } from './register-layout.tsx';
import { openSince } from './texts.ts';
import { CashOuts } from './totals/cash-outs.tsx';
import { SessionTotals } from './totals/session-totals.tsx';
import { UnreadRegister } from './unread-register.tsx';
import { useSessionNumber } from './use-session-number.ts';

interface OpenSessionProps {
  session: CashSession;
  /** Called when somebody starts or stops counting the drawer. */
  onCount: (isBegun: boolean) => void;
  /** Called with the id of the closed session. */
  onClosed: (id: string) => void;
}

/** An open session with its totals and expenses, and the form that closes it. */
export function OpenSession({ session, onCount, onClosed }: OpenSessionProps) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const numberOf = useSessionNumber();
  // The `session` prop brings the opening details, but the totals come only from this read.
  const read = useWatch(cashSessionProvider(session.id)).data;
  // Watched here only to wait for it, since `CashOuts` gets the session id and not this data. A
  // read that ends without data does not block the page, so the register can still be closed.
  const spent = useWatch(sessionExpensesProvider(session.id));
  // Without this permission, the expenses are still listed, but the button for taking cash out is
  // missing.
  const maySpend = useWatch(currentPermissionsProvider).has('expenses.manage');
  if (!read) return <UnreadRegister of={cashSessionProvider(session.id)} />;
  // On a phone, they stand above the notes that are counted.
  if (spent.data === undefined && spent.status === 'loading')
    return <UnreadRegister of={sessionExpensesProvider(session.id)} />;
  const { totals } = read;
  // `as const` keeps `intent` as the literal 'warning' instead of widening it to string.
  const takeOut = {
    label: t(cashOut),
    icon: mdiMinusCircleOutline,
    intent: 'warning',
    onPress: () => openExpenseEditor(container, { isCashOut: true }),
    testId: 'cash-out',
  } as const;
  const time = isolate(format.dateTime(session.openedAt));
  // A dash stands in when the name of the person who opened the session is not known. The text is
  // used twice, announced and visible, so both stay the same.
  const state = t(openSince, { time, name: isolate(session.openedByName ?? '—') });
  return (
    <>
      <Announced>{state}</Announced>
      <div data-testid="cash-open-subtitle">
        {state}
        <Note>{numberOf(session)}</Note>
      </div>
      <RegisterLayout
        first={<SessionTotals totals={totals} />}
        spent={<CashOuts sessionId={session.id} action={maySpend && takeOut} />}
        last={
          <CloseRegister
            session={session}
            expectedCash={totals.expectedCash}
            spent={totals.cashExpenses}
            onCount={onCount}
            onClosed={onClosed}
          />
        }
      />
    </>
  );
}
