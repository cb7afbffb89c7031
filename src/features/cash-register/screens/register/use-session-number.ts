import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { CashSession } from '../../data/sessions/cash-sessions.ts';
import { numberComes } from './texts.ts';

/** Writes the number of a session, which it has from the server. */
export function useSessionNumber(): (session: Pick<CashSession, 'number'>) => string {
  const t = useText();
  return ({ number }) => (number === '' ? t(numberComes) : isolate(number));
}
