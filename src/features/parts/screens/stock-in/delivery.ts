import { sumOf } from '#core/data/group-by.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { noPartChosen } from '../../components/picker/texts.ts';
import { wrongPieces } from '../../components/picker/wrong-pieces.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import type { DeliveredPart, Delivery } from '../../data/stock/receive-stock.ts';

/** One part of a delivery, as it was typed. */
export interface DeliveryLine {
  readonly part: PartSummary;
  readonly qty: TypedNumber;
  readonly inPacks: boolean;
  /** The cost of one piece. */
  readonly unitCost: TypedNumber;
  /** This part came from another supplier or with another delivery note. */
  readonly differs: boolean;
  readonly supplierId: string | null;
  readonly reference: string;
}

export interface TypedDelivery {
  /** The id of the future delivery. It tells later whether a kept draft was recorded. */
  readonly id: string;
  readonly lines: readonly DeliveryLine[];
  readonly supplierId: string | null;
  readonly reference: string;
}

export function emptyDelivery(id: string, first?: PartSummary): TypedDelivery {
  return { id, lines: first?.trackStock ? withPart([], first) : [], supplierId: null, reference: '' };
}

export function hasPart(lines: readonly DeliveryLine[], { id }: PartSummary): boolean {
  return lines.some(({ part }) => part.id === id);
}

/** Adds a part to the delivery. If it is in the list already, it gets one more piece. */
export function withPart(lines: readonly DeliveryLine[], part: PartSummary): DeliveryLine[] {
  if (!hasPart(lines, part)) {
    const unitCost = part.buyPrice ?? undefined;
    const source = { differs: false, supplierId: null, reference: '' };
    return [...lines, { part, qty: 1, inPacks: false, unitCost, ...source }];
  }
  return lines.map((line) =>
    line.part.id === part.id ? { ...line, qty: (numberIn(line.qty) ?? 0) + 1 } : line,
  );
}

/** The number of pieces, also if the typed quantity counts packs. */
export function piecesOf({ part, qty, inPacks }: DeliveryLine): number | undefined {
  return typeof qty === 'number' ? qty * (inPacks ? part.packQty : 1) : undefined;
}

export function checkDelivery({ lines }: TypedDelivery): Problems<TypedDelivery> {
  return {
    lines:
      lines.length === 0
        ? noPartChosen
        : lines.map((line) => ({
            qty: wrongPieces(line.qty, line.inPacks ? line.part.packQty : 1),
            unitCost:
              missing(line.unitCost) ??
              wrongAmount(line.unitCost, { mayBeZero: true, times: piecesOf(line) }),
          })),
  };
}

/** The total cost of a delivery. Undefined if a line is not valid. */
export function deliveryTotal(delivery: TypedDelivery): number | undefined {
  const received = deliveryOf(delivery);
  return received && sumOf(received.lines, ({ qty, unitCost }) => qty * unitCost);
}

/** Turns a valid form into the delivery to record. */
export function deliveryOf({ lines, ...delivery }: TypedDelivery): Delivery | undefined {
  const received = lines.flatMap((line): DeliveredPart[] => {
    const { part, unitCost, differs } = line;
    const qty = piecesOf(line);
    if (!qty || qty < 1 || typeof unitCost !== 'number') return [];
    const source = differs ? { supplierId: line.supplierId, reference: line.reference } : {};
    return [{ partId: part.id, qty, unitCost, ...source }];
  });
  const isComplete = received.length > 0 && received.length === lines.length;
  return isComplete ? { ...delivery, lines: received } : undefined;
}
