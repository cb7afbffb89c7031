import { useWatch } from '#core/providers/react.tsx';
import type { CaseSummary } from '../data/case-summary.ts';
import { callbackTime, caseContactsProvider } from '../data/detail/case-contacts.ts';

/** When the customer asked to be called back. Undefined once somebody has spoken to them, or the visit is over. */
export const useCallbackTime = (
  repair: Pick<CaseSummary, 'id' | 'status' | 'currentCycle' | 'receivedAt'>,
): number | undefined => callbackTime(repair, useWatch(caseContactsProvider(repair.id)).data ?? []);
