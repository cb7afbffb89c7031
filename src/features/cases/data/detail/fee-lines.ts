import { type CaseFeeType, caseFeeTypes } from '#core/codes/cases.ts';
import { isJsonObject, readList } from '#core/data/json.ts';

/** Something that a repair costs besides the work on its devices. */
export interface CaseFeeLine {
  readonly id: string;
  readonly type: CaseFeeType;
  readonly label: string;
  readonly amount: number;
}

/** The lines of a stored text. One that cannot be read is left out. */
export function readFeeLines(text: string | null): CaseFeeLine[] {
  return readList(text, (line) => {
    if (!isJsonObject(line)) return undefined;
    const { id, type, label, amount } = line;
    if (typeof id !== 'string' || typeof label !== 'string' || typeof amount !== 'number') return undefined;
    return { id, type: caseFeeTypes.read(type), label, amount: Math.trunc(amount) };
  });
}
