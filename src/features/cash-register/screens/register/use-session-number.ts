import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { CashSession } from '../../data/sessions/cash-sessions.ts';
import { numberComes, report, zReport } from './texts.ts';

/** Returns a function that writes the number of a session, or says that the server has not given it one yet. */
export function useSessionNumber(): (session: Pick<CashSession, 'number'>) => string {
  const t = useText();
  return ({ number }) => (number === '' ? t(numberComes) : isolate(number));
}

/** Returns a function that writes the name of a session's report. */
export function useReportName(): (session: Pick<CashSession, 'number'>) => string {
  const t = useText();
  return ({ number }) =>
    number === '' ? joinFacts([t(zReport), t(numberComes)]) : t(report, { number: isolate(number) });
}
