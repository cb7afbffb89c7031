import { mulDiv } from './mul-div.ts';

/** The nearest multiple of a step, halves away from zero: `roundToStep(754_750, 100)` is 754 800. */
export function roundToStep(amount: number, step: number): number {
  return step > 1 ? mulDiv(amount, 1, step) * step : amount;
}
