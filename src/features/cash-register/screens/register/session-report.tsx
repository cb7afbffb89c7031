/*
 * Opens the report of a session in a modal and lets it be printed. `showSessionReport` first waits
 * for the session and its expenses, and `SessionReport` then watches the data itself, falling back
 * to a placeholder while the session is absent or expenses may be lacking. Once complete, the
 * parts appear in a fixed order: times, difference, note, totals, expenses, counted pieces.
 * Printing loads the report again by session id and does not use what the modal has rendered.
 */
import { mdiPrinter } from '@mdi/js';
import { inOwnDirection, isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { close, print } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { branch } from '#core/l10n/words.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { lacksExpensesProvider } from '#core/sync/arriving.ts';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { sessionExpensesProvider } from '../../data/expenses/list-expenses.ts';
import { type CashSession, cashSessionProvider } from '../../data/sessions/cash-sessions.ts';
import { readCount } from '../../data/sessions/notes-and-coins.ts';
import { printSessionReport } from './report-on-paper.ts';
import * as texts from './texts.ts';
import { CashDifference } from './totals/cash-difference.tsx';
import { CashOuts } from './totals/cash-outs.tsx';
import { SessionTotals } from './totals/session-totals.tsx';
import { useReportName } from './use-session-number.ts';

/** Shows the report of a closed session: what came in and went out, what was counted, and why it differs. */
export async function showSessionReport(container: Container, sessionId: string): Promise<unknown> {
  // Waiting before the modal opens spares the user a placeholder in the usual case. The check
  // inside is still needed, because this wait does not cover `lacksExpensesProvider`.
  await untilRead(container, [cashSessionProvider(sessionId), sessionExpensesProvider(sessionId)]);
  return showModal(container, <SessionReport sessionId={sessionId} />);
}

function SessionReport({ sessionId }: { sessionId: string }) {
  const t = useText();
  const container = useContainer();
  const nameOf = useReportName();
  const day = useWatch(cashSessionProvider(sessionId)).data;
  // Compared with false on purpose: while it is not yet known whether expenses are lacking,
  // undefined must not pass as complete. Totals shown too early could leave out expenses.
  const isComplete = useWatch(lacksExpensesProvider) === false;
  // The title here is the general one, as the name of the report can only be formed from a
  // session. There is no print button either, so an incomplete report cannot be printed from this
  // modal.
  if (!day || !isComplete) {
    return (
      <ModalScaffold title={t(texts.cashRegister)} cancelLabel={t(close)}>
        <OnceComplete lacks={lacksExpensesProvider}>
          <NoDataView
            of={cashSessionProvider(sessionId)}
            skeleton={{ variant: 'detail', count: 2, testId: 'cash-report-loading' }}
            failed={{ detail: t(texts.notLoaded) }}
          />
        </OnceComplete>
      </ModalScaffold>
    );
  }
  // A counted sum of 0 still shows its difference, since only null means that nothing was counted.
  // `CashOuts` gets no action here, unlike in the open session, so the report offers no button for
  // taking cash out.
  const { session, totals } = day;
  return (
    <ModalScaffold
      title={nameOf(session)}
      onlyText
      primaryLabel={t(print)}
      primaryIcon={mdiPrinter}
      primaryIntent="print"
      onPrimary={() => printSessionReport(container, sessionId)}
      cancelLabel={t(close)}
      testIds={{ primary: 'cash-report-print' }}
    >
      <Stack gap={4} testId={`z-report-sheet-${session.id}`}>
        <Times session={session} />
        {session.countedCash !== null && (
          <CashDifference expected={totals.expectedCash} counted={session.countedCash} />
        )}
        {session.note && (
          <p dir="auto" data-testid="cash-report-note">
            {session.note}
          </p>
        )}
        <SessionTotals totals={totals} />
        <CashOuts sessionId={sessionId} />
        <CountedPieces session={session} />
      </Stack>
    </ModalScaffold>
  );
}

function Times({ session }: { session: CashSession }) {
  // The branch is left out when it has no name, and the closing line when `closedAt` is null.
  const { branchName, openedAt, openedByName, closedAt, closedByName } = session;
  const t = useText();
  const format = useFormats();
  return (
    <Facts>
      {branchName && <Fact label={t(branch)}>{inOwnDirection(branchName)}</Fact>}
      <Fact label={t(texts.openedOn)}>{joinFacts([format.dateTime(openedAt), openedByName])}</Fact>
      {closedAt !== null && (
        <Fact label={t(texts.closedOn)}>{joinFacts([format.dateTime(closedAt), closedByName])}</Fact>
      )}
    </Facts>
  );
}

/** The counted notes and coins. Hidden if only a sum was entered. */
function CountedPieces({ session: { denominations } }: { session: CashSession }) {
  const t = useText();
  const format = useFormats();
  // Reads the stored denominations with the same function as the printed report, so both list the
  // same pieces.
  const counted = readCount(denominations);
  // Typing a sum in the closing form empties the count, which leads here. Otherwise each value
  // gets a line with its worth: 3 pieces of 200 read as 200 × 3 with an amount of 600.
  if (counted.length === 0) return null;
  return (
    <Section title={t(texts.pieces)}>
      <Totals
        totals={counted.map(({ value, pieces }) => ({
          label: isolate(`${format.money(value)} × ${format.quantity(pieces)}`),
          amount: value * pieces,
        }))}
      />
    </Section>
  );
}
