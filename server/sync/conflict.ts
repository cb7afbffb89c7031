import { Refusal } from '../http/refusal.ts';

/** The row was changed elsewhere in a way that this change did not know of. */
export class Conflict extends Refusal {
  constructor(code: string) {
    super(409, code);
  }
}
