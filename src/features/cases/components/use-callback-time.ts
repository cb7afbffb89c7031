import { isClosedStatus } from '#core/codes/cases.ts';
import { useWatch } from '#core/providers/react.tsx';
import type { CaseSummary } from '../data/case-summary.ts';
import { caseContactsProvider } from '../data/detail/case-contacts.ts';

/** When the customer asked to be called back. Undefined once somebody has called, or the repair is over. */
export function useCallbackTime({ id, status }: Pick<CaseSummary, 'id' | 'status'>): number | undefined {
  const [last] = useWatch(caseContactsProvider(id)).data ?? [];
  return isClosedStatus(status) ? undefined : (last?.callbackAt ?? undefined);
}
