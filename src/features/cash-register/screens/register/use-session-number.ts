import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { CashSession } from '../../data/sessions/cash-sessions.ts';
import { numberComes, report, zReport } from './texts.ts';

/** Writes the number of a session, which it has from the server. */
export function useSessionNumber(): (session: Pick<CashSession, 'number'>) => string {
  const t = useText();
  return ({ number }) => (number === '' ? t(numberComes) : isolate(number));
}

/** What the report of a session is called. */
export function useReportName(): (session: Pick<CashSession, 'number'>) => string {
  const t = useText();
  return ({ number }) =>
    number === '' ? joinFacts([t(zReport), t(numberComes)]) : t(report, { number: isolate(number) });
}
