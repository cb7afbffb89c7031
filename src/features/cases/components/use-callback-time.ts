import { isClosedStatus } from '#core/codes/cases.ts';
import { useWatch } from '#core/providers/react.tsx';
import { type CaseSummary, isOfThisVisit } from '../data/case-summary.ts';
import { caseContactsProvider } from '../data/detail/case-contacts.ts';

/** When the customer asked to be called back. Undefined once somebody has called, or the visit is over. */
export function useCallbackTime(
  repair: Pick<CaseSummary, 'id' | 'status' | 'currentCycle' | 'receivedAt'>,
): number | undefined {
  const [last] = useWatch(caseContactsProvider(repair.id)).data ?? [];
  const isOver = isClosedStatus(repair.status) || !last || !isOfThisVisit(repair, last.occurredAt);
  return isOver ? undefined : (last.callbackAt ?? undefined);
}
