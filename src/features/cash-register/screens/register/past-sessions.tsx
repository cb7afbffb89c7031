/*
 * Lists closed sessions in portions of 30, each row with its closing time and difference.
 * `usePortion` supplies both the rows and the state that `Rest` needs to offer more of them.
 * Pressing a row opens the report of that session.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { pastCashSessionsProvider } from '../../data/sessions/cash-sessions.ts';
import { showSessionReport } from './session-report.tsx';
import { difference, noPastSession, pastSessions } from './texts.ts';
import { useReportName } from './use-session-number.ts';

/** The closed sessions, each with its difference. */
export function PastSessions() {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const nameOf = useReportName();
  // The text for an empty list needs a count of exactly 0, so it does not flash up while the count
  // is still undefined.
  const sessions = usePortion(30, pastCashSessionsProvider);
  return (
    <Section title={t(pastSessions)} empty={sessions.count === 0 && t(noPastSession)} testId="cash-history">
      {sessions.data?.map((session) => (
        <SectionRow
          key={session.id}
          label={nameOf(session)}
          detail={session.closedAt !== null && isolate(format.dateTime(session.closedAt))}
          end={session.difference !== null && <Difference amount={session.difference} />}
          onPress={() => showSessionReport(container, session.id)}
          testId={`cash-history-${session.id}`}
        />
      ))}
      <Rest of={sessions} testId="cash-history-more" />
    </Section>
  );
}

/**
 * Only a negative amount gets the debt tone: -20 stands out, while 0 and 15 stay neutral. A
 * difference of 0 is still shown, because the row leaves it out only for null.
 */
function Difference({ amount }: { amount: number }) {
  const t = useText();
  return (
    <>
      <Note>{t(difference)}</Note>
      <MoneyText amount={amount} tone={amount < 0 ? 'debt' : 'neutral'} />
    </>
  );
}
