import { type CaseFeeType, caseFeeTypes } from '#core/codes/cases.ts';
import { isJsonObject, readList } from '#core/data/json.ts';

/** A fee that a visit costs on top of the work on its devices, such as a delivery. */
export interface CaseFeeLine {
  readonly id: string;
  readonly type: CaseFeeType;
  readonly label: string;
  readonly amount: number;
}

/** Reads the fees from their stored JSON, and leaves out what is no valid fee. */
export function readFeeLines(text: string | null): CaseFeeLine[] {
  return readList(text, (line) => {
    if (!isJsonObject(line)) return undefined;
    const { id, type, label, amount } = line;
    if (typeof id !== 'string' || typeof label !== 'string' || typeof amount !== 'number') return undefined;
    return { id, type: caseFeeTypes.read(type), label, amount: Math.trunc(amount) };
  });
}
