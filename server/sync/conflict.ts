import { Refusal, type RefusalCode } from '../http/refusal.ts';

/** Refuses a change because the row was changed elsewhere in a way that its author did not know about. */
export class Conflict extends Refusal {
  constructor(code: RefusalCode) {
    super(409, code);
  }
}
