import { mdiLock, mdiPrinter } from '@mdi/js';
import { useEffect, useRef } from 'react';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { print } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { cashSessionProvider } from '../../data/sessions/cash-sessions.ts';
import { printSessionReport } from './report-on-paper.ts';
import { closed } from './texts.ts';
import { useSessionNumber } from './use-session-number.ts';

/** The result of the session that was just closed, with a button to print its report. */
export function ClosedNow({ sessionId }: { sessionId: string }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const numberOf = useSessionNumber();
  const session = useWatch(cashSessionProvider(sessionId)).data?.session;
  // Right after closing, it is still the open one that was read before.
  const isClosed = session?.status === 'closed';
  const banner = useRef<HTMLDivElement>(null);
  // On a phone, the button that closes the register is far below.
  useEffect(() => {
    if (isClosed) banner.current?.scrollIntoView({ block: 'center' });
  }, [isClosed]);
  if (!isClosed) return null;
  const difference = isolate(format.money(session.difference ?? 0));
  return (
    <div ref={banner}>
      <Banner
        icon={mdiLock}
        message={t(closed, { number: numberOf(session), difference })}
        action={{
          label: t(print),
          icon: mdiPrinter,
          onPress: () => printSessionReport(container, sessionId),
          testId: 'cash-closed-print',
        }}
        testId="cash-closed"
      />
    </div>
  );
}
