import { isClosedStatus } from '#core/codes/cases.ts';
import type { StoredCase } from '../change-case.ts';
import { CaseEditRefused } from './case-edit-refused.ts';

/** Nothing changes any more once the devices of a cycle have left. Who comes back does so in the next one. */
export function refuseIfOver({ status, currentCycle }: StoredCase, cycle = currentCycle): void {
  if (isClosedStatus(status) || cycle !== currentCycle) throw new CaseEditRefused('case_closed');
}
