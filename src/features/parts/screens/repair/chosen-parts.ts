/*
 * Describes the choice made in the dialog for adding parts, checks it and changes its quantities.
 * `withMore` keeps one entry for each part id, and `checkChoice` returns the problems of the parts
 * in the order of the entries, so each lands on its own row.
 */
import type { TypedNumber } from '#core/money/typed-number.ts';
import { wrongAmount, wrongQuantity } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { noPartChosen } from '../../components/picker/texts.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { chooseOption, enterPrice } from './texts.ts';

export interface ChosenPart {
  readonly part: PartSummary;
  readonly qty: number;
  /** Only used for a part without a fixed price. */
  readonly price: TypedNumber;
}

export interface PartChoice {
  readonly caseItemId: string | undefined;
  readonly parts: readonly ChosenPart[];
  readonly state: 'planned' | 'used';
}

const most = 999;

/**
 * An open price has to be entered, but it may be 0. `times` passes the quantity along, so the
 * amount is judged together with the number of pieces.
 */
export function checkChoice({ caseItemId, parts }: PartChoice): Problems<PartChoice> {
  return {
    caseItemId: caseItemId === undefined ? chooseOption : undefined,
    parts:
      parts.length === 0
        ? noPartChosen
        : parts.map(({ part, qty, price }) => ({
            qty: wrongQuantity(qty, { most }),
            price:
              part.priceMode === 'open' && price === undefined
                ? { text: enterPrice, values: { name: part.name } }
                : wrongAmount(price, { mayBeZero: true, times: qty }),
          })),
  };
}

/** Changes the quantity of a part by `by`. With 0 pieces left, the part disappears from the list. */
export function withMore(parts: readonly ChosenPart[], part: PartSummary, by = 1): ChosenPart[] {
  // A new entry starts with `by` pieces, so the first call for a part needs a positive step.
  if (!parts.some((chosen) => chosen.part.id === part.id)) {
    return [...parts, { part, qty: by, price: undefined }];
  }
  // Only the quantity is replaced, so a price already typed survives further steps.
  return parts
    .map((chosen) => (chosen.part.id === part.id ? { ...chosen, qty: chosen.qty + by } : chosen))
    .filter(({ qty }) => qty > 0);
}
