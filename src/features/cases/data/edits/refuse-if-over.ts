import { isClosedStatus } from '#core/codes/cases.ts';
import type { StoredCase } from '../change-case.ts';
import { CaseEditRefused } from './case-edit-refused.ts';

/** Throws if the devices of a cycle have left the shop. From then on only the next cycle can change. */
export function refuseIfOver({ status, currentCycle }: StoredCase, cycle = currentCycle): void {
  if (isClosedStatus(status) || cycle !== currentCycle) throw new CaseEditRefused('case_closed');
}
