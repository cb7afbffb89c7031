import { sumOf } from '#core/data/group-by.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { missing } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { noPartChosen } from '../../components/picker/texts.ts';
import { wrongPieces } from '../../components/picker/wrong-pieces.ts';
import type { SupplierReturn } from '../../data/catalogue/part-api.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { type CostMethod, unitCostOf } from '../../data/stock/unit-cost.ts';
import { chooseOption } from './texts.ts';

interface ReturnLine {
  readonly part: PartSummary;
  readonly qty: TypedNumber;
}

/** A return to a supplier, as it was typed. */
export interface TypedReturn extends Omit<SupplierReturn, 'supplierId' | 'lines'> {
  readonly supplierId: string | null;
  readonly lines: readonly ReturnLine[];
}

export function emptyReturn(first?: PartSummary): TypedReturn {
  return {
    supplierId: first?.supplierId ?? null,
    reference: '',
    note: '',
    lines: first ? [{ part: first, qty: 1 }] : [],
  };
}

/** Adds a part to the return. Each scan adds one piece. */
export function withReturned(lines: readonly ReturnLine[], part: PartSummary): readonly ReturnLine[] {
  if (!lines.some((line) => line.part.id === part.id)) return [...lines, { part, qty: 1 }];
  return lines.map((line) =>
    line.part.id === part.id ? { ...line, qty: (numberIn(line.qty) ?? 0) + 1 } : line,
  );
}

/** `suppliers` are the ids of the active suppliers. */
export function checkReturn(
  { supplierId, reference, lines }: TypedReturn,
  suppliers: readonly string[],
): Problems<TypedReturn> {
  return {
    supplierId: supplierId !== null && suppliers.includes(supplierId) ? undefined : chooseOption,
    reference: missing(reference),
    lines: lines.length === 0 ? noPartChosen : lines.map(({ qty }) => ({ qty: wrongPieces(qty) })),
  };
}

/** The cost of all returned pieces, as it is booked. Undefined if the cost of a part is unknown. */
export function valueAtCost(
  lines: readonly ReturnLine[],
  method: CostMethod,
  mayArrive = false,
): number | undefined {
  const values = lines.map(({ part, qty }) => {
    const cost = unitCostOf(part, method, mayArrive);
    return typeof qty === 'number' && qty >= 1 && cost !== null ? qty * cost : undefined;
  });
  return values.length > 0 && !values.includes(undefined) ? sumOf(values, (value) => value ?? 0) : undefined;
}
